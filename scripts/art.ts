// Draws all pictures and cues of the application into resources/: npm run art
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { chromium } from 'playwright-core';
import { icons } from './art/icons.ts';
import { illustrations } from './art/illustrations.ts';
import { pictures } from './art/pictures.ts';
import { writeSounds } from './art/sounds.ts';
import { onPath } from './system.ts';

const tidy = (svg: string) => `${svg.replace(/\s*\n\s*/g, '').replace(/(\.\d*?[1-9])0+(?=[^\d])/g, '$1')}\n`;

const browser = await chromium.launch({
  executablePath: process.env.STANDIN_CHROMIUM ?? onPath('chromium') ?? 'chromium',
});
const page = await browser.newPage();
for (const [name, { width, height, svg }] of Object.entries({ ...icons, ...pictures, ...illustrations })) {
  const file = join('resources/images', name);
  mkdirSync(dirname(file), { recursive: true });
  if (name.endsWith('.svg')) {
    writeFileSync(file, tidy(svg));
    continue;
  }
  const type = name.endsWith('.webp') ? 'image/webp' : 'image/png';
  const data = await page.evaluate(
    async ([source, w, h, mime]) => {
      const image = new Image();
      image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(source)}`;
      await image.decode();
      const canvas = Object.assign(document.createElement('canvas'), { width: w, height: h });
      canvas.getContext('2d')?.drawImage(image, 0, 0);
      return canvas.toDataURL(mime, 0.86);
    },
    [svg, width, height, type] as const,
  );
  writeFileSync(file, Buffer.from(data.slice(data.indexOf(',') + 1), 'base64'));
}
await browser.close();
writeSounds('resources/sounds');
console.log('✓ resources/images, resources/sounds');
