// The drawing primitives shared by all artwork: dark rooms, sound rings, and light around a speaker.
import { svg } from '../../standins/service/art/svg.ts';

/**
 * For a PNG or WebP, art.ts also takes width and height as the canvas size, so they are the pixel
 * size of the written file.
 */
export interface Picture {
  width: number;
  height: number;
  svg: string;
}

export const ink = {
  night: '#0b0c0e',
  room: '#17181b',
  page: '#1e1f23',
  raised: '#26282d',
  line: '#2c2e34',
  text: '#e8e8e8',
  muted: '#96999e',
  accent: '#00d3dd',
  deep: '#0e4a52',
  gold: '#f5a623',
  red: '#f23f42',
  green: '#6ce691',
};

/** The colour pairs that distinguish people, games and communities. */
export const duos = {
  violet: ['#4361ee', '#7b2ff7'],
  orange: ['#f76b1c', '#fad961'],
  green: ['#11998e', '#38ef7d'],
  teal: ['#1d4350', '#2aa7b8'],
  steel: ['#3a4656', '#8fa3b8'],
} as const satisfies Record<string, readonly [string, string]>;
export type Duo = keyof typeof duos;

/**
 * Shared by linear and radial, so that no two gradients of a run get the same id. The numbers
 * follow the order of the calls: a new gradient shifts the ids of all later ones.
 */
let count = 0;
/** A gradient with a unique id; put `use` wherever a colour is expected. */
export function linear([from, to]: readonly [string, string], angle = 135): { def: string; use: string } {
  const id = `g${++count}`;
  // An SVG gradient runs from left to right by default, which CSS calls 90 degrees. Subtracting 90
  // gives `angle` the CSS meaning: 135 turns by 45, from the top left to the bottom right, and 180
  // points down.
  const turn = `rotate(${angle - 90} .5 .5)`;
  return {
    def: `<linearGradient id="${id}" gradientTransform="${turn}"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`,
    use: `url(#${id})`,
  };
}
/**
 * Unlike in linear, the centre and radius are coordinates of the drawing, not fractions of the
 * filled shape. The third value of a stop is its opacity, 1 if omitted.
 */
export function radial(stops: [number, string, number?][], [cx, cy, r]: [number, number, number]) {
  const id = `g${++count}`;
  const marks = stops.map(([at, color, opacity = 1]) => {
    return `<stop offset="${at}" stop-color="${color}" stop-opacity="${opacity}"/>`;
  });
  return {
    def: `<radialGradient id="${id}" gradientUnits="userSpaceOnUse" cx="${cx}" cy="${cy}" r="${r}">${marks.join('')}</radialGradient>`,
    use: `url(#${id})`,
  };
}

export const picture = (width: number, height: number, ...parts: string[]): Picture => ({
  width,
  height,
  svg: svg(width, height, parts),
});

export const circle = (x: number, y: number, r: number, rest: string) =>
  `<circle cx="${x}" cy="${y}" r="${r}" ${rest}/>`;
export const rect = (x: number, y: number, w: number, h: number, r: number, rest: string) =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" ${rest}/>`;

/** Rings of sound around a voice, fading outwards. */
export function rings(x: number, y: number, first: number, step: number, total: number, color: string = ink.accent) {
  // The factor 0.08 widens the gaps outwards: with first 104 and step 30 the radii begin 104,
  // 136.4, 173.6.
  return Array.from({ length: total }, (_, i) => {
    // Falls from 1 at the innermost ring towards 0. For the third of four rings it is 0.5 ** 1.6,
    // about 0.33, which gives a stroke of 1.82 and an opacity of 0.33.
    const strength = (1 - i / total) ** 1.6;
    return circle(
      x,
      y,
      first + step * i * (1 + i * 0.08),
      `fill="none" stroke="${color}" stroke-width="${(1 + strength * 2.5).toFixed(2)}" opacity="${(0.08 + strength * 0.75).toFixed(2)}"`,
    );
  }).join('');
}

/** The listener: a round face with headphones whose visor shows the voice. */
export function listener(x: number, y: number, size: number, mood: 'wave' | 'smile' | 'dots' = 'wave'): string {
  const mouth = {
    wave: 'M27 47h5l3-7 5 14 5-18 5 14 3-6 2 3h8',
    smile: 'M36 44q12 12 24 0',
    dots: 'M36 47h.1M48 47h.1M60 47h.1',
  }[mood];
  // The dots are segments of length .1 whose round caps make them as wide as the stroke, so they
  // need a thicker one than the lines.
  const width = mood === 'dots' ? 6 : 3.4;
  // The face is drawn on a 96 x 96 grid, and `x` and `y` are its centre: size 48 halves the grid
  // and moves it back by 24.
  return `<g transform="translate(${x - size / 2} ${y - size / 2}) scale(${size / 96})">
    <path d="M11 50a37 37 0 0 1 74 0" fill="none" stroke="#0fa3ad" stroke-width="8"/>
    <path d="M28 19a37 37 0 0 1 40 0" fill="none" stroke="${ink.accent}" stroke-width="9" stroke-linecap="round"/>
    <circle cx="48" cy="50" r="33" fill="#e9f8f8" stroke="#10343a" stroke-width="1.5"/>
    <rect x="20" y="33" width="56" height="28" rx="14" fill="#10343a"/>
    <path d="${mouth}" fill="none" stroke="${ink.accent}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>
    <rect x="5" y="42" width="13" height="26" rx="6.5" fill="${ink.accent}"/><rect x="78" y="42" width="13" height="26" rx="6.5" fill="${ink.accent}"/>
  </g>`;
}

/** The coin that represents energy rewards. */
export function coin(x: number, y: number, size: number, turn = 0): string {
  // Created per call, so each coin brings its own definition and can stand alone in a picture.
  const gold = linear(['#ffe9a3', '#f09a1c'], 150);
  return `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${size / 24})"><defs>${gold.def}</defs><circle cx="1" cy=".9" r="10.9" fill="#8a4b06"/><circle r="10.9" fill="${gold.use}" stroke="#fff2c4"/><path d="M1.5-8-6 1.5h5.5L-1.5 8 6-1.5H.5z" fill="#7a3d00"/></g>`;
}

/**
 * COLOR is a placeholder that wordmark fills in. Its replace with a string changes only the first
 * match, so the text may contain the placeholder just once. The outer arc keeps the accent colour.
 */
const WORDMARK = `<g fill="none" stroke="COLOR" stroke-width="9" stroke-linejoin="round" stroke-linecap="round"><path d="M10 16h28L12 48h28"/><circle cx="67" cy="32" r="16"/><path d="m94 16 14 32 14-32"/><circle cx="147" cy="32" r="16"/></g><path d="M174 19a27 27 0 0 1 0 26" fill="none" stroke="${ink.accent}" stroke-width="4.500" stroke-linecap="round"/>`;
/** The wordmark: four round letters, the last one with sound waves. 184 x 64. */
export const wordmark = (color: string = ink.text) => WORDMARK.replace('COLOR', color);
