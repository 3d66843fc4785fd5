// Records which script runs in this working tree, so that a second start finds the first one.
import { mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { uptime } from 'node:os';
import { dirname } from 'node:path';

const fileOf = (name: string) => `node_modules/.cache/${name}.json`;

/** When that process began, on Linux: a container that is started again gives out the same ids. */
const startOf = (pid: number) =>
  process.platform === 'linux' && readFileSync(`/proc/${pid}/stat`, 'utf8').split(' ')[21];

/** The running process and what it has recorded, if there is one. */
export function runningScript<Data>(name: string): (Data & { pid: number }) | undefined {
  try {
    // After a crash and a restart of the computer, the process id may be another program's.
    if (statSync(fileOf(name)).mtimeMs < Date.now() - uptime() * 1000) return undefined;
    const record = JSON.parse(readFileSync(fileOf(name), 'utf8'));
    process.kill(record.pid, 0);
    return startOf(record.pid) === record.start ? record : undefined;
  } catch {
    return undefined;
  }
}

/** Records this process until it exits. A further call replaces the data. */
export function recordScript(name: string, data: object = {}): void {
  mkdirSync(dirname(fileOf(name)), { recursive: true });
  writeFileSync(fileOf(name), JSON.stringify({ pid: process.pid, start: startOf(process.pid), ...data }));
  process.once('exit', () => rmSync(fileOf(name), { force: true }));
}
