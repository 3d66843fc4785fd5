/*
 * Checks which systems count as able to capture audio and which programs are listed, with a mocked
 * release and a replaced tool runner deciding the answers.
 */
import os from 'node:os';
import { afterEach, describe, expect, test, vi } from 'vitest';
// By this path it isn't replaced with its stand-in.
import capture from '../audio-capture/windows-capture.ts';
import { shell } from '../shell.ts';

afterEach(() => void vi.restoreAllMocks());

describe('capturing audio on Windows', () => {
  // On Windows the third part of the version decides: 19040 falls one short of the first accepted
  // build, 19041 just reaches it.
  test.each([
    [true, '10.0.19040', false],
    [true, '10.0.19041', true],
    [true, '10.0.26100', true],
    [false, '6.1.0-41-amd64', false],
  ])('on Windows (%s) with the version %s it is supported: %s', (isWindows, version, supported) => {
    vi.spyOn(os, 'release').mockReturnValue(version);
    shell.isWindows = isWindows;
    expect(capture.isPlatformSupported()).toBe(supported);
  });

  test('lists the programs that play, without Zovo’s own processes', async () => {
    const music = { pid: 4101, name: '云雀音乐' };
    // The entry with this process's own pid has to be dropped, so only the music program is left.
    shell.runTool = async () => JSON.stringify([{ pid: process.pid, name: 'Zovo' }, music]);
    expect(await capture.getProcessList()).toEqual([music]);
    shell.runTool = () => Promise.reject(new Error('0xc0000005'));
    await expect(capture.getProcessList()).rejects.toThrow('0xc0000005');
  });
});
