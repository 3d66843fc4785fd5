// Draws all pictures and cues of the application into resources/: npm run art
// With a folder, only its pictures: npm run art help/
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { helpPictures } from './art/help.ts';
import { icons } from './art/icons.ts';
import { illustrations } from './art/illustrations.ts';
import { indexedPng } from './art/indexed-png.ts';
import { pictures } from './art/pictures.ts';
import { writeSounds } from './art/sounds.ts';
import { launchBrowser } from './launch-browser.ts';
import { fail, StepFailed } from './steps.ts';

/**
 * Removes each line break with the spaces around it, so the markup must not rely on a break to
 * separate two attributes. Then cuts trailing zeros: 4.500 becomes 4.5, while 1.00 stays, as the
 * pattern needs a non-zero decimal.
 */
const tidy = (svg: string) => `${svg.replace(/\s*\n\s*/g, '').replace(/(\.\d*?[1-9])0+(?=[^\d])/g, '$1')}\n`;

const folder = process.argv[2] ?? '';
/**
 * A plain prefix test, so `help/voice-cannot` selects the pictures of both articles that begin
 * that way.
 */
const drawings = Object.entries({ ...icons, ...pictures, ...illustrations, ...helpPictures }).filter(([name]) =>
  name.startsWith(folder),
);
if (drawings.length === 0) fail([new StepFailed(`No picture's path begins with ${folder}`)]);
const browser = await launchBrowser();
const page = await browser.newPage();
for (const [name, { width, height, svg }] of drawings) {
  const file = join('resources/images', name);
  mkdirSync(dirname(file), { recursive: true });
  if (name.endsWith('.svg')) {
    writeFileSync(file, tidy(svg));
    continue;
  }
  const type = name.endsWith('.webp') ? 'image/webp' : 'image/png';
  const isFlat = name in helpPictures;
  // The function runs inside the page and sees only the values passed in the array. The picture
  // comes back as a base64 string.
  const data = await page.evaluate(
    async ([source, w, h, mime, raw]) => {
      const image = new Image();
      image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(source)}`;
      // Without this wait drawImage could run before the image is ready and leave the canvas
      // blank.
      await image.decode();
      const canvas = Object.assign(document.createElement('canvas'), { width: w, height: h });
      const context = canvas.getContext('2d') as CanvasRenderingContext2D;
      context.drawImage(image, 0, 0);
      // The quality affects WebP only; PNG ignores it.
      if (!raw) return canvas.toDataURL(mime, 0.86);
      return btoa(Array.from(context.getImageData(0, 0, w, h).data, (byte) => String.fromCharCode(byte)).join(''));
    },
    [svg, width, height, type, isFlat] as const,
  );
  // A data URL carries its base64 after the comma. The raw route has no comma, so indexOf gives -1
  // and slice(0) keeps everything.
  const bytes = Buffer.from(data.slice(data.indexOf(',') + 1), 'base64');
  writeFileSync(file, isFlat ? indexedPng(bytes, width, height) : bytes);
}
await browser.close();
if (!folder) writeSounds('resources/sounds');
console.log(folder ? `✓ resources/images/${folder}` : '✓ resources/images, resources/sounds');
