// A member's merit level in a guild, which the service sends as a text such as "LV.3" or "功勋 3".

export const MERIT_LEVELS: Record<number, string> = {
  1: '初入战局',
  2: '并肩作战',
  3: '默契战友',
  4: '铁血同袍',
  5: '荣耀兄弟',
  6: '生死与共',
};
export const HIGHEST_MERIT_LEVEL = 6;

interface MeritLevel {
  /** 0 to 6; a name without a number counts as 1. */
  level: number;
  text: string;
}

export function meritLevelOf(name: string): MeritLevel {
  const digits = /(?:lv\.?|功勋)\s*(\d+)/i.exec(name)?.[1];
  if (!digits) return { level: 1, text: name };
  const level = Math.min(Number(digits), HIGHEST_MERIT_LEVEL);
  return { level, text: MERIT_LEVELS[level] ?? '待入战局' };
}
