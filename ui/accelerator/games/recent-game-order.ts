/*
 * Remembers which games were accelerated last and sorts the game list by it. Values pass through
 * `toOrder` both when read and when written, so an order holds unique positive integers.
 */
import { listOf } from '../../kit/record.ts';
import { readStored, writeStored } from '../../service/storage.ts';
import type { AcceleratorGame } from './games.ts';

const KEY = 'acc:recent-game-order:v1';
const MOST = 100;

const isGameId = (id: unknown): id is number => Number.isInteger(id) && (id as number) > 0;
/**
 * A set keeps the first occurrence, so putting 2 before [3, 2] gives [2, 3].
 */
const toOrder = (ids: unknown[]) => [...new Set(ids.filter(isGameId))].slice(0, MOST);

/** The ids of the games last accelerated, most recent first. */
export const readRecentGameOrder = (): number[] => toOrder(listOf(readStored(KEY)));

export function putFirstInRecentOrder(id: number | undefined, order: number[]): number[] {
  // An undefined id is filtered out, which leaves the order as it was.
  const next = toOrder([id, ...order]);
  writeStored(KEY, next);
  return next;
}

export function sortByRecentOrder(games: AcceleratorGame[], order: number[]): AcceleratorGame[] {
  const places = new Map<unknown, number>(order.map((id, place) => [id, place]));
  // Games without a place share the one after the last, and the stable sort keeps their order.
  const placeOf = ({ game_id }: AcceleratorGame) => places.get(game_id) ?? order.length;
  return games.toSorted((a, b) => placeOf(a) - placeOf(b));
}
