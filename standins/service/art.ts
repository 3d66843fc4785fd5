// Pictures of the seeded community, drawn as SVG: a letter on a gradient, or rings of light in a dark room.
import type { World } from './world.ts';

const GRADIENTS = [
  ['#4361ee', '#7b2ff7'],
  ['#f76b1c', '#fad961'],
  ['#11998e', '#38ef7d'],
  ['#c31432', '#5b1a7a'],
  ['#1d4350', '#2aa7b8'],
  ['#42275a', '#c2628c'],
] as const;

const FONT = "'Noto Sans SC','Noto Sans CJK SC','Microsoft YaHei',sans-serif";

const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`;

const gradient = (hue: number) => {
  const [from, to] = GRADIENTS[hue % GRADIENTS.length] ?? GRADIENTS[0];
  return `<linearGradient id="g" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`;
};

/** An icon: the first character of a name. */
export function tile(name: string, hue: number): string {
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
  const x = width * (words ? 0.16 : 0.3 + ((seed * 37) % 60) / 100);
  const y = height * (0.2 + ((seed * 53) % 50) / 100);
  const rings = [0.08, 0.15, 0.24, 0.35, 0.48, 0.63].map(
    (reach, index) =>
      `<circle cx="${x}" cy="${y}" r="${width * reach}" fill="none" stroke="#fff" stroke-opacity="${0.3 - index * 0.045}" stroke-width="2"/>`,
  );
  const size = Math.min(height * 0.16, width / (words.length + 4));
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

/** Stores a picture and answers its object key. */
export function hang(world: World, key: string, picture: string): string {
  world.files.set(key, { type: 'image/svg+xml', bytes: new TextEncoder().encode(picture) });
  return key;
}
