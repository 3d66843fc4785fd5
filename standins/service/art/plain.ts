// Pictures of the seeded community, drawn as SVG: a letter on a gradient, or rings of light in a dark room.

const GRADIENTS = [
  ['#4361ee', '#7b2ff7'],
  ['#f76b1c', '#fad961'],
  ['#11998e', '#38ef7d'],
  ['#c31432', '#5b1a7a'],
  ['#1d4350', '#2aa7b8'],
  ['#42275a', '#c2628c'],
] as const;

/**
 * The value lands inside a double-quoted font-family attribute, so names with spaces take single
 * quotes; a double quote here would end the attribute early.
 */
const FONT = "'Noto Sans SC','Noto Sans CJK SC','Microsoft YaHei',sans-serif";

const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`;

/**
 * A picture holds one of these, and its id g is what fill="url(#g)" in tile and cover points to.
 */
const gradient = (hue: number) => {
  // The hue wraps around the six pairs: 8 gives 8 % 6 = 2, the green pair. A hue such as -1 or 1.5
  // finds no entry and falls back to the first pair.
  const [from, to] = GRADIENTS[hue % GRADIENTS.length] ?? GRADIENTS[0];
  return `<linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`;
};

/** An icon: the first character of a name. */
export function tile(name: string, hue: number): string {
  // Spreading splits the name by code point, so a character outside the basic plane stays whole
  // where name[0] would give half of it. An empty name leaves a plain gradient.
  const letter = [...name][0] ?? '';
  return svg(
    256,
    256,
    `<defs>${gradient(hue)}</defs><path fill="url(#g)" d="M0 0h256v256H0z"/>` +
      `<text x="128" y="128" dy=".36em" text-anchor="middle" font-size="116" font-weight="700" fill="#fff" ` +
      `font-family="${FONT}">${letter}</text>`,
  );
}

/** A cover: a voice as rings of light, around a point that follows from the seed; a poster has words on it too. */
export function cover(hue: number, seed: number, width = 960, height = 540, words = ''): string {
  // With words the light moves to 16 % of the width, clear of the text that ends at 94 %. Without
  // them a whole seed from 0 up lands between 30 % and 89 %: seed 1 gives 0.3 + 0.37, or 643 of
  // 960.
  const x = width * (words ? 0.16 : 0.3 + ((seed * 37) % 60) / 100);
  const y = height * (0.2 + ((seed * 53) % 50) / 100);
  // Each reach is a share of the width, so at 960 the radii run from 76.8 to 604.8 and the outer
  // rings are cut by the edges. Opacity falls from 0.3 to 0.075; an eighth ring would drop below
  // zero.
  const rings = [0.08, 0.15, 0.24, 0.35, 0.48, 0.63].map(
    (reach, index) =>
      `<circle cx="${x}" cy="${y}" r="${width * reach}" fill="none" stroke="#fff" stroke-opacity="${0.3 - index * 0.045}" stroke-width="2"/>`,
  );
  // At the default size the height caps the text at 86.4 up to seven characters; eight give 960 /
  // 12 = 80. The added 4 keeps a margin and avoids a division by zero when there are no words.
  const size = Math.min(height * 0.16, width / (words.length + 4));
  // The dark veil goes over the gradient but under the light, so that rings and words stand out.
  // The light's gradient uses picture coordinates, which keeps its centre on that of the rings.
  return svg(
    width,
    height,
    `<defs>${gradient(hue)}<radialGradient id="l" gradientUnits="userSpaceOnUse" cx="${x}" cy="${y}" r="${width * 0.4}">` +
      '<stop stop-color="#fff" stop-opacity=".3"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient></defs>' +
      `<path fill="url(#g)" d="M0 0h${width}v${height}H0z"/><path fill="#0b0c0e" fill-opacity=".28" d="M0 0h${width}v${height}H0z"/>` +
      `<path fill="url(#l)" d="M0 0h${width}v${height}H0z"/>${rings.join('')}` +
      `<text x="${width * 0.94}" y="${height / 2}" dy=".36em" text-anchor="end" font-size="${size}" font-weight="700" fill="#fff" font-family="${FONT}">${words}</text>`,
  );
}

const ring = (reach: number, width: number, rest: string) =>
  `<circle cx="200" cy="200" r="${reach}" fill="none" stroke-width="${width}" ${rest}/>`;

/**
 * The avatar has a radius of 116 here, and the ring covers 116.5 to 125.5, just outside it.
 */
function neonFrame(): string {
  const bars = Array.from({ length: 72 }, (_, index) => {
    // Heights stay between 6 and 40, so a bar ending at y = 68 keeps within the picture.
    const height = 6 + 34 * Math.abs(Math.sin(index * 0.35) * Math.cos(index * 0.13)) ** 1.5;
    return `<path d="M200 ${68 - height}v${height}" transform="rotate(${index * 5} 200 200)"/>`;
  });
  // A bar is a vertical line whose bounding box has no width, and a gradient in the default box
  // units would not paint it; hence the user space units.
  return (
    '<defs><linearGradient id="n" gradientUnits="userSpaceOnUse" x1="60" y1="60" x2="340" y2="340"><stop stop-color="#3ff5ff"/><stop offset=".5" stop-color="#5b7bff"/><stop offset="1" stop-color="#e05bff"/></linearGradient></defs>' +
    `<g stroke="url(#n)">${ring(121, 9, '')}<g stroke-width="5" stroke-linecap="round">${bars.join('')}</g></g>`
  );
}

function lighthouseFrame(): string {
  // Angles run clockwise from the top, with a gap from 342 to 20 for the tower. Star 1 sits 149
  // from the centre with radius 3.
  const stars = [200, 222, 246, 300, 322, 342, 20, 44, 62, 118, 140, 160].map(
    (angle, index) =>
      `<circle cx="200" cy="${58 - (index % 3) * 7}" r="${2 + (index % 3)}" transform="rotate(${angle} 200 200)"/>`,
  );
  return (
    '<defs><linearGradient id="d" x2="0" y2="1"><stop stop-color="#ffe08a"/><stop offset=".45" stop-color="#3d6fb4"/><stop offset="1" stop-color="#16264a"/></linearGradient>' +
    '<linearGradient id="r"><stop stop-color="#ffe9a8" stop-opacity="0"/><stop offset=".5" stop-color="#ffe9a8"/><stop offset="1" stop-color="#ffe9a8" stop-opacity="0"/></linearGradient></defs>' +
    `${ring(124, 14, 'stroke="url(#d)"')}${ring(134, 3, 'stroke="#ffe9a8" stroke-opacity=".65"')}` +
    `<g fill="#ffe9a8">${stars.join('')}</g><path d="M40 22 200 44 360 22v52L200 52 40 74z" fill="url(#r)" opacity=".85"/>` +
    '<path d="M184 92l5-34h22l5 34z" fill="#f4f6fb"/><path d="M186.500 76l1.800-10h23.400l1.800 10z" fill="#e5484d"/><path d="M187 58V42h26v16z" fill="#ffd45e"/><path d="M182 43l18-17 18 17z" fill="#e5484d"/>'
  );
}

function sodaFrame(): string {
  const bubbles = [
    [72, 96, 9],
    [52, 132, 6],
    [92, 62, 6],
    [44, 172, 10],
    [330, 92, 7],
    [350, 126, 10],
    [306, 62, 5],
    [64, 262, 6],
  ].map(
    ([x, y, r]) =>
      `<circle cx="${x}" cy="${y}" r="${r}" fill="#ffd9a0" fill-opacity=".35" stroke="#fff3dc" stroke-width="2.500"/>`,
  );
  const cuts = Array.from({ length: 8 }, (_, index) => `<path d="M0-6v-34" transform="rotate(${index * 45})"/>`);
  // Translating before scaling keeps x and y in picture units; a size of 0.5 turns the radius of
  // 50 into 25.
  const slice = (x: number, y: number, size: number) =>
    `<g transform="translate(${x} ${y}) scale(${size})"><circle r="50" fill="#ff8a1f"/><circle r="43" fill="#fff1d6"/><circle r="39" fill="#ffab3d"/><g stroke="#fff1d6" stroke-width="5" stroke-linecap="round">${cuts.join('')}</g></g>`;
  return (
    '<defs><linearGradient id="o" x2="1" y2="1"><stop stop-color="#ffd04f"/><stop offset="1" stop-color="#ff6a2b"/></linearGradient></defs>' +
    `${ring(124, 14, 'stroke="url(#o)"')}${ring(124, 3, 'stroke="#fff3dc" stroke-opacity=".8" stroke-dasharray="70 30" stroke-linecap="round"')}${bubbles.join('')}` +
    `<path d="M262 330c-26 30-60 26-72 8 26-16 52-18 72-8z" fill="#53c46b"/>${slice(304, 304, 0.98)}${slice(236, 336, 0.5)}`
  );
}

/** Around an avatar, which fills 58 % of the picture's side: a voice in neon, a lighthouse at night, an orange soda. */
export const frames = [neonFrame(), lighthouseFrame(), sodaFrame()].map((drawing) => svg(400, 400, drawing));
