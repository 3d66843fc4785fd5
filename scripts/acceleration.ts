// Acceleration off Windows: a library that only plays its part, and an elevation that nobody is asked for.
import { type ChildProcess, spawn } from 'node:child_process';
import { existsSync } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import { delimiter, dirname, resolve } from 'node:path';
import type { HelperLaunchOptions } from '../web/main/acceleration/open-helper-connection.ts';
import { LIBRARY } from './package-obstacles.ts';
import { run, step } from './steps.ts';
import { onPath } from './system.ts';

const SOURCE = 'standins/acceleration/library.c';

/** Without a compiler the application starts too, and says that the library is missing. */
export async function buildAccelerationLibrary(): Promise<void> {
  if (process.platform !== 'linux' || !onPath('gcc')) return;
  await step('Acceleration library', async () => {
    await mkdir(dirname(LIBRARY), { recursive: true });
    await run('gcc', ['-shared', '-fPIC', '-O2', '-Wall', '-Wextra', '-Werror', '-pthread', '-o', LIBRARY, SOURCE]);
  });
}

/** What the desktop process needs in its environment to accelerate on the stand-ins. */
export function accelerationEnvironment(): Record<string, string> {
  if (process.platform !== 'linux' || !existsSync(LIBRARY)) return {};
  return {
    ZOVO_ACCELERATION: '1',
    LOCALAPPDATA: resolve('dist-standins/local-data'),
    PATH: [resolve('standins/acceleration'), process.env.PATH].join(delimiter),
  };
}

/** Starts the built acceleration process itself, for whoever wants to see how it ends. */
export function startHelper({ pipeName, nonce, parentPid }: HelperLaunchOptions): ChildProcess {
  const options = [`--acc-helper-pipe=${pipeName}`, `--acc-helper-nonce=${nonce}`, `--acc-helper-parent=${parentPid}`];
  return spawn(process.execPath, ['--import', './dist-standins/register.js', '.', '--acc-helper', ...options], {
    env: { ...process.env, ...accelerationEnvironment() },
    stdio: 'ignore',
  });
}
