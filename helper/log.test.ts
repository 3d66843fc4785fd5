import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { installHelperFileLog } from './log.ts';
import { resolveHelperLogDirectory } from './platform.ts';

const now = new Date(2024, 2, 5, 23, 59);
let folder: string;
const consoleTarget = { log: vi.fn(), warn: vi.fn(), error: vi.fn() };

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'log-'));
  Object.assign(consoleTarget, { log: vi.fn(), warn: vi.fn(), error: vi.fn() });
  return () => {
    rmSync(folder, { recursive: true, force: true });
    vi.unstubAllEnvs();
  };
});

const install = (options = {}) => installHelperFileLog({ consoleTarget, now: () => now, ...options });

describe('helper log', () => {
  test.each([
    ['Authorization: Bearer abc.def', 'Authorization: [REDACTED] [REDACTED]'],
    ['{"access_token": "abc","n":1}', '{"access_token": [REDACTED],"n":1}'],
    [{ userToken: 'abc', list: [1, 2] }, '{ userToken: [REDACTED], list: [ 1, 2 ] }'],
    ['nonce=abc;password: x}', 'nonce=[REDACTED];password: [REDACTED]}'],
    ['with eyJhbGciOiJIUzI1.eyJzdWIi.c2ln', 'with [REDACTED_JWT]'],
    ['first\r\nsecond', 'first\n    second'],
    ['x'.repeat(40_000), `${'x'.repeat(32_768)}…[TRUNCATED]`],
  ])('writes %j to the file as %j', (value, text) => {
    const { warn } = consoleTarget;
    const log = install({ logDirectory: folder });
    consoleTarget.warn(value);
    expect(warn).toHaveBeenCalledWith(value);
    const written = readFileSync(log?.logFilePath ?? '', 'utf8');
    expect(written.endsWith(`${now.toISOString()} [WARN] [pid:${process.pid}] ${text}\n`)).toBe(true);
    log?.restore();
    expect(consoleTarget.warn).toBe(warn);
  });

  test('keeps two weeks of logs and leaves other files alone', () => {
    const aged = (name: string, days: number) => {
      const file = join(folder, name);
      writeFileSync(file, '');
      utimesSync(file, now, new Date(now.getTime() - days * 86_400_000));
      return file;
    };
    const old = aged('acceleration-helper-2024-02-19.log', 15);
    const kept = [aged('acceleration-helper-2024-02-21.log', 13), aged('acceleration-helper-2024-2-1.log', 99)];
    mkdirSync(join(folder, 'acceleration-helper-2020-01-01.log'));
    expect(install({ logDirectory: folder })?.logFilePath).toBe(join(folder, 'acceleration-helper-2024-03-05.log'));
    expect([old, ...kept].map(existsSync)).toEqual([false, true, true]);
  });

  test('writes only to the application’s own log folder', () => {
    const { error } = consoleTarget;
    for (const [given, message] of [
      ['logs', 'Helper 日志目录参数无效'],
      [`${folder}/Temp/logs`, 'Helper 日志目录必须位于 Zovo\\logs'],
      [`${folder}/ZOVO/x/../LOGS`, undefined],
    ]) {
      vi.stubEnv('ZOVO_HELPER_LOG_DIR', given);
      expect(install() === undefined).toBe(message !== undefined);
      if (message) expect(error.mock.lastCall?.[1]).toEqual(new Error(message));
    }
    vi.stubEnv('ZOVO_HELPER_LOG_DIR', undefined);
    vi.stubEnv('LOCALAPPDATA', folder);
    expect(install()?.logFilePath).toContain(join(folder, 'Zovo', 'logs'));
    for (const path of [undefined, ' ', 'AppData', 'C:AppData']) {
      expect(() => resolveHelperLogDirectory(path)).toThrow('LOCALAPPDATA 路径无效');
    }
  });
});
