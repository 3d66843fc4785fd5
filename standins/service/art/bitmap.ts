// Real storage holds bitmaps, which a browser decodes off the page's thread. Served as SVG, each drawing would cost that
// thread about 10 ms and distort every measurement.
import { createHash, randomUUID } from 'node:crypto';
import { mkdir, readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

const CACHE = 'node_modules/.cache/pictures';
const FRAME_MS = 100;

/** One conversion at a time: they share Node's few threads with the file reads that serve the pages. */
let queue: Promise<unknown> = Promise.resolve();

async function convert(frames: string[]): Promise<Buffer> {
  const { default: sharp } = await import('sharp');
  const inputs = frames.map((frame) => Buffer.from(frame));
  const image = inputs.length > 1 ? sharp(inputs, { join: { animated: true } }) : sharp(inputs[0]);
  return image.webp({ quality: 90, effort: 1, delay: FRAME_MS }).toBuffer();
}

/** A WebP of these SVG frames, animated if there are several. Converted once, then read from a cache on disk. */
export async function toBitmap(frames: string[]): Promise<Uint8Array<ArrayBuffer>> {
  const file = join(CACHE, `${createHash('sha1').update(frames.join()).digest('hex')}.webp`);
  const store = async () => {
    const bytes = await convert(frames);
    // Renamed into place, since several services may run side by side.
    const partial = `${file}.${randomUUID()}`;
    await mkdir(CACHE, { recursive: true });
    await writeFile(partial, bytes);
    await rename(partial, file);
    return bytes;
  };
  const read = () => readFile(file);
  const bytes = await read().catch(() => {
    const stored = queue.then(() => read().catch(store));
    queue = stored.catch(() => {});
    return stored;
  });
  return new Uint8Array(bytes);
}
