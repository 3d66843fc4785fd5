// SVG elements as strings. Gradients, clips and filters are written where they are used; `svg` moves them to <defs>.

const FONT = "'Noto Sans SC','Noto Sans CJK SC','Microsoft YaHei',sans-serif";

export type View = [x: number, y: number, width: number, height: number];

/**
 * The double braces mark an element that `svg` later lifts out and replaces with `url(#d…)`. A
 * string holding such a mark means nothing until it passes through `svg`, and the element must
 * contain neither a line break nor `}}`, because the match stops at the first one.
 */
const define = (element: string) => `{{${element}}}`;

export function svg(width: number, height: number, content: string[], view: View = [0, 0, width, height]): string {
  const defs: string[] = [];
  // Equal elements share one definition, since the position in `defs` is the id. A gradient used
  // by three shapes is stored once, and all three refer to the same `url(#d0)`.
  const body = content.join('').replace(/\{\{(.*?)\}\}/g, (_, element: string) => {
    if (!defs.includes(element)) defs.push(element);
    return `url(#d${defs.indexOf(element)})`;
  });
  // The pattern is tied to the start, so only the outer tag gets the id; `<linearGradient x2="0"…`
  // becomes `<linearGradient id="d0" x2="0"…` and its stops stay as they are.
  const named = defs.map((element, index) => element.replace(/^<\w+/, `$& id="d${index}"`)).join('');
  const root = `xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${view.join(' ')}"`;
  // Shortens long decimals over the whole markup: below 10 to two places, otherwise to a whole
  // number, so 3.14159 becomes 3.14 and 57.2958 becomes 57. The minus sign is outside the match
  // and survives. Numbers with one or two decimals are left alone.
  return `<svg ${root} stroke-linecap="round" stroke-linejoin="round">${named && `<defs>${named}</defs>`}${body}</svg>`.replace(
    /\d+\.\d{3,}/g,
    (long) => Number(long).toFixed(Number(long) < 10 ? 2 : 0),
  );
}

export const path = (d: string, fill: string) => `<path d="${d}" fill="${fill}"/>`;
export const line = (d: string, color: string, width: number) =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}"/>`;
export const dashed = (d: string, color: string, width: number, dashes: string) =>
  `<g stroke-dasharray="${dashes}">${line(d, color, width)}</g>`;
/** A filled shape with an edge; an edge in the same colour rounds its corners. */
export const edged = (d: string, fill: string, width: number, edge = fill) =>
  `<path d="${d}" fill="${fill}" stroke="${edge}" stroke-width="${width}"/>`;
export const disc = (x: number, y: number, r: number, fill: string) =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"/>`;
export const ring = (x: number, y: number, r: number, color: string, width: number) =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="none" stroke="${color}" stroke-width="${width}"/>`;
export const oval = (x: number, y: number, rx: number, ry: number, fill: string) =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}"/>`;
/**
 * The plain form draws the same rectangle as a shorter path; only rounded corners need a real
 * `rect`.
 */
export const box = (x: number, y: number, width: number, height: number, fill: string, radius = 0) =>
  radius
    ? `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}"/>`
    : path(`M${x} ${y}h${width}v${height}h${-width}z`, fill);

/**
 * Braces are escaped along with the markup signs, because a name containing `{{` would otherwise
 * be taken for a definition by `svg`. Quotes are kept, so `text` may go between tags but not into
 * an attribute. The `dy` shift puts the middle of the letters near `y`.
 */
export function words(text: string, x: number, y: number, size: number, fill: string, anchor = 'middle'): string {
  const escaped = text.replace(/[<>&{}]/g, (sign) => `&#${sign.charCodeAt(0)};`);
  return `<text x="${x}" y="${y}" dy=".36em" text-anchor="${anchor}" font-size="${size}" font-weight="800" font-family="${FONT}" fill="${fill}">${escaped}</text>`;
}

