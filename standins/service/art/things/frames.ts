// Avatar frames, 400 x 400. The avatar fills the middle 58 % of the side.
import { dice } from '../dice.ts';
import { at, lighter, paired, path, slant, times, turned } from '../svg.ts';
import { MOTIFS } from './motifs.ts';

/**
 * Unlike `ring` in svg.ts, the centre is fixed and `rest` carries the stroke as raw attributes.
 * The avatar has a radius of 116, so `reach` minus half of `width` should not fall below that: 121
 * with a width of 9 leaves 116.5.
 */
const ring = (reach: number, width: number, rest: string) =>
  `<circle cx="200" cy="200" r="${reach}" fill="none" stroke-width="${width}" ${rest}/>`;

export function neonFrame(): string {
  // The 72 bars stand 5 degrees apart and grow outwards from a distance of 132, between 6 and 40
  // long. `Math.abs` is needed because a negative number raised to 1.5 is NaN.
  const bars = Array.from({ length: 72 }, (_, index) => {
    const height = 6 + 34 * Math.abs(Math.sin(index * 0.35) * Math.cos(index * 0.13)) ** 1.5;
    return `<path d="M200 ${68 - height}v${height}" transform="rotate(${index * 5} 200 200)"/>`;
  });
  // The gradient is measured in the whole picture, so one sweep runs over the ring and the bars.
  // Measured by shape it would fail on the bars, since an upright line has a box of no width. The
  // hand-written id has no digit and cannot meet the `d0`, `d1` ids from `svg`.
  return (
    '<defs><linearGradient id="n" gradientUnits="userSpaceOnUse" x1="60" y1="60" x2="340" y2="340"><stop stop-color="#3ff5ff"/><stop offset=".5" stop-color="#5b7bff"/><stop offset="1" stop-color="#e05bff"/></linearGradient></defs>' +
    `<g stroke="url(#n)">${ring(121, 9, '')}<g stroke-width="5" stroke-linecap="round">${bars.join('')}</g></g>`
  );
}

export function lighthouseFrame(): string {
  // The angles leave gaps at the top, where the tower stands, and at the other three quarters. The
  // remainder of the index sets both distance and size, so the stars farther out are larger.
  const stars = [200, 222, 246, 300, 322, 342, 20, 44, 62, 118, 140, 160].map(
    (angle, index) =>
      `<circle cx="200" cy="${58 - (index % 3) * 7}" r="${2 + (index % 3)}" transform="rotate(${angle} 200 200)"/>`,
  );
  // The tower comes last because it must cover the middle of the beam, which is brightest there
  // and fades out towards both sides.
  return (
    '<defs><linearGradient id="d" x2="0" y2="1"><stop stop-color="#ffe08a"/><stop offset=".45" stop-color="#3d6fb4"/><stop offset="1" stop-color="#16264a"/></linearGradient>' +
    '<linearGradient id="r"><stop stop-color="#ffe9a8" stop-opacity="0"/><stop offset=".5" stop-color="#ffe9a8"/><stop offset="1" stop-color="#ffe9a8" stop-opacity="0"/></linearGradient></defs>' +
    `${ring(124, 14, 'stroke="url(#d)"')}${ring(134, 3, 'stroke="#ffe9a8" stroke-opacity=".65"')}` +
    `<g fill="#ffe9a8">${stars.join('')}</g><path d="M40 22 200 44 360 22v52L200 52 40 74z" fill="url(#r)" opacity=".85"/>` +
    '<path d="M184 92l5-34h22l5 34z" fill="#f4f6fb"/><path d="M186.5 76l1.8-10h23.4l1.8 10z" fill="#e5484d"/><path d="M187 58V42h26v16z" fill="#ffd45e"/><path d="M182 43l18-17 18 17z" fill="#e5484d"/>'
  );
}

export function sodaFrame(): string {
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
      `<circle cx="${x}" cy="${y}" r="${r}" fill="#ffd9a0" fill-opacity=".35" stroke="#fff3dc" stroke-width="2.5"/>`,
  );
  // Eight cuts at 45 degrees around the slice's own origin; `slice` moves and scales them together
  // with the discs.
  const cuts = Array.from({ length: 8 }, (_, index) => `<path d="M0-6v-34" transform="rotate(${index * 45})"/>`);
  const slice = (x: number, y: number, size: number) =>
    `<g transform="translate(${x} ${y}) scale(${size})"><circle r="50" fill="#ff8a1f"/><circle r="43" fill="#fff1d6"/><circle r="39" fill="#ffab3d"/><g stroke="#fff1d6" stroke-width="5" stroke-linecap="round">${cuts.join('')}</g></g>`;
  // The slices are drawn last, over ring and leaf. The large one comes within about 98 of the
  // centre, so it reaches over the edge of the avatar's circle.
  return (
    '<defs><linearGradient id="o" x2="1" y2="1"><stop stop-color="#ffd04f"/><stop offset="1" stop-color="#ff6a2b"/></linearGradient></defs>' +
    `${ring(124, 14, 'stroke="url(#o)"')}${ring(124, 3, 'stroke="#fff3dc" stroke-opacity=".8" stroke-dasharray="70 30" stroke-linecap="round"')}${bubbles.join('')}` +
    `<path d="M262 330c-26 30-60 26-72 8 26-16 52-18 72-8z" fill="#53c46b"/>${slice(304, 304, 0.98)}${slice(236, 336, 0.5)}`
  );
}

/** Leaves or feathers around a sign, for any other name. */
export function wreathFrame(name: string, color: string): string {
  const { pick } = dice(name);
  const leaf = pick(['M0 128q6-4 44 6q-14 26-44-6', 'M0 126q30 0 52 40q-40-4-52-40']);
  const sign = MOTIFS[pick(['crown', 'moon', 'crystal', 'flame'] as const)];
  // `slant` leaves a mark instead of a finished gradient, so this frame has to go through `svg`,
  // which collects the definition. The eight leaves rise from the bottom on each side and get
  // lighter by 8 % a step, up to 56 %.
  return (
    ring(124, 13, `stroke="${slant(lighter(color, 0.6), color)}"`) +
    at(200, 200, 1, paired(times(8, (index) => turned(-8 - index * 15, path(leaf, lighter(color, index * 0.08)))))) +
    at(200, 52, 0.8, sign('#ffd45e', color))
  );
}
