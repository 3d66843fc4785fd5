/**
 * Builds a room's default name from its tags, player limit and game. The tags are trimmed and
 * deduplicated, then searched for maps and a perspective, and the first template that fits is
 * used.
 */
export const ROOM_NAME_MAX_LENGTH = 30;

const CLASSIC_TAG = '经典模式';
const ROOM_TITLE_MAP_TAGS = ['艾伦格', '米拉玛', '萨诺', '维寒迪', '卡拉金', '帝斯顿', '荣都', CLASSIC_TAG];
const ROOM_TITLE_RANKED_TAGS = ['排位模式', '排位'];
const ROOM_TITLE_PERSPECTIVES = new Map([
  ['TPP（第三人称）', 'TPP'],
  ['FPP（第一人称）', 'FPP'],
]);
/**
 * Other limits have no word and leave that part of the title out.
 */
const SQUAD_WORDS: Partial<Record<number, string>> = { 2: '双排', 3: '三排', 4: '四排' };

/** The name that a room has until its owner types one; empty without tags. */
export function buildRoomTitle(selectedTags: Iterable<string>, playerLimit: number, gameName: string): string {
  const tags = [...new Set([...selectedTags].map((tag) => tag.trim()).filter(Boolean))];
  if (tags.length === 0) return '';
  // The classic mode is in the map list but names no map, so it is left out here.
  const [map = '', secondMap] = tags.filter((tag) => tag !== CLASSIC_TAG && ROOM_TITLE_MAP_TAGS.includes(tag));
  const perspective = tags.map((tag) => ROOM_TITLE_PERSPECTIVES.get(tag)).find(Boolean) ?? '';
  const squad = SQUAD_WORDS[playerLimit] ?? '';
  const perspectiveAndSquad = `${perspective} ${squad}`.trim();

  function title() {
    // The order of the templates matters: ranked tags win over maps, and two maps over one.
    if (tags.some((tag) => ROOM_TITLE_RANKED_TAGS.includes(tag))) return `${map} ${perspective} 排位冲分来队友`;
    if (secondMap) return `地图轮换${squad}开黑`;
    if (map) return `${map}${perspective && ' '}${perspectiveAndSquad}上车`;
    if (perspective) return `${perspectiveAndSquad}开黑`;
    return tags.includes(CLASSIC_TAG) ? `${gameName} 经典开黑` : `${tags[0]}开黑组队`;
  }
  // Missing parts leave double or outer spaces, which are removed before the title is cut to its
  // maximum length.
  return title().replace(/\s+/g, ' ').trim().slice(0, ROOM_NAME_MAX_LENGTH);
}
