/*
 * Provides the game list of the settings and picks the games to show from it. The query loads the
 * whole list, and the selection happens locally for each search text.
 */
import { recordsOf, textOf } from '../../kit/record.ts';
import { answerOf } from '../../service/client.ts';
import type { Game } from '../../service/game.ts';
import { getApiGames } from '../../service/operations/games.ts';

export const settingsGamesQuery = {
  queryKey: ['games-settings'],
  // The result counts as fresh for 300,000 ms, so opening the tab again within five minutes uses
  // the cached list.
  queryFn: async () => recordsOf(await answerOf(getApiGames())),
  staleTime: 300_000,
  meta: { silent: true },
};

/**
 * Parts of names, not whole ones: a game is popular if its name contains one of them, so "CS" also
 * covers "CS2".
 */
const POPULAR_SETTINGS_GAMES = [
  '三角洲行动',
  '绝地求生',
  'PUBG',
  '英雄联盟',
  '无畏契约',
  'Valorant',
  'Apex',
  '永劫无间',
  'CS',
  'CS2',
  '反恐精英',
  '守望先锋',
  '彩虹六号',
  '战地',
  '使命召唤',
  'COD',
];

/** Every game that the search finds; without a search the first six popular ones. */
export function shownGames(games: readonly Game[], search: string): Game[] {
  const wanted = search.trim().toLowerCase();
  // Case and outer spaces do not matter: " cs " becomes "cs" and finds "CS2".
  if (wanted) return games.filter(({ name }) => textOf(name).toLowerCase().includes(wanted));
  // The result keeps the order of the loaded games, not that of the popular names. Unlike the
  // search, this comparison is case-sensitive.
  return games
    .filter(({ name }) => POPULAR_SETTINGS_GAMES.some((popular) => textOf(name).includes(popular)))
    .slice(0, 6);
}
