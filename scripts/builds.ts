// Builds the pages, the desktop process with its preload script, and the stand-ins.
import { copyFile, mkdir, writeFile } from 'node:fs/promises';
import { type Settings, settingsScript } from '../bridge/settings.ts';
import { buildAccelerationLibrary } from './acceleration.ts';
import { settings as installed } from './settings.ts';
import { run, step } from './steps.ts';

export interface BuildOptions {
  /** Lets the pages talk to the chat and voice stand-ins instead of the real clouds. */
  standins: boolean;
  settings?: Settings;
}

/** What the desktop process itself shows: the icon of windows and tray, and the splash's wordmark. */
const SHELL_IMAGES = ['logo.png', 'win-logo.png', 'logo-text.svg'];

export async function build({ standins, settings = installed }: BuildOptions): Promise<void> {
  await Promise.all([
    step('页面', () =>
      run('npx', ['vite', 'build', '--logLevel', 'warn', ...(standins ? ['--mode', 'standins'] : [])]),
    ),
    step('桌面进程', () => run('npx', ['rolldown', '-c', 'rolldown.config.ts', '--logLevel', 'warn'])),
    standins && buildAccelerationLibrary(),
  ]);
  await mkdir('dist/images', { recursive: true });
  for (const name of SHELL_IMAGES) await copyFile(`resources/images/${name}`, `dist/images/${name}`);
  await writeFile('dist/settings.json', JSON.stringify(settings, null, 2));
  await writeFile('dist/pages/settings.js', settingsScript(settings));
}
