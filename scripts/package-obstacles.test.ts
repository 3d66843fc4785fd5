/*
 * Checks which settings and library files block an installer. The cases vary one valid set of
 * settings and one minimal library header, so a reported obstacle comes from what the case
 * changed.
 */
import { describe, expect, test } from 'vitest';
import { localSettings, readSettings } from '../bridge/settings.ts';
import { packageObstacles } from './package-obstacles.ts';

const real = {
  ...localSettings('https://zovo.example'),
  SUPPORT_QQ: '12345678',
  OPERATOR_CONTACT_EMAIL: 'help@zovo.example',
  CUSTOMER_SERVICE_USER_ID: '42',
};

/**
 * Writes just the fields that the check reads. The number at 60 says that the PE header starts at
 * 64, so the machine is at 64 + 4 = 68 and the characteristics are at 64 + 22 = 86. The zeros of
 * the buffer complete the signature.
 */
function portableExecutable(machine: number, characteristics: number): Buffer {
  const file = Buffer.alloc(128);
  file.write('MZ');
  file.writeUInt32LE(64, 60);
  file.write('PE', 64);
  file.writeUInt16LE(machine, 68);
  file.writeUInt16LE(characteristics, 86);
  return file;
}
/**
 * 0x2022 contains the library bit 0x2000, which the 0x22 of the program below lacks.
 */
const library = portableExecutable(0x8664, 0x2022);

describe('packageObstacles', () => {
  test('accepts real URLs and a Windows library', () => {
    expect(packageObstacles(real, library)).toEqual([]);
  });

  test('reports all problems at once', () => {
    const settings = readSettings({
      ...real,
      UPDATE_FEED_URL: '',
      CUSTOMER_SERVICE_USER_ID: '',
      STORAGE_BASE_URL: 'http://files.example',
    });
    // Address problems come first, in the order of the settings, then contacts and files. The last
    // argument makes the capture program seem missing, whatever is installed.
    expect(packageObstacles(settings, undefined, () => false)).toEqual([
      'STORAGE_BASE_URL is no https address: http://files.example',
      "UPDATE_FEED_URL is still the stand-in's: set it in .env.",
      "CUSTOMER_SERVICE_USER_ID is still the stand-in's: set it in .env.",
      'ppsdk/bin/pp_sdk_x64.dll is missing.',
      expect.stringMatching('^node_modules/.*ApplicationLoopback.exe is missing'),
    ]);
  });

  test.each([
    ['the Linux stand-in', Buffer.from('\x7fELF'.padEnd(128))],
    ['a 32-bit library', portableExecutable(0x14c, 0x2022)],
    ['a program', portableExecutable(0x8664, 0x22)],
    ['a truncated file', library.subarray(0, 70)],
  ])('rejects %s as the acceleration library', (_case, file) => {
    // The truncated file keeps 70 - 64 = 6 bytes of its header, too few to read the fields, and
    // must be rejected without an exception.
    expect(packageObstacles(real, file)).toEqual([expect.stringContaining('no library for 64-bit Windows')]);
  });
});
