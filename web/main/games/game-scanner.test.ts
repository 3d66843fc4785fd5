/*
 * Runs the game scanner on a computer made up in a temporary folder, where each drive letter is a
 * subfolder. The fixtures supply Steam's library files and a registry dump, empty files play the
 * programs, and a mocked tool answers the registry exports. Requests go through the main window's
 * contents, as a page would send them. The tests share one registered scanner with its cached
 * list, and the recorded system calls, so their order matters.
 */
import { cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { BrowserWindow, shell as system } from 'electron';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { IpcChannels, type Request } from '../../../bridge/channels.ts';
import { standin } from '../../../standins/electron/electron.ts';
import { openMainWindow } from '../../../tests/helpers/desktop-process.ts';
import { shell } from '../shell.ts';
import { registerGameScanner } from './game-scanner.ts';

const computer = mkdtempSync(join(tmpdir(), 'computer-'));
const fixtures = join(import.meta.dirname, 'fixtures');
/** Maps drive letters to folders on this computer. */
const here = (text: string) =>
  text.replace(/([A-Z]):((?:(?:\\\\|\/)[^\\/"]+)+)/g, (_path, drive, rest) =>
    join(computer, drive, rest.replaceAll('\\\\', '/')).replaceAll('\\', '\\\\'),
  );

/**
 * The files are empty, as only their names and places count. Mirage.exe has to be chosen among an
 * installer, a name with an upper-case extension and a program in a subfolder. Orchard has nothing
 * but an uninstaller, so it is listed without an executable.
 */
const PROGRAMS = [
  'C/Steam/steamapps/common/Night Market/NightMarket.exe',
  'D/SteamLibrary/steamapps/common/lanterns/Lanterns.exe',
  'D/SteamLibrary/steamapps/common/Lanterns/Lanterns.exe', // the same file on a case-insensitive system
  'C/Games/Starfall/bin/Starfall.exe',
  'C/Games/Mirage/Setup.exe',
  'C/Games/Mirage/SERVER.EXE',
  'C/Games/Mirage/Mirage.exe',
  'C/Games/Mirage/bin/Editor.exe',
  'C/Games/Ember/ember.ico',
  'C/Games/Salt, Sand/Salt.exe',
  'C/Games/Tides/Tides.exe',
  'C/Games/Tides Demo/Tides.exe',
  'C/Games/Orchard/UnInstall.exe',
];

/**
 * Splits before each line that begins with a bracket. The first piece is the file's header, and
 * each later one starts with its key, which the mock below relies on.
 */
const registry = here(readFileSync(join(fixtures, 'registry.reg'), 'utf8')).split(/\r?\n(?=\[)/);
/**
 * Collects the files written by the mock, so that a test can check that the scanner has deleted
 * them.
 */
const exports: string[] = [];
/** Mocks `reg export`: writes the key and all its subkeys. */
async function reg(tool: string, [action, key = '', file = '', option]: string[], limit: number): Promise<string> {
  // A call with another tool, option or time limit rejects here, which the scanner sees as a
  // failing tool.
  expect([tool, action, option, limit]).toEqual(['reg', 'export', '/y', 15_000]);
  const root = key.replace('HKLM', '[HKEY_LOCAL_MACHINE').replace('HKCU', '[HKEY_CURRENT_USER');
  // The closing bracket or backslash marks the end of the name: for a key ending in \A, entries
  // \A] and \A\B] match, but the neighbour \AB] doesn't.
  const keys = registry.filter((entry) => entry.startsWith(`${root}]`) || entry.startsWith(`${root}\\`));
  // Written as UTF-16 with a byte order mark and the header first, so the scanner has to decode it
  // before it can read any key.
  writeFileSync(file, `\ufeff${[registry[0], ...keys].join('\r\n')}`, 'utf16le');
  exports.push(file);
  return '';
}

const main = await openMainWindow();
/**
 * Plays the page's part: the request's name picks the handler, and its type fixes the arguments
 * and the answer.
 */
const ask = async <Answer, Args extends unknown[]>({ name }: Request<Answer, Args>, ...args: Args): Promise<Answer> =>
  main.webContents.hear(name, ...args) as Answer;
const { GET_CACHED, REFRESH, LAUNCH, PICK_EXECUTABLE } = IpcChannels.gameScan;

beforeAll(() => {
  cpSync(fixtures, computer, { recursive: true });
  const libraries = join(computer, 'C/Steam/steamapps/libraryfolders.vdf');
  // The copied library list still names drive letters. Rewritten, it leads the scanner to the
  // folder that plays drive D.
  writeFileSync(libraries, here(readFileSync(libraries, 'utf8')));
  for (const program of PROGRAMS) {
    mkdirSync(join(computer, dirname(program)), { recursive: true });
    writeFileSync(join(computer, program), '');
  }
  vi.spyOn(console, 'log').mockReturnValue();
  // Set before the scanner registers, so that it finds Windows and the mocked tool from the start.
  Object.assign(shell, { isWindows: true, runTool: reg });
  registerGameScanner();
});
afterAll(() => rmSync(computer, { recursive: true }));

describe('game scanner', () => {
  test('finds the games of two Steam libraries and of the registry, each once', async () => {
    // Left unawaited, because the next request has to arrive while this scan is still running.
    const scan = ask(REFRESH);
    expect(await ask(REFRESH)).toEqual([]); // one scan at a time: returns the cached list
    const games = await scan;
    // The temporary folder is cut off and the slashes are unified, so the same list holds on any
    // system. Lanterns appears once, although its folder exists in two spellings.
    expect(
      games.map(({ name, source, executablePath }) => [
        name,
        source,
        executablePath?.slice(computer.length).replaceAll('\\', '/'),
      ]),
    ).toEqual([
      ['Night Market', 'steam', '/C/Steam/steamapps/common/Night Market/NightMarket.exe'],
      ['Lanterns', 'steam', '/D/SteamLibrary/steamapps/common/lanterns/Lanterns.exe'],
      ['2048', 'steam', undefined],
      ['边境行动', 'registry', undefined],
      ['Starfall', 'registry', '/C/Games/Starfall/bin/Starfall.exe'],
      ['Mirage "Gold"', 'registry', '/C/Games/Mirage/Mirage.exe'],
      ['Harbour', 'registry', undefined],
      ['Ember Trail', 'registry', undefined],
      ['Salt, Sand', 'registry', '/C/Games/Salt, Sand/Salt.exe'],
      ['Tides', 'registry', '/C/Games/Tides/Tides.exe'],
      ['Tides (Demo)', 'registry', '/C/Games/Tides Demo/Tides.exe'],
      ['Orchard', 'registry', undefined],
    ]);
    expect(games[1]).toMatchObject({ steamAppId: '201' });
    expect(games[5]).toMatchObject({ installDir: join(computer, 'C/Games/Mirage'), publisher: undefined });
    expect(await ask(GET_CACHED)).toEqual(games);
    expect(exports.filter(existsSync)).toEqual([]);
  });

  test('finds nothing, without failing, when the system tools are missing', async () => {
    // The replacement isn't undone, so it also holds for the tests that follow. Even the Steam
    // games disappear from the list, though their folders are still there.
    shell.runTool = () => Promise.reject(new Error('timed out'));
    expect(await ask(REFRESH)).toEqual([]);
  });

  test('launches an existing target, and reports whether it did', async () => {
    const game = join(computer, 'C/Games/Tides/Tides.exe');
    // The scheme is written with a capital letter and must still be recognized as a link rather
    // than a file.
    expect(await ask(LAUNCH, 'Steam://rungameid/201')).toBe(true);
    expect(await ask(LAUNCH, game)).toBe(true);
    expect(await ask(LAUNCH, `${game}.old`)).toBe(false);
    // The complete list shows that the missing file was turned down before the system was asked to
    // open it.
    expect(standin.calls).toEqual([
      ['shell.openExternal', 'Steam://rungameid/201'],
      ['shell.openPath', game],
    ]);
    // Electron reports a failed openPath by resolving with a message, but a failed openExternal by
    // rejecting. Both must come back as false.
    vi.spyOn(system, 'openPath').mockResolvedValueOnce('Failed to open path');
    vi.spyOn(system, 'openExternal').mockRejectedValueOnce(new Error('No application is registered'));
    expect([await ask(LAUNCH, game), await ask(LAUNCH, 'steam://x')]).toEqual([false, false]);
  });

  test('opens a file picker for the requesting window', async () => {
    // Without a window for the requesting page there is nothing to attach the dialog to, so the
    // answer is null.
    const asking = vi.spyOn(BrowserWindow, 'fromWebContents').mockReturnValueOnce(null);
    expect(await ask(PICK_EXECUTABLE)).toBe(null);
    asking.mockReturnValue({} as BrowserWindow);
    expect(await ask(PICK_EXECUTABLE)).toBe(null); // cancelled
    standin.dialogAnswers.push({ canceled: false, filePaths: ['C:\\Games\\Tides.exe'] });
    expect(await ask(PICK_EXECUTABLE)).toBe('C:\\Games\\Tides.exe');
  });
});
