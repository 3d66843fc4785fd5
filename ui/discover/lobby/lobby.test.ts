/*
 * Pins down the pure rules of the lobby: sorting, fallbacks, room thresholds, column widths and
 * banner conversion. The cases use small lists whose ids reveal the resulting order, so most
 * expectations compare ids alone.
 */
import { describe, expect, test } from 'vitest';
import type { ListedGuild } from '../../service/guild/guild.ts';
import { toLobbyBanner } from './lobby-banner.ts';
import { arrangeRailPages, lobbyLayout } from './lobby-layout.ts';
import { compareOfficialGuilds, fallbackCommunities, gameOptionsOf, showsRooms, sortGames } from './lobby-order.ts';

const guild = (id: ListedGuild['id'], more: Partial<ListedGuild> = {}): ListedGuild => ({ id, name: '', ...more });
const ids = (list: readonly { id: unknown }[]) => list.map(({ id }) => id);
/**
 * Each id is the game's place in this list, which includes 0, an id that a truthiness check would
 * wrongly skip.
 */
const GAMES = ['永劫无间', 'League of Legends', '星露谷', 'CS：2', 'PUBG: 手游'].map((name, id) => ({ id, name }));

describe('the order of the lobby', () => {
  test('puts the preferred games first, under any of their names', () => {
    // Case, spaces and colons are ignored, so 'CS：2' matches as 'cs2'. Games 0 and 2 match
    // nothing, share the last rank and keep their order.
    expect(ids(sortGames(GAMES))).toEqual([4, 3, 1, 0, 2]);
  });

  test('orders official communities by game and id, and creates rooms in the first of a game', () => {
    const official = [
      guild(1),
      guild(10, { game_id: 0 }),
      guild(9, { game_id: 0 }),
      guild(20, { game_id: 3, game_name: '反恐精英2' }),
    ].sort(compareOfficialGuilds);
    // Guild 20 leads through its game name. The rest tie on that, a missing game id sorts last,
    // and 9 precedes 10 because ids are compared as numbers.
    expect(ids(official)).toEqual([20, 9, 10, 1]);
    expect(gameOptionsOf(GAMES, official).map(({ guild_id }) => guild_id)).toEqual(['9', '20']);
  });

  test('falls back to the most active communities of official games', () => {
    const guilds = [
      guild('no game', { online_count: 99 }),
      guild('other game', { game_id: 7, online_count: 99 }),
      guild('b', { game_id: 1, online_count: -5 }),
      guild('a', { game_id: 1 }),
      guild('large', { game_id: 2, member_count: 9 }),
      guild('high', { game_id: 1, guild_level: 1 }),
      guild('lively', { game_id: 2, online_count: 1 }),
    ];
    // Online count decides first, then level, then members. A negative count is treated as 0, so
    // 'a' and 'b' tie and fall back to their ids.
    expect(ids(fallbackCommunities(guilds, GAMES))).toEqual(['lively', 'high', 'large', 'a', 'b']);
    expect(ids(fallbackCommunities(guilds, GAMES, 2))).toEqual(['lively', 'large']);
  });

  test('shows rooms from ten on, and until fewer than six are left', () => {
    const shown: boolean[] = [];
    // Each step passes on the previous answer, undefined at first, so 9 gives false both before
    // rooms were shown and after 5 has hidden them.
    for (const count of [9, 10, 7, 6, 5, 9, 10]) shown.push(showsRooms(count, shown.at(-1)));
    expect(shown).toEqual([false, true, true, true, false, false, true]);
  });
});

describe('the layout of the lobby', () => {
  // At 1000 the content is 966, and 966 + 14 + 16 = 996 falls short of three times 336, so two
  // columns fit. At 1012 the sum is exactly 1008 and gives three. An unmeasured width of 0 takes
  // the defaults.
  test.each([
    [0, { railColumns: 3, width: 1142, cardWidth: 370, roomColumns: 4 }],
    [1000, { railColumns: 2, width: 756, cardWidth: 370, roomColumns: 3 }],
    [1012, { railColumns: 3, width: 978, roomColumns: 4 }],
    [1200, { railColumns: 3, width: 1142, cardWidth: 370, roomColumns: 5 }],
  ])('in a column of %i px on Windows', (clientWidth, layout) => {
    expect(lobbyLayout(clientWidth, 14)).toMatchObject(layout);
  });

  test('makes each page of the rail read row by row', () => {
    // The first page has 1 2 3 above 4 5 6. The last is split on its own, with 7 8 above 9.
    expect(arrangeRailPages([1, 2, 3, 4, 5, 6, 7, 8, 9], 3)).toEqual([1, 4, 2, 5, 3, 6, 7, 9, 8]);
  });
});

describe('toLobbyBanner', () => {
  test('drops a banner without a picture, and ignores a blank in-app link', () => {
    // The blank address is trimmed to an empty string and counts as no picture.
    expect(toLobbyBanner({ id: 1, image_url: ' ' }, 0)).toBeUndefined();
    expect(toLobbyBanner({ image_url: ' https://a.test/1.png', zovo_url: ' ', link_url: 'https://b.test' }, 2)).toEqual(
      {
        id: 'banner-2',
        image: 'https://a.test/1.png',
        title: '',
        target: 'https://b.test',
      },
    );
  });
});
