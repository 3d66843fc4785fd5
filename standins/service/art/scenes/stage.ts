// What all scenes share: the light of an hour, the sky, and the land. A scene's subject stands around x = 0 between
// y = 120 and 440; its surroundings reach from x = -660 to 660 and y = -120 to 540, so that any format can be cut out.
import { type Dice, dice } from '../dice.ts';
import { at, box, disc, fade, faint, glow, line, mix, path, times } from '../svg.ts';

/**
 * The colours must be written as # and six digits, because scenes append two more for opacity, as
 * in the sun's colour followed by 28. A short form or a colour name would break there.
 */
interface Light {
  sky: [zenith: string, middle: string, horizon: string];
  sun: string;
  /**
   * Both the colour that gloom pulls everything towards and the one that silhouettes end in.
   */
  shade: string;
  /** How much of a thing's own colour is lost to the shade. */
  gloom: number;
}

/**
 * The satisfies check keeps the literal keys, so Hour is the union of these names. Two thresholds
 * read gloom: above 0.3 the windows of campus are lit, above 0.4 sky adds stars. Dusk and aurora
 * at 0.41 are just over the second, so a small change there removes their stars.
 */
export const LIGHTS = {
  noon: { sky: ['#1f6fd6', '#62b9f2', '#d9f4f4'], sun: '#fffbe0', shade: '#12304f', gloom: 0.04 },
  dusk: { sky: ['#2a1b5e', '#b8457f', '#ffab66'], sun: '#ffe9b0', shade: '#22113d', gloom: 0.41 },
  night: { sky: ['#070d2b', '#16337a', '#3f8cc4'], sun: '#e9f6ff', shade: '#08112e', gloom: 0.5 },
  gold: { sky: ['#4a7fd0', '#ffb98a', '#ffe6a6'], sun: '#fffbe6', shade: '#3a1f2b', gloom: 0.16 },
  aurora: { sky: ['#06182b', '#0b5560', '#4fd6b4'], sun: '#e6fff4', shade: '#04191f', gloom: 0.41 },
  dawn: { sky: ['#5163c4', '#d99ac9', '#ffe0c2'], sun: '#fffaf0', shade: '#27245a', gloom: 0.2 },
  ember: { sky: ['#3a0f2a', '#cf3f32', '#ffbe5c'], sun: '#fff0c2', shade: '#2a0c1a', gloom: 0.42 },
  neon: { sky: ['#120a38', '#4a1f96', '#f25fb4'], sun: '#ffe3f4', shade: '#0e0829', gloom: 0.5 },
} satisfies Record<string, Light>;
export type Hour = keyof typeof LIGHTS;

/**
 * Used without tone, so that a lamp keeps its brightness at any hour.
 */
export const LAMP = '#ffd98a';

/**
 * Light and dice travel together, so a scene can hand its stage to helpers that ask only for Dice,
 * such as specks and treeline.
 */
export interface Stage extends Dice, Light {
  /** A colour as it looks in this light, from depth 0 (near) to 1 (lost in the haze); below 0 it is a silhouette. */
  tone(color: string, depth?: number): string;
}

export function stageOf(hour: Hour, seed: string): Stage {
  const light: Light = LIGHTS[hour];
  const haze = mix(light.sky[1], light.sky[2], 0.55);
  // The hour's gloom comes first, then the distance. At noon a near colour loses 4 % to the shade;
  // depth 0.25 then moves it a quarter of the way to the haze, and -0.25 a quarter of the way to
  // the shade.
  const tone = (color: string, depth = 0) =>
    mix(mix(color, light.shade, light.gloom), depth < 0 ? light.shade : haze, Math.abs(depth));
  return { ...light, ...dice(seed), tone };
}

/** Round specks in one path: stars, snow, fireflies, flowers. */
export const specks = ({ roll }: Dice, count: number, top: number, bottom: number, color: string, size: number) =>
  line(
    times(count, () => `M${roll(-640, 640)} ${roll(top, bottom)}h0`),
    color,
    size,
  );

export const cloud = (x: number, y: number, size: number, fill: string) =>
  at(
    x,
    y,
    size,
    path('M-90 0a16 16 0 0 1 22-15a26 26 0 0 1 40-18a36 36 0 0 1 68 6a22 22 0 0 1 32 14Q90-14 92 0z', fill),
  );

/**
 * The defaults are evaluated only for arguments left out, so a scene that passes the sun's place
 * draws fewer rolls, which shifts the later ones.
 */
export function sky(stage: Stage, sunX = stage.roll(-200, 200), sunY = stage.roll(110, 190), sunSize = 42): string {
  const { roll, sun, gloom } = stage;
  const vapour = fade(`${mix(sun, stage.sky[2], gloom)}${gloom > 0.4 ? '66' : 'dd'}`, `${stage.sky[2]}18`);
  // The lower box carries the horizon colour to the bottom, and the gradient above it ends in the
  // same colour at y = 350, so no seam shows. Clouds come last and may cross the sun.
  return [
    box(-660, -120, 1320, 660, stage.sky[2]),
    box(-660, -120, 1320, 470, fade(stage.sky[0], mix(stage.sky[0], stage.sky[1], 0.35), stage.sky[1], stage.sky[2])),
    gloom > 0.4 ? specks(stage, 60, -110, 200, '#fff8', 1.6) + specks(stage, 16, -110, 140, '#fffd', 2.8) : '',
    glow(sunX, sunY, 330, mix(sun, stage.sky[2], 0.5)),
    disc(sunX, sunY, sunSize * 1.3, `${sun}28`),
    disc(sunX, sunY, sunSize, sun),
    times(6, (index) => cloud(-580 + index * 230 + roll(-50, 50), roll(50, 220), roll(6, 13) / 10, vapour)),
  ].join('');
}