const group = (attribute: string, parts: string[]) => `<g ${attribute}>${parts.join('')}</g>`;
/**
 * The shift comes before the scale, so `x` and `y` are in the units of the surrounding drawing and
 * only the parts shrink or grow.
 */
export const at = (x: number, y: number, scale: number, ...parts: string[]) =>
  group(`transform="translate(${x} ${y})scale(${scale})"`, parts);
export const turned = (degrees: number, ...parts: string[]) => group(`transform="rotate(${degrees})"`, parts);
export const flipped = (...parts: string[]) => group('transform="scale(-1 1)"', parts);
/** The parts and their mirror image across x = 0. */
export const paired = (...parts: string[]) => parts.join('') + flipped(...parts);
export const faint = (opacity: number, ...parts: string[]) => group(`opacity="${opacity}"`, parts);
/**
 * The outline is in the same coordinates as the parts, before any transform placed around the
 * result.
 */
export const clipped = (d: string, ...parts: string[]) =>
  group(`clip-path="${define(`<clipPath><path d="${d}"/></clipPath>`)}"`, parts);
/**
 * The filter area is enlarged by half the size of the parts on each side, as the default margin
 * would cut a wide blur off at a hard edge.
 */
export const blurred = (radius: number, ...parts: string[]) =>
  group(
    `filter="${define(`<filter x="-.5" y="-.5" width="2" height="2" color-interpolation-filters="sRGB"><feGaussianBlur stdDeviation="${radius}"/></filter>`)}"`,
    parts,
  );
export const times = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('');
/** Copies of a part, evenly turned around the origin. */
export const around = (count: number, part: string) => times(count, (index) => turned((index * 360) / count, part));

/**
 * Spreads the colours evenly: three land at 0, 0.5 and 1. It needs at least two, since one would
 * divide 0 by 0.
 */
const stops = (colors: string[]) =>
  colors.map((color, index) => `<stop offset="${index / (colors.length - 1)}" stop-color="${color}"/>`).join('');
/** Gradients over the shape that they fill: downwards, to the right, diagonally and outwards. */
export const fade = (...colors: string[]) => define(`<linearGradient x2="0" y2="1">${stops(colors)}</linearGradient>`);
export const across = (...colors: string[]) => define(`<linearGradient>${stops(colors)}</linearGradient>`);
export const slant = (...colors: string[]) => define(`<linearGradient y2="1">${stops(colors)}</linearGradient>`);
/**
 * Appends two hex digits of opacity, so the colour must be written as `#rrggbb`; a short form or a
 * gradient would give an unusable value.
 */
export const halo = (color: string) =>
  define(`<radialGradient>${stops([`${color}b0`, `${color}48`, `${color}14`, `${color}00`])}</radialGradient>`);
export const glow = (x: number, y: number, r: number, color: string) => disc(x, y, r, halo(color));

/** Blends two `#rrggbb` colours; `share` is that of the second. */
export function mix(from: string, to: string, share: number): string {
  // Reads two hex digits per channel, so `#fff` would yield NaN. Mixing `#000000` with `#ffffff`
  // at 0.25 gives 63.75, rounded to 64, hence `#404040`.
  const channel = (color: string, index: number) => Number.parseInt(color.slice(1 + index * 2, 3 + index * 2), 16);
  return `#${times(3, (index) =>
    Math.round(channel(from, index) * (1 - share) + channel(to, index) * share)
      .toString(16)
      .padStart(2, '0'),
  )}`;
}
/**
 * Moves towards a deep violet instead of black: `#2f6bff` becomes `#2a55cd` at the default share.
 */
export const darker = (color: string, share = 0.25) => mix(color, '#1a1238', share);
export const lighter = (color: string, share = 0.3) => mix(color, '#ffffff', share);

/**
 * The star is drawn with a reach of 10, so `size` is the distance from its centre to each tip.
 */
export const sparkle = (x: number, y: number, size: number, fill = '#fff') =>
  at(x, y, size / 10, path('M0-10Q1-1 10 0Q1 1 0 10Q-1 1-10 0Q-1-1 0-10', fill));
