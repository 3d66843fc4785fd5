// A canvas writes PNG with four bytes a pixel; a flat drawing is a third of that size with a palette.
import { crc32, deflateSync } from 'node:zlib';

const SIGNATURE = Buffer.from('89504e470d0a1a0a', 'hex');
const PALETTE_SIZE = 128;

function uint32(value: number): Buffer {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32BE(value);
  return bytes;
}

function chunk(type: string, data: Buffer): Buffer {
  const body = Buffer.concat([Buffer.from(type), data]);
  return Buffer.concat([uint32(data.length), body, uint32(crc32(body))]);
}

const channels = (colour: number) => [colour >> 16, (colour >> 8) & 255, colour & 255] as const;

/** Opaque RGBA pixels as a PNG of their most frequent colours; every other colour takes the nearest of those. */
export function indexedPng(rgba: Buffer, width: number, height: number): Buffer {
  const pixels = Array.from({ length: width * height }, (_, index) => rgba.readUIntBE(index * 4, 3));
  const counts = new Map<number, number>();
  for (const colour of pixels) counts.set(colour, (counts.get(colour) ?? 0) + 1);
  const byFrequency = [...counts].sort((a, b) => b[1] - a[1]).map(([colour]) => colour);
  const palette = byFrequency.slice(0, PALETTE_SIZE).map(channels);
  const nearest = new Map(
    byFrequency.map((colour) => {
      const [red, green, blue] = channels(colour);
      const distances = palette.map(([r, g, b]) => Math.hypot(r - red, g - green, b - blue));
      return [colour, distances.indexOf(Math.min(...distances))];
    }),
  );
  // Each row begins with its filter type: 0, none.
  const rows = Buffer.alloc((width + 1) * height);
  for (const [index, colour] of pixels.entries())
    rows[index + Math.floor(index / width) + 1] = nearest.get(colour) ?? 0;
  return Buffer.concat([
    SIGNATURE,
    // Eight bits a pixel, with a palette.
    chunk('IHDR', Buffer.concat([uint32(width), uint32(height), Buffer.from([8, 3, 0, 0, 0])])),
    chunk('PLTE', Buffer.from(palette.flat())),
    chunk('IDAT', deflateSync(rows, { level: 9 })),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}
