import type { ChildProcess } from 'node:child_process';
import { setTimeout as sleep } from 'node:timers/promises';
import { StepFailed } from '../steps.ts';
import { spawnOwned } from './processes.ts';

/** Starts the built stand-in service, and resolves once it responds. Unless `quiet`, it prints its accounts. */
export async function startServiceProcess(file: string, url: string, quiet = false): Promise<ChildProcess> {
  const child = spawnOwned(process.execPath, ['--enable-source-maps', file], {
    env: { ...process.env, PORT: new URL(url).port },
    stdio: ['ignore', quiet ? 'ignore' : 'inherit', 'inherit'],
  });
  for (let tries = 0; tries < 600; tries += 1) {
    if (child.exitCode !== null) throw new StepFailed('The stand-in service did not start.');
    if (await fetch(url).then(Boolean, () => false)) return child;
    await sleep(50);
  }
  child.kill();
  throw new StepFailed('The stand-in service does not answer.');
}
