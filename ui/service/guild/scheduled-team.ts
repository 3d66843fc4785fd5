/** Team-ups that a guild's members plan ahead. */

import { hourAndMinute, monthAndDay } from '../../kit/display/time-text.ts';
import { recordsOf } from '../../kit/record.ts';
import { answerOf } from '../client.ts';
import type { Game } from '../game.ts';
import {
  deleteApiGuildsByIdScheduledTeamsByTeamIdJoin,
  getApiGuildsByIdScheduledTeams,
  getApiGuildsByIdScheduledTeamsByTeamId,
  postApiGuildsByIdScheduledTeams,
  postApiGuildsByIdScheduledTeamsByTeamIdCancel,
  postApiGuildsByIdScheduledTeamsByTeamIdEnter,
  postApiGuildsByIdScheduledTeamsByTeamIdFinish,
  postApiGuildsByIdScheduledTeamsByTeamIdJoin,
  postApiGuildsByIdScheduledTeamsByTeamIdStart,
} from '../operations/guilds.ts';
import { createOnce } from '../send-once.ts';

/** As the service sends it. */
export interface ScheduledTeam {
  id: number;
  /** The game's name. */
  game: string;
  title: string;
  /**
   * Must be readable by `Date.parse`: `createScheduledTeam` compares start times as instants.
   */
  starts_at: string;
  /** Includes the host. */
  capacity: number;
  style: string;
  description: string;
  host_id: number;
  host_name: string;
  members: { user_id: number; nickname: string; in_room: boolean }[];
  /**
   * 0 means still open; `createScheduledTeam` relies on this to pass over cancelled teams.
   */
  status: number;
  room_id: string;
  member_count: number;
  /** Whether the signed-in user takes part. */
  joined?: boolean;
  created_at: string;
}

/**
 * What the user fills in; the remaining fields, such as the id, host and status, come back with
 * the created team.
 */
export type NewScheduledTeam = Pick<
  ScheduledTeam,
  'game' | 'title' | 'starts_at' | 'capacity' | 'style' | 'description'
>;

/** For guilds without a list of games of their own. */
export const SCHEDULED_TEAM_GAME_PRESETS: readonly Game[] = [
  { id: -1, name: '三角洲行动', icon_url: '/images/channel/icon-game-delta.svg' },
  { id: -2, name: '绝地求生' },
  { id: -3, name: '无畏契约' },
];

export interface ScheduledTeamFilters {
  /** The game's name. */
  game?: string;
  scope?: 'all' | 'mine';
  day?: 'all' | 'today' | 'tomorrow';
}

type Id = string | number;

export async function listScheduledTeams(
  guildId: Id,
  { game, scope, day }: ScheduledTeamFilters,
): Promise<ScheduledTeam[]> {
  // Filters that are empty are left out of the query, and so is the day "all". The scope "all" is
  // sent as it is: `{ scope: 'all', day: 'all' }` becomes `{ scope: 'all' }`.
  const query = { ...(game && { game }), ...(scope && { scope }), ...(day && day !== 'all' && { day }) };
  return recordsOf(await answerOf(getApiGuildsByIdScheduledTeams({ path: { id: guildId }, query })));
}

/**
 * `createOnce` gets the request and a lookup for a team that already exists. The lookup goes
 * through the user's own teams and takes an open one with the same title and start. Starts are
 * compared as instants because the same time can be written differently: 12:00Z equals
 * 20:00+08:00.
 */
export const createScheduledTeam = (guildId: Id, body: NewScheduledTeam): Promise<ScheduledTeam> =>
  createOnce(
    () => answerOf(postApiGuildsByIdScheduledTeams({ path: { id: guildId }, body }), '创建预约组队失败'),
    async () =>
      (await listScheduledTeams(guildId, { scope: 'mine' })).find(
        ({ title, starts_at, status }) =>
          // Still open: an equal one may have been cancelled.
          status === 0 && title === body.title && Date.parse(starts_at) === Date.parse(body.starts_at),
      ),
  );

export const getScheduledTeam = (guildId: Id, teamId: Id): Promise<ScheduledTeam> =>
  answerOf(getApiGuildsByIdScheduledTeamsByTeamId({ path: { id: guildId, team_id: teamId } }), '预约组队不存在');

/**
 * Makes a function for each action that needs only the two ids. The answer is awaited, so that a
 * failure reaches the caller, and then dropped. An operation passed here must accept the same
 * arguments as the join operation.
 */
const change =
  (call: typeof postApiGuildsByIdScheduledTeamsByTeamIdJoin) =>
  async (guildId: Id, teamId: Id): Promise<void> => {
    await answerOf(call({ path: { id: guildId, team_id: teamId } }));
  };

export const joinScheduledTeam = change(postApiGuildsByIdScheduledTeamsByTeamIdJoin);
/**
 * Leaving is the delete counterpart of the join operation.
 */
export const leaveScheduledTeam = change(deleteApiGuildsByIdScheduledTeamsByTeamIdJoin);
export const cancelScheduledTeam = change(postApiGuildsByIdScheduledTeamsByTeamIdCancel);
export const finishScheduledTeam = change(postApiGuildsByIdScheduledTeamsByTeamIdFinish);

/** Opens the team's voice room: the host starts it, the others enter it. */
export async function launchScheduledTeam(guildId: Id, teamId: Id, kind: 'start' | 'enter') {
  const launch =
    kind === 'start' ? postApiGuildsByIdScheduledTeamsByTeamIdStart : postApiGuildsByIdScheduledTeamsByTeamIdEnter;
  const room = await answerOf(launch({ path: { id: guildId, team_id: teamId } }));
  // An answer without a room id counts as a failure, so a caller that gets a result can rely on
  // its `id`.
  if (!room?.id) throw new Error('进入语音房失败');
  return { id: room.id, room_name: room.room_name };
}

const DAYS = ['今天', '明天'];

/** `{ day: '今天', time: '09:05' }`, relative to `reference`. */
export function formatScheduledTeamDay(start: Date, reference: Date): { day: string; time: string } {
  // The index in `DAYS` is the number of days after `reference`. The date is built from calendar
  // parts instead of adding 24 hours, so month ends roll over (31 + 1 in January gives 1
  // February), and at 23:50 a start at 00:10 is already 明天.
  const day = DAYS.find((_, later) => {
    const date = new Date(reference.getFullYear(), reference.getMonth(), reference.getDate() + later);
    // Compares the local calendar day only; the time of day is left out of both texts.
    return date.toDateString() === start.toDateString();
  });
  // Any other day, earlier ones included, is written as month and day.
  return { day: day ?? monthAndDay(start), time: hourAndMinute(start) };
}
