// Shared by the scripts: prints a line for each step, and runs programs with their output kept for failures.
import { spawn } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';

export class StepFailed extends Error {}

const seconds = (since: number) => `${((Date.now() - since) / 1000).toFixed(1)} s`;

/** Prints one line for a finished step, followed by its output if it failed. */
export async function step<T>(title: string, work: () => Promise<T>): Promise<T> {
  const start = Date.now();
  try {
    const result = await work();
    console.log(`✓ ${title} (${seconds(start)})`);
    return result;
  } catch (error) {
    console.error(`✗ ${title} (${seconds(start)})`);
    throw error;
  }
}

interface RunOptions {
  env?: Record<string, string | undefined>;
  /** Shows the program's output as it comes. */
  live?: boolean;
  /** A command that runs the program, such as `['unshare', '--net']`. */
  within?: readonly string[];
}

/** Runs a program to its end; its output is the result, or the message of the failure. */
export function run(
  command: string,
  args: string[],
  { env, live = false, within = [] }: RunOptions = {},
): Promise<string> {
  const [program = command, ...input] = [...within, command, ...args];
  return new Promise((resolve, reject) => {
    const child = spawn(program, input, {
      env: { ...process.env, ...env },
      stdio: live ? 'inherit' : ['ignore', 'pipe', 'pipe'],
    });
    let output = '';
    child.stdout?.on('data', (chunk) => (output += chunk));
    child.stderr?.on('data', (chunk) => (output += chunk));
    child.on('error', reject);
    child.on('close', (code) => (code === 0 ? resolve(output) : reject(new StepFailed(output.trim() || command))));
  });
}

/** Runs the program of the package in that folder with this Node: on Windows npx needs a shell, which splits paths. */
export function runPackage(folder: string, args: string[], options?: RunOptions): Promise<string> {
  const { bin } = JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8'));
  const [program] = typeof bin === 'string' ? [bin] : Object.values<string>(bin);
  return run(process.execPath, [join(folder, program as string), ...args], options);
}

/** Why a program failed, in one line: the first error of its output, or else the last line. */
export const reasonOf = ({ message }: Error): string =>
  /Error: (.+)/.exec(message)?.[1] ?? message.replace(/^.*\n/s, '');

/** Prints the errors and exits. */
export function fail(errors: unknown[]): never {
  for (const error of errors) console.error(`\n${error instanceof StepFailed ? error.message : error}`);
  process.exit(1);
}
