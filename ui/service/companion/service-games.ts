/** The games that companions offer: six built-in ones, and the service's catalogue. */
import { useQuery } from '@tanstack/react-query';
import { officialGamesQuery } from '../first-screen.ts';
import type { Game } from '../game.ts';
import { avatarUrl } from '../pictures/cdn-url.ts';

/** In the order in which pickers and filters show them. */
export const SERVICE_GAMES = [
  { id: 'delta', name: '三角洲行动', icon: '/images/home/imgImage8.png' },
  { id: 'valorant', name: '无畏契约', icon: '/images/home/imgImage16.png' },
  { id: 'lol', name: '英雄联盟', icon: '/images/home/imgImage13.webp' },
  { id: 'pubg', name: '绝地求生', icon: '/images/home/imgImage17.webp' },
  { id: 'apex', name: 'Apex英雄', icon: '/images/home/imgImage14.png' },
  { id: 'naraka', name: '永劫无间', icon: '/images/home/imgImage11.webp' },
] as const;

const same = (a: string | undefined, b: string) => a?.trim().toLowerCase() === b.toLowerCase();
const serviceGame = (game: string) => SERVICE_GAMES.find(({ id, name }) => same(id, game) || same(name, game));

/** A companion's games without duplicates: the id for a built-in game, otherwise the stored text. */
export function companionGameIds(games: string | readonly string[] | undefined): string[] {
  const given = typeof games === 'string' ? games.split(',') : (games ?? []);
  const ids = given.flatMap((game) => (game.trim() ? [serviceGame(game.trim())?.id ?? game.trim()] : []));
  return ids.filter((id, index) => ids.findIndex((other) => same(other, id)) === index);
}

/** A game's display details, by id or name. */
export function companionGameInfo(game: string, catalogue: readonly Game[] = []) {
  const text = game.trim();
  const known = serviceGame(text);
  if (known) return known;
  const official = catalogue.find(({ name, slug }) => same(name, text) || same(slug, text));
  return {
    id: text,
    name: official?.name.trim() ?? text,
    icon: official?.icon_url ? avatarUrl(official.icon_url) : '/images/discover/icon-all.svg',
  };
}

const NONE: Game[] = [];

/** The service's catalogue, fetched only if one of the games isn't built in. */
export function useCompanionGameCatalog(games: readonly string[]): Game[] {
  const enabled = games.some((game) => !SERVICE_GAMES.some(({ id, name }) => id === game || name === game));
  return useQuery({ ...officialGamesQuery, enabled }).data ?? NONE;
}

/** The service's name for a game id from a filter or form. */
export const serviceGameName = (game: string): string => SERVICE_GAMES.find(({ id }) => id === game)?.name ?? game;

/** For comparing names regardless of colons, spaces and case. */
export const normalizeCompanionGameName = (name: string): string => name.replace(/[：:\s]/g, '').toLowerCase();
