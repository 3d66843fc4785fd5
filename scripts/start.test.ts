/*
 * Checks what a repeated start relies on: a held port is released despite a client, a desktop
 * process that exits early rejects with its code, and a record counts only if its process also
 * began when recorded.
 */
import { once } from 'node:events';
import { connect } from 'node:net';
import { expect, test } from 'vitest';
import { runDesktop } from './open-window.ts';
import { holdPort } from './servers/processes.ts';
import { recordScript, runningScript } from './servers/running.ts';

test('a browser tab that still asks for the service of the last start does not delay the next one', async () => {
  const { port, release } = await holdPort();
  await once(connect(port, '127.0.0.1').resume(), 'close');
  await release();
});

test('a desktop process that cannot start does not end the command', async () => {
  await expect(runDesktop(process.execPath, ['-e', 'process.exit(133)'])).rejects.toThrow('code 133');
});

test('a process that has the id of the last start is not taken for it', () => {
  recordScript('tried');
  expect(runningScript('tried')).toMatchObject({ pid: process.pid });
  // The data is spread last, so this replaces the recorded start while the process id stays right.
  recordScript('tried', { start: 'earlier' });
  expect(runningScript('tried')).toBeUndefined();
});
