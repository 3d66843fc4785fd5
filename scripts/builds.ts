// Builds the pages, the desktop process with its preload script, and the stand-ins.
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { copyFile, cp, mkdir, rm, writeFile } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { type Settings, settingsScript } from '../bridge/settings.ts';
import { buildAccelerationLibrary } from './acceleration.ts';
import { settings as installed } from './settings.ts';
import { runPackage, step } from './steps.ts';

interface BuildOptions {
  /** Lets the pages talk to the chat and voice stand-ins instead of the real clouds. */
  standins: boolean;
  settings?: Settings;
}

/** The images that the desktop process itself shows: the window and tray icon, and the splash's wordmark. */
const SHELL_IMAGES = ['logo.png', 'win-logo.png', 'logo-text.svg'];

const SOURCE_FOLDERS = ['bridge', 'helper', 'resources', 'standins', 'ui', 'web'];
const SOURCE_FILES = ['package-lock.json', 'rolldown.config.ts', 'vite.config.ts', 'scripts/builds.ts'];
/** Records the state of the sources from which the stand-in build in dist/ was made. */
const STAMP = 'dist-standins/stamp';
export const PRODUCTION = 'dist-production';

function sourceState(): string {
  const files = SOURCE_FOLDERS.flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((name) => join(folder, name)),
  );
  const changes = [...files, ...SOURCE_FILES]
    .filter((file) => !/\.test\.tsx?$/.test(file))
    .map((file) => statSync(file))
    .flatMap((stat) => (stat.isFile() ? stat.ctimeMs : []));
  return JSON.stringify([changes.length, Math.max(...changes), installed]);
}

/** Makes the stand-in build, unless the sources are unchanged since the last one. */
export async function buildIfChanged(): Promise<void> {
  const state = sourceState();
  if (existsSync('dist') && existsSync(STAMP) && readFileSync(STAMP, 'utf8') === state) return;
  await build({ standins: true });
  await writeFile(STAMP, state);
}

/** Builds the production pages, real SDKs included, into a separate folder. Needs dist/ to be built. */
export async function buildProductionIfChanged(): Promise<void> {
  const state = sourceState();
  const stamp = join(PRODUCTION, 'stamp');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === state) return;
  await rm(PRODUCTION, { recursive: true, force: true });
  await cp('dist', join(PRODUCTION, 'dist'), { recursive: true, filter: (path) => path !== join('dist', 'pages') });
  await copyFile('package.json', join(PRODUCTION, 'package.json'));
  const pages = resolve(PRODUCTION, 'dist/pages');
  await step('Production pages', () =>
    runPackage('node_modules/vite', ['build', '--logLevel', 'warn', '--outDir', pages]),
  );
  await writeFile(stamp, state);
}

export async function build({ standins, settings = installed }: BuildOptions): Promise<void> {
  await rm(STAMP, { force: true });
  await Promise.all([
    step('Pages', () =>
      runPackage('node_modules/vite', ['build', '--logLevel', 'warn', ...(standins ? ['--mode', 'standins'] : [])]),
    ),
    step('Desktop process', () =>
      runPackage('node_modules/rolldown', ['-c', 'rolldown.config.ts', '--logLevel', 'warn']),
    ),
    standins && buildAccelerationLibrary(),
  ]);
  await mkdir('dist/images', { recursive: true });
  for (const name of SHELL_IMAGES) await copyFile(`resources/images/${name}`, `dist/images/${name}`);
  await writeFile('dist/settings.json', JSON.stringify(settings, null, 2));
  await writeFile('dist/pages/settings.js', settingsScript(settings));
}
