// Reports which of the requested programs is running.
import { readdir, readFile } from 'node:fs/promises';
import { win32 } from 'node:path';
import { runTool } from '../system/run-tool.ts';
import { answerRequests } from './worker.ts';

async function runningPrograms(): Promise<string[]> {
  if (process.platform === 'win32') {
    // Without the UTF-8 code page, names outside the system's character set would be garbled.
    const list = await runTool('cmd.exe', ['/d', '/c', 'chcp 65001 >nul & tasklist /fo csv /nh'], 4500);
    return Array.from(list.matchAll(/^"([^"]+)"/gm), ([, name = '']) => name);
  }
  const commands = (await readdir('/proc'))
    .filter((entry) => /^\d+$/.test(entry))
    .map((pid) => readFile(`/proc/${pid}/cmdline`, 'utf8').catch(() => '')); // the process may have exited
  return (await Promise.all(commands)).map((command) => win32.basename(command.split('\0', 1)[0] ?? ''));
}

answerRequests(async ({ processNames = [] }) => {
  const running = new Set((await runningPrograms()).map((name) => name.toLowerCase()));
  const name = processNames.find((wanted) => running.has(wanted));
  return name && { name };
});
