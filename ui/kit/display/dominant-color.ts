import { decodePicture } from './large-pictures.ts';

/** A card's tint from its cover image: the mean colour of the lower part, sampled on a small canvas. */

const SIDE = 32;
const FIRST_ROW = 19;
const FALLBACK = 'rgb(34, 34, 38)';

const known = new Map<string, Promise<string>>();

/** "rgb({r}, {g}, {b})"; never fails. */
export function extractDominantColor(imageUrl: string): Promise<string> {
  const color = known.get(imageUrl) ?? read(imageUrl).catch(() => FALLBACK);
  known.set(imageUrl, color);
  return color;
}

async function read(imageUrl: string): Promise<string> {
  const image = new Image();
  image.crossOrigin = 'anonymous';
  image.src = imageUrl;
  await decodePicture(image);
  const context = new OffscreenCanvas(SIDE, SIDE).getContext('2d', { willReadFrequently: true });
  if (!context) return FALLBACK;
  context.drawImage(image, 0, 0, SIDE, SIDE);
  return meanColor(context.getImageData(0, FIRST_ROW, SIDE, SIDE - FIRST_ROW).data);
}

/** Averages the pixels that are at least half opaque. */
function meanColor(pixels: ArrayLike<number>): string {
  const sum = [0, 0, 0];
  let count = 0;
  for (let at = 0; at < pixels.length; at += 4) {
    if ((pixels[at + 3] ?? 0) < 128) continue;
    count += 1;
    for (const channel of [0, 1, 2]) sum[channel] = (sum[channel] ?? 0) + (pixels[at + channel] ?? 0);
  }
  return count ? `rgb(${sum.map((total) => Math.round(total / count)).join(', ')})` : FALLBACK;
}
