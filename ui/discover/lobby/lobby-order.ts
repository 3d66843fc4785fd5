/** Which games, communities and rooms the team lobby shows, and in what order. */
import { textOf } from '../../kit/record.ts';
import type { Game } from '../../service/game.ts';
import type { ListedGuild } from '../../service/guild/guild.ts';

/** The games that go first, each under the names that the service may give it. */
const GAME_PRIORITY = [
  ['pubg', '绝地求生'],
  ['三角洲行动', '三角洲'],
  ['apex'],
  ['cs2', '反恐精英'],
  ['无畏契约', 'valorant'],
  ['英雄联盟', 'leagueoflegends', 'lol'],
];

const normalizeGameKey = (name: unknown) =>
  textOf(name)
    .toLowerCase()
    .replace(/[\s:：_-]/g, '');

function priorityOf(name: unknown): number {
  const key = normalizeGameKey(name);
  const place = GAME_PRIORITY.findIndex((aliases) => aliases.some((alias) => key.includes(alias)));
  return place < 0 ? GAME_PRIORITY.length : place;
}

export const sortGames = (games: readonly Game[]): Game[] =>
  games.toSorted((a, b) => priorityOf(a.name) - priorityOf(b.name));

const compareIds = (a: ListedGuild, b: ListedGuild) => Number(a.id > b.id) - Number(a.id < b.id);

export const compareOfficialGuilds = (a: ListedGuild, b: ListedGuild): number =>
  priorityOf(a.game_name) - priorityOf(b.game_name) ||
  (a.game_id ?? Number.MAX_SAFE_INTEGER) - (b.game_id ?? Number.MAX_SAFE_INTEGER) ||
  compareIds(a, b);

const descending = (a = 0, b = 0) => Math.max(0, b) - Math.max(0, a);

const compareCommunityGuilds = (a: ListedGuild, b: ListedGuild): number =>
  descending(a.online_count, b.online_count) ||
  descending(a.guild_level, b.guild_level) ||
  descending(a.member_count, b.member_count) ||
  compareIds(a, b);

/** A room is created in its game's official community, so only games that have one are offered. */
export function gameOptionsOf(games: readonly Game[], official: readonly ListedGuild[]) {
  return games.flatMap((game) => {
    const guild = typeof game.id === 'number' && official.find(({ game_id }) => game_id === game.id);
    return guild ? [{ ...game, guild_id: String(guild.id) }] : [];
  });
}

/** Shown when there are too few rooms: the most active communities of the official games, or of the chosen one. */
export function fallbackCommunities(guilds: readonly ListedGuild[], games: readonly Game[], gameId?: number) {
  const wanted = games.filter(({ id }) => typeof id === 'number' && (gameId === undefined || id === gameId));
  return guilds.filter(({ game_id }) => wanted.some(({ id }) => id === game_id)).sort(compareCommunityGuilds);
}

/** Two thresholds (hysteresis), so that the list doesn't flicker as single rooms open and close. */
export const showsRooms = (count: number, wasShown = false): boolean => count >= (wasShown ? 6 : 10);
