/*
 * Holds the defaults, conversion and checks of the form that schedules a team. Input goes through
 * toNewScheduledTeam first, because validateScheduledTeam expects trimmed text and an ISO time.
 */
import type { NewScheduledTeam } from '../../service/guild/scheduled-team.ts';
import { MAX_PLAYERS, MIN_PLAYERS } from '../room-form/room-games.ts';

export const SCHEDULED_TEAM_STYLES = ['娱乐开黑', '排位上分', '新手友好', '任务搭子'] as const;
export const TITLE_MAX_LENGTH = 30;
export const NOTE_MAX_LENGTH = 200;
const HOUR = 3_600_000;
const WEEK = 7 * 24 * HOUR;

export interface ScheduledTeamForm extends Omit<NewScheduledTeam, 'starts_at'> {
  /** Local time, as "2025-03-09T20:15". */
  start: string;
}

/** An hour from now, rounded up to a quarter hour. */
export function defaultScheduledTeamStart(now = Date.now()): string {
  const start = new Date(now + HOUR);
  // Minute 60 rolls into the next hour: opened at 23:50, the form gets 00:50, then 01:00.
  start.setMinutes(Math.ceil(start.getMinutes() / 15) * 15, 0, 0);
  // toISOString prints UTC, so the time is shifted by the zone's offset to make it print local
  // time.
  return new Date(start.getTime() - start.getTimezoneOffset() * 60_000).toISOString().slice(0, 16);
}

export const emptyTeamForm = (game: string): ScheduledTeamForm => ({
  game,
  title: '',
  start: defaultScheduledTeamStart(),
  capacity: 4,
  style: SCHEDULED_TEAM_STYLES[0],
  description: '',
});

export function toNewScheduledTeam({ start, title, description, ...rest }: ScheduledTeamForm): NewScheduledTeam {
  const time = new Date(start);
  // toISOString throws on an invalid date.
  const starts_at = Number.isNaN(time.getTime()) ? '' : time.toISOString();
  return { ...rest, title: title.trim(), starts_at, description: description.trim() };
}

/** Returns the first validation error, if any. */
export function validateScheduledTeam(team: NewScheduledTeam, now: number): string | undefined {
  const { game, title, capacity, description } = team;
  const ahead = Date.parse(team.starts_at) - now;
  if (!game.trim()) return '请选择游戏';
  if (!title || title.length > TITLE_MAX_LENGTH) return '约局标题请填写 1–30 个字';
  // Negated so that NaN, from a start that doesn't parse, is refused too.
  if (!(ahead > 0)) return '请选择未来的开局时间';
  if (ahead > WEEK) return '可以预约未来 7 天内的组队';
  if (!Number.isInteger(capacity) || capacity < MIN_PLAYERS || capacity > MAX_PLAYERS) {
    return '组队人数应为 2–10 人（含发起人）';
  }
  return description.length > NOTE_MAX_LENGTH ? '补充说明最多 200 个字' : undefined;
}
