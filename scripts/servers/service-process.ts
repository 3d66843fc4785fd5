import type { ChildProcess } from 'node:child_process';
import { StepFailed } from '../steps.ts';
import { spawnOwned } from './processes.ts';

/** Starts the built stand-in service, and resolves once it listens. Unless `quiet`, it prints its accounts. */
export function startServiceProcess(file: string, url: string, quiet = false): Promise<ChildProcess> {
  const { port } = new URL(url);
  const child = spawnOwned(process.execPath, ['--enable-source-maps', file], {
    env: { ...process.env, PORT: port },
    stdio: ['ignore', quiet ? 'ignore' : 'inherit', 'inherit', 'ipc'],
  });
  return new Promise((resolve, reject) => {
    // Its message, not an answer at the address, which may be another program's.
    child.once('message', () => resolve(child));
    child.once('exit', () => reject(new StepFailed(`The stand-in service could not start on port ${port}.`)));
  });
}
