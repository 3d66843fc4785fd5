// Records which script runs in this working tree, so that a second start finds the first one.
import { mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { uptime } from 'node:os';
import { dirname } from 'node:path';

const fileOf = (name: string) => `node_modules/.cache/${name}.json`;

/** The running process and what it has recorded, if there is one. */
export function runningScript<Data>(name: string): (Data & { pid: number }) | undefined {
  try {
    // After a crash and a restart of the computer, the process id may be another program's.
    if (statSync(fileOf(name)).mtimeMs < Date.now() - uptime() * 1000) return undefined;
    const record = JSON.parse(readFileSync(fileOf(name), 'utf8'));
    process.kill(record.pid, 0);
    return record;
  } catch {
    return undefined;
  }
}

/** Records this process until it exits. A further call replaces the data. */
export function recordScript(name: string, data: object = {}): void {
  mkdirSync(dirname(fileOf(name)), { recursive: true });
  writeFileSync(fileOf(name), JSON.stringify({ pid: process.pid, ...data }));
  process.once('exit', () => rmSync(fileOf(name), { force: true }));
}
