// A screenshot of every screen, dialog and window of the built application, to lay side by side.
// npm run screenshots -- [--size 1240x720] [--out FOLDER] [--list] [STOP]...
// A stop is named by a part of its path: `settings`, `workspace/income`, or `windows` for the small windows.
import { join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import type { Page } from 'playwright-core';
import { fail, StepFailed } from './steps.ts';
import { startPhotoTour } from './tour/photo-tour.ts';
import { showChat, showLogin, showOverlay, showTrayPopup, showUpdater } from './tour/small-windows.ts';
import { stopPaths } from './tour/tour.ts';

const { values, positionals } = parseArgs({
  options: { size: { type: 'string', default: '1240x925' }, out: { type: 'string' }, list: { type: 'boolean' } },
  allowPositionals: true,
});
/**
 * `1240x720` gives 1240 and 720. A missing, zero or non-numeric part becomes undefined, 0 or NaN,
 * which the next line turns away.
 */
const [width, height] = values.size.split('x').map(Number);
if (!width || !height) fail([new StepFailed('A size is written as 1240x720.')]);
const folder = resolve(values.out ?? `shots/${values.size}`);
/**
 * A stop matches by any part of its path, so `voice` also takes `voice-channel`. Without stops,
 * everything matches.
 */
const only = (path: string) => positionals.length === 0 || positionals.some((part) => path.includes(part));
const paths = [...stopPaths, 'windows'];
/**
 * Checked before the application starts, so a mistyped stop fails at once.
 */
const unknown = positionals.filter((part) => !paths.some((path) => path.includes(part)));
if (unknown.length > 0)
  fail([new StepFailed(`No stop is called ${unknown.join(', ')}. To see them all: npm run screenshots -- --list`)]);

if (values.list) {
  console.log(paths.filter(only).join('\n'));
  process.exit();
}

const { application, settle, signIn } = await startPhotoTour();
const shoot = async (page: Page, name: string) => {
  // Slashes become dots, so `workspace/income` is saved as `workspace.income.png` and all pictures
  // lie side by side in one folder.
  const path = join(folder, `${name.replaceAll('/', '.')}.png`);
  await settle(page);
  await page.screenshot({ path, animations: 'disabled' });
  console.log(path);
};
const shootWindow = (page: Page, name: string) => shoot(page, `windows/${name}`);

// Has to come before signIn, while nobody is signed in yet.
if (only('windows')) await showLogin(application, shootWindow);
const { main, tour } = await signIn({ width, height });
try {
  if (stopPaths.some(only)) await tour.walk({ only, visit: (path) => shoot(main, path) });
  if (only('windows')) {
    // The overlay is shot during the visit to the voice channel, so the tour goes there even if
    // that stop itself wasn't asked for.
    await tour.walk({ only: (path) => path === 'voice-channel', visit: () => showOverlay(application, shootWindow) });
    await showChat(application, main, shootWindow);
    await showTrayPopup(application, shootWindow);
    await showUpdater(application, shootWindow);
  }
} catch (error) {
  // Taken before the application closes, so that `failure.png` shows where the tour stopped.
  await shoot(main, 'failure');
  await application.close();
  fail([error]);
}
await application.close();
process.exit();
