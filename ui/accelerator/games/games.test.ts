// @vitest-environment happy-dom
import { afterEach, describe, expect, test } from 'vitest';
import type { InstalledGame } from '../../../bridge/payloads.ts';
import { writeStored } from '../../service/storage.ts';
import { createGameSelection } from './game-selection.ts';
import { type AcceleratorGame, listGames, suggestGames } from './games.ts';
import { launchTarget, readLaunchSettings } from './launch-settings.ts';

// Launch settings and the recent order are kept in local storage and would otherwise carry over
// into the next test.
afterEach(() => localStorage.clear());

/**
 * Five entries make three games: the second 英雄联盟 repeats a name, and the last entry has none.
 */
const ENTRIES = [
  { game_id: 1, name: '英雄联盟' },
  { game_id: 2, name: 'Apex英雄', game_en: 'Apex Legends' },
  { game_id: 3, name: '绝地求生', steam_appid: '578080' },
  { game_id: 4, name: '英雄联盟' },
  { game_id: 5 },
];
const namesOf = (games: AcceleratorGame[]) => games.map(({ name }) => name);
const installed = (game: Partial<InstalledGame>): InstalledGame => ({ name: '别的', source: 'steam', ...game });

describe('the game list', () => {
  test.each([
    [{ name: 'APEX: Legends™' }, 'Apex英雄'],
    [{ steamAppId: '578080' }, '绝地求生'],
    [{ name: '!?' }, undefined],
  ])('finds the installed %o', (game, name) => {
    const games = listGames(ENTRIES, [installed(game)]);
    // The length shows that a scan adds no games. Installed games come first, so the first game
    // has `scanned` exactly when something matched; "!?" normalizes to nothing and must match no
    // entry.
    expect([games.length, games[0]?.scanned && games[0].name]).toEqual([3, name]);
  });

  test('suggests matches, else hot games, else the first ones', () => {
    const games = listGames(ENTRIES, []);
    expect(namesOf(suggestGames(games, ' APEX '))).toEqual(['Apex英雄']);
    // The order is that of the keyword groups, not of the entries, and 英雄联盟 belongs to no group.
    expect(namesOf(suggestGames(games, ''))).toEqual(['绝地求生', 'Apex英雄']);
    // Without a hot game the list itself is suggested.
    expect(namesOf(suggestGames(games.slice(0, 1), ''))).toEqual(['英雄联盟']);
  });

  test('keeps the recent order, and ignores the late regions of a game no longer selected', async () => {
    // Only 3 survives the reading: "1" is a string, 0 is not positive, 1.5 is not an integer, and
    // the second 3 is a duplicate.
    writeStored('acc:recent-game-order:v1', ['1', 0, 3, 3, 1.5]);
    // Holds the pending region requests by game id, so the test decides when each is answered.
    const late = new Map<number, () => void>();
    const servers = (id: number) => new Promise<{ id: number }[]>((answer) => late.set(id, () => answer([{ id }])));
    const selection = createGameSelection({ games: async () => ENTRIES, servers }, async () => []);
    await selection.loadAcceleratorGames();
    // The stored order puts game 3 first and leaves 1 and 2 behind it in their own order, so
    // Apex英雄 is at index 2.
    const apex = selection.get().games[2] as AcceleratorGame;
    const selected = selection.selectGame(apex);
    // The selected game 2 is answered first and game 3 last, so taking whichever answer came last
    // would show region 3.
    for (const id of [2, 3]) late.get(id)?.();
    await selected;
    selection.recordRecentGame(apex);
    expect([selection.get().region?.id, namesOf(selection.get().games)]).toEqual([
      2,
      ['Apex英雄', '绝地求生', '英雄联盟'],
    ]);
    // Recording puts 2 before the 3 that was read, and the discarded values are gone from storage
    // too.
    expect(localStorage.getItem('acc:recent-game-order:v1')).toBe('[2,3]');
  });
});

describe('the launch target', () => {
  test.each([
    [{ steamAppId: '730', executablePath: 'C:\\cs2.exe' }, null, 'steam://rungameid/730'],
    [{ executablePath: 'C:\\cs2.exe' }, 'unreadable', 'C:\\cs2.exe'],
    [{ steamAppId: '730' }, { mode: 'other', customPath: ' D:\\a.exe ' }, 'D:\\a.exe'],
  ])('of %o with the stored %o', (game, stored, target) => {
    // Neither null nor a plain string is a settings record, so the first two cases fall back to
    // the scan. The third is a record with an unknown mode, which counts as custom, and its path
    // is trimmed.
    writeStored('acc:launch:CS', stored);
    expect(launchTarget(readLaunchSettings({ name: 'CS', scanned: installed(game) }))).toBe(target);
  });
});
