// Takes the README's screenshots again: npm run script readme-pictures
import { mkdir } from 'node:fs/promises';
import sharp from 'sharp';
import { startPhotoTour } from './tour/photo-tour.ts';

const PICTURES = ['lobby', 'companions', 'text-channel', 'voice-channel'];

await mkdir('docs', { recursive: true });
const { application, settle, signIn } = await startPhotoTour();
const { main, tour } = await signIn({ width: 1240, height: 820 });
async function take(path: string): Promise<void> {
  // An empty part of the title bar, so that nothing shows as hovered.
  await main.mouse.move(400, 24);
  // A shared screen takes a moment to show its first frame.
  await main.waitForTimeout(2500);
  await settle(main);
  const file = `docs/${path}.webp`;
  await sharp(await main.screenshot({ animations: 'disabled' }))
    .webp({ quality: 90, smartSubsample: true })
    .toFile(file);
  console.log(file);
}
for (const picture of PICTURES) await tour.walk({ only: (path) => path === picture, visit: take });
await application.close();
process.exit();
