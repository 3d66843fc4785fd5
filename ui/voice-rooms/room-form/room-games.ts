// The games that rooms can be created for, and their player limits.

import { clamp } from '../../kit/clamp.ts';
import { asNumber, isText, recordsOf } from '../../kit/record.ts';
import type { Game } from '../../service/game.ts';

export const MIN_PLAYERS = 2;
export const MAX_PLAYERS = 10;

/**
 * Drops capitals, spaces and separators, so `Honor_of Kings` and `honor-of-kings` both become
 * `honorofkings`.
 */
const normalize = (text: string) => text.toLowerCase().replace(/[\s:：_\-|·()（）《》]/g, '');

/**
 * Normalized like the text they are searched in; otherwise the markers with hyphens could never
 * match.
 */
const MOBILE_GAME_MARKERS = [
  '手游',
  'mobile',
  '王者荣耀',
  'honor-of-kings',
  '和平精英',
  'peacekeeper-elite',
  '金铲铲之战',
  'golden-spatula',
  '英雄联盟手游',
  'league-of-legends-wild-rift',
  'wild-rift',
  '使命召唤手游',
  'call-of-duty-mobile',
].map(normalize);

/**
 * One marker anywhere in the name or slug is enough, and a missing field counts as empty.
 */
function isMobileGame({ name = '', slug = '' }: Partial<Game>): boolean {
  const text = normalize(`${name} ${slug}`);
  return MOBILE_GAME_MARKERS.some((marker) => text.includes(marker));
}

/**
 * Games without an order come last. The fallback is finite on purpose of the subtraction: two such
 * games differ by 0 and are then sorted by id, whereas two infinities would give `NaN`.
 */
const heatOf = (game: Game) => asNumber(game.sort_order) ?? Number.MIN_SAFE_INTEGER;

const sortGamesByHeat = <G extends Game>(games: readonly G[]): G[] =>
  games.toSorted((a, b) => heatOf(b) - heatOf(a) || (a.id ?? 0) - (b.id ?? 0));

/** The games that can be offered, the most popular first, with trimmed names. */
export const roomGames = <G extends Game>(games: readonly G[] | undefined): G[] =>
  sortGamesByHeat(
    recordsOf(games)
      .filter((game) => typeof game.id === 'number' && isText(game.name) && !isMobileGame(game))
      .map((game) => ({ ...game, name: game.name.trim() })),
  );

export function playerBounds(game: Partial<Game> = {}): { lower: number; upper: number } {
  // The lower bound is settled first and then limits the upper one, so `lower <= upper` holds and
  // `playerChoices` has at least one option. A game for 6 to 4 players gets 6 to 6.
  const lower = clamp(game.min_players ?? MIN_PLAYERS, MIN_PLAYERS, MAX_PLAYERS);
  return { lower, upper: clamp(game.max_players ?? MAX_PLAYERS, lower, MAX_PLAYERS) };
}

/** The options of a `Select`, from `lower` to `upper`. */
export const playerChoices = (lower: number, upper: number, unit = '人') =>
  Array.from({ length: upper - lower + 1 }, (_, step) => ({
    value: `${lower + step}`,
    label: `${lower + step}${unit}`,
  }));