/** Mountains with a lit and a shaded face, fading into the haze at their foot. */
export function peaks(stage: Stage, foot: number, height: number, color: string, depth: number, snow = false): string {
  const { roll, tone } = stage;
  return times(7, (index) => {
    const tall = roll(Math.round(height * 0.6), height);
    const cap = path('M0-100l26 34-14-5-6 15-10-14-12 9-3-10-14 4z', `${tone('#ffffff', depth * 0.4)}dd`);
    // Stepping by 3 modulo 7 fills each of the seven places once, in the order 0, 3, 6, 2, 5, 1,
    // 4, so that the overlaps do not run from one side to the other. The shape is 100 high, hence
    // tall / 100.
    return at(
      -630 + ((index * 3) % 7) * 210 + roll(-40, 40),
      foot,
      tall / 100,
      path('M-130 20l62-62 14-2L0-100l40 52 14 2 76 66z', fade(tone(color, depth), tone(color, depth + 0.25))),
      snow ? cap : '',
      path('M0-100l40 52 14 2 76 66H20L-4-28l12-26z', fade(`${stage.shade}38`, `${stage.shade}00`)),
    );
  });
}

export function hills({ roll, tone }: Stage, y: number, swell: number, color: string, depth: number): string {
  const crest = times(5, (index) => {
    // The fifth point lies at -396 + 4 * 264 = 660, exactly the right edge of the land.
    const [x, level] = [-396 + index * 264, y + roll(-swell, swell)];
    // The S command mirrors the previous control point, which keeps the crest smooth at its
    // joints, while the alternating sign makes it roll.
    return `S${x - 120} ${level + (index % 2 ? swell : -swell)} ${x} ${level}`;
  });
  return path(`M-660 ${y}${crest}V540H-660z`, fade(tone(color, depth), tone(color, depth - 0.3)));
}

/**
 * The ends keep the horizon colour at zero opacity, so only the density changes across the band.
 */
export const mist = (stage: Stage, y: number) =>
  box(-660, y - 60, 1320, 120, fade(`${stage.sky[2]}00`, `${stage.sky[2]}70`, `${stage.sky[2]}00`));

export function water(stage: Stage, y: number, sunX: number, color = '#1a86b8'): string {
  const { roll, tone } = stage;
  // Lines lie 11 apart and gain 5 in length each, so the glitter widens towards the viewer. It
  // centres on sunX, which should match the sun given to sky.
  const glitter = times(14, (index) => {
    const length = roll(20, 50) + index * 5;
    return `M${sunX - length / 2 + roll(-24, 24)} ${y + 6 + index * 11}h${length}`;
  });
  const ripples = times(28, () => `M${roll(-640, 600)} ${roll(y + 10, 535)}h${roll(16, 70)}`);
  return (
    box(-660, y, 1320, 540 - y, fade(tone(color, 0.6), tone(color, 0.1), tone(color, -0.45))) +
    faint(0.55, line(glitter, stage.sun, 3)) +
    line(ripples, `${stage.sky[2]}40`, 2)
  );
}

export const pine = (x: number, y: number, size: number, fill: string) =>
  at(x, y, size, path('M0-100l15 30-7-1 17 29-9-2 19 32-31-3V4h-8v-19l-31 3 19-32-9 2 17-29-7 1z', fill));

/** A distant row of conifers in one path. */
export const treeline = ({ roll }: Dice, y: number, height: number, fill: string) =>
  path(
    `M-660 540V${y}${times(60, () => {
      const tall = roll(height / 2, height);
      return `l11-${tall} 11 ${tall}`;
    })}V540z`,
    fill,
  );

/**
 * The leaves must come in untoned. A crown 0.22 darker is painted first and the lit one over it,
 * so its edge remains as shadow.
 */
export function tree({ tone }: Stage, x: number, y: number, size: number, leaves: string, depth = 0): string {
  return at(
    x,
    y,
    size,
    path('M-5 2l2-50h6l2 50z', tone('#5a3a30', depth)),
    path('M-26-30a20 20 0 0 1-8-36a30 30 0 0 1 56-16a22 22 0 0 1 16 32q0 22-30 20z', tone(leaves, depth - 0.22)),
    path('M-34-66a30 30 0 0 1 56-16q6 22-16 22q-4 18-22 14q-20 4-18-20', tone(leaves, depth)),
  );
}

/** Dark conifers at both sides, which frame the view. */
export const pineFrame = ({ roll, tone }: Stage, color = '#1d5a4a') =>
  times(8, (index) =>
    pine((index % 2 ? 1 : -1) * (350 + index * 34), roll(545, 570), roll(14, 20) / 10 + index / 8, tone(color, -0.65)),
  );

export const birds = ({ roll, tone }: Stage, x: number, y: number) =>
  line(
    times(5, () => `M${x + roll(-70, 70)} ${y + roll(-30, 30)}q5-5 9 1q4-6 9-1`),
    tone('#2a2a48', 0.2),
    2,
  );

/** A figure seen from behind, 60 high, standing at the origin. */
export const wanderer = (x: number, y: number, size: number, body: string, scarf: string) =>
  at(
    x,
    y,
    size,
    line('M-4-20-6 0M4-20 6 0', body, 5),
    path('M-8-45h16l6 28h-30z', body),
    disc(0, -53, 7.5, body),
    path('M-8-48h16v5Q-6-38-14-39t-16 5q4-12 22-14', scarf),
  );
