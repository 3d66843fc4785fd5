// Acceleration on systems other than Windows: a stand-in library, and an elevation that shows no prompt.
import { type ChildProcess, spawn } from 'node:child_process';
import { existsSync } from 'node:fs';
import { mkdir } from 'node:fs/promises';
import { delimiter, dirname, resolve } from 'node:path';
import type { HelperLaunchOptions } from '../web/main/acceleration/open-helper-connection.ts';
import { run, step } from './steps.ts';
import { onPath } from './system.ts';

const SOURCE = 'standins/acceleration/library.c';
/** Not in ppsdk/, which may hold the real library. */
const LIBRARY = resolve('dist-standins/acceleration.so');

/** Without a compiler the application still starts, and reports the library as missing. */
export async function buildAccelerationLibrary(): Promise<void> {
  if (process.platform !== 'linux' || !onPath('gcc')) return;
  await step('Acceleration library', async () => {
    await mkdir(dirname(LIBRARY), { recursive: true });
    await run('gcc', ['-shared', '-fPIC', '-O2', '-Wall', '-Wextra', '-Werror', '-pthread', '-o', LIBRARY, SOURCE]);
  });
}

/** The environment variables that the desktop process needs to accelerate on the stand-ins. */
export function accelerationEnvironment(): Record<string, string> {
  if (process.platform !== 'linux' || !existsSync(LIBRARY)) return {};
  return {
    ZOVO_ACCELERATION: LIBRARY,
    LOCALAPPDATA: resolve('dist-standins/local-data'),
    PATH: [resolve('standins/acceleration'), process.env.PATH].join(delimiter),
  };
}

/** Starts the built acceleration process directly, for callers that need to observe its exit. */
export function startHelper({ pipeName, nonce, parentPid }: HelperLaunchOptions): ChildProcess {
  const options = [`--acc-helper-pipe=${pipeName}`, `--acc-helper-nonce=${nonce}`, `--acc-helper-parent=${parentPid}`];
  return spawn(process.execPath, ['--import', './dist-standins/register.js', '.', '--acc-helper', ...options], {
    env: { ...process.env, ...accelerationEnvironment() },
    stdio: 'ignore',
  });
}
