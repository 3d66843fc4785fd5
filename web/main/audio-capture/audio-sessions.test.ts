/*
 * Checks the list of sounding programs against devices and sessions that a native test library
 * supplies. It runs only on Windows, and only if that library has been built.
 */
import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import koffi from 'koffi';
import { expect, test } from 'vitest';

/** Built from fixtures/audio-sessions.c. */
const DEVICES = resolve('.cache/audio-sessions.dll');
const [INACTIVE, ACTIVE, EXPIRED] = [0, 1, 2];
/**
 * No process is expected to have this id, so the list falls back to a name made from the number.
 */
const GONE = 0x7ffffffc;

test.runIf(process.platform === 'win32' && existsSync(DEVICES))(
  'lists each program with an active session on any device once, without the system’s own sounds',
  async () => {
    const devices = koffi.load(DEVICES);
    expect(devices.func('replaceDevices', 'int32', [])()).toBe(0);
    const addSession = devices.func('addSession', 'void', ['int', 'uint32', 'int', 'int']);
    addSession(1, 0, ACTIVE, 1);
    addSession(1, 4, INACTIVE, 0);
    addSession(1, process.pid, ACTIVE, 0);
    addSession(1, process.pid, ACTIVE, 0);
    // The third active session of this process, now on another device, still adds no second entry.
    addSession(2, process.pid, ACTIVE, 0);
    addSession(2, process.ppid, EXPIRED, 0);
    addSession(2, GONE, ACTIVE, 0);
    const { soundingPrograms } = await import('./audio-sessions.ts');
    expect(soundingPrograms()).toEqual([
      { pid: process.pid, name: expect.stringContaining('Node.js') },
      { pid: GONE, name: `进程 ${GONE}` },
    ]);
  },
);
