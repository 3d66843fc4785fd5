// A scheduled team as the board shows it, and what the user can do with it.
import { recordsOf, textOf } from '../../kit/record.ts';
import type { ScheduledTeam, ScheduledTeamFilters } from '../../service/guild/scheduled-team.ts';

/**
 * The service's numeric codes. They don't follow a team's life in order, so compare them for
 * equality, not by size.
 */
export const SCHEDULED_TEAM_STATUS = { open: 0, cancelled: 1, finished: 2, started: 3 } as const;
const STATUS = SCHEDULED_TEAM_STATUS;

/** How long before and after the planned time the host may start. */
const EARLY_START = 5 * 60_000;
/**
 * Also limits how long visibleTeams keeps a team that hasn't started among the current ones.
 */
const LATE_START = 120 * 60_000;

export interface ScheduledTeamItem
  extends Pick<ScheduledTeam, 'game' | 'title' | 'capacity' | 'style' | 'description' | 'status' | 'joined'> {
  id: string;
  startsAt: string;
  hostId: string;
  hostName: string;
  members: { id: string; name: string; inRoom: boolean }[];
  /**
   * Derived from status when the team is normalized, so the two agree.
   */
  cancelled: boolean;
  roomId: string;
  memberCount: number;
}

/** The viewing user, and the board's current time in epoch milliseconds. */
export interface TeamViewer {
  userId: string;
  now: number;
}

/**
 * Turns a service record, which may lack fields, into the item that the board uses. Ids go through
 * textOf, since they are compared with the user's id as strings. A missing `joined` stays
 * undefined, which makes getScheduledTeamAction look at the members instead.
 */
export function normalizeScheduledTeam(team: Partial<ScheduledTeam>): ScheduledTeamItem {
  const { game = '', title = '', capacity = 0, style = '', description = '', status = STATUS.open, joined } = team;
  const members = recordsOf(team.members).map(({ user_id, nickname, in_room }) => ({
    id: textOf(user_id),
    name: nickname || '同学',
    inRoom: in_room === true,
  }));
  return {
    id: textOf(team.id),
    game,
    title,
    capacity,
    style,
    description,
    status,
    joined,
    startsAt: textOf(team.starts_at),
    hostId: textOf(team.host_id),
    hostName: textOf(team.host_name),
    members,
    cancelled: status === STATUS.cancelled,
    roomId: textOf(team.room_id),
    memberCount: team.member_count ?? members.length,
  };
}

export const isMember = (team: ScheduledTeamItem, userId: string) => team.members.some(({ id }) => id === userId);
export const isOver = (team: ScheduledTeamItem) => team.cancelled || team.status === STATUS.finished;
/**
 * Counts the listed members, not memberCount, and stops at 0 if they exceed the capacity.
 */
export const freeSeats = (team: ScheduledTeamItem) => Math.max(0, team.capacity - team.members.length);
const startOf = (team: ScheduledTeamItem) => Date.parse(team.startsAt);

/**
 * A refused action can still have the kind 'start' or 'enter', so check `disabled` before acting
 * on `kind`.
 */
interface ScheduledTeamAction {
  label: string;
  disabled: boolean;
  kind: 'none' | 'enter' | 'start' | 'membership';
}

/**
 * The order of the checks decides. An ended team refuses everybody, and a started one admits its
 * members. The host is handled before other members, and so is never offered to leave.
 */
export function getScheduledTeamAction(team: ScheduledTeamItem, { userId, now }: TeamViewer): ScheduledTeamAction {
  const offer = (label: string, kind: ScheduledTeamAction['kind']) => ({ label, kind, disabled: false });
  const refuse = (label: string, kind: ScheduledTeamAction['kind'] = 'none') => ({ label, kind, disabled: true });
  // An explicit false from the service wins over the member list.
  const joined = team.joined ?? isMember(team, userId);
  const timeLeft = startOf(team) - now;
  if (team.cancelled) return refuse('已取消');
  if (team.status === STATUS.finished) return refuse('已结束');
  if (team.status === STATUS.started) return joined ? offer('进入语音房', 'enter') : refuse('已开局', 'enter');
  if (team.hostId === userId) {
    // For a start at 20:00, the host may start from 19:55 up to and including 22:00.
    if (timeLeft < -LATE_START) return refuse('已过期');
    return timeLeft > EARLY_START ? refuse('等待开局', 'start') : offer('开始开黑', 'start');
  }
  // Tested before the time and the seats, so a member can still leave a full or late team until it
  // starts.
  if (joined) return offer('退出约局', 'membership');
  if (timeLeft <= 0) return refuse('报名已结束');
  return freeSeats(team) === 0 ? refuse('已满员') : offer('报名约局', 'membership');
}

/** The status text on a team's card; undefined while the team is still recruiting. */
export function teamStateText(team: ScheduledTeamItem, now: number): string | undefined {
  // Unlike getScheduledTeamAction, this ignores who is looking.
  if (team.status === STATUS.started) return '已开局 · 等你进房';
  if (team.status === STATUS.finished) return '约局已结束';
  if (team.cancelled) return '约局已取消';
  if (startOf(team) <= now) return '报名已结束';
  return freeSeats(team) === 0 ? '队友已集齐' : undefined;
}

/** Filters the service's list on the client, earliest start first. */
export function visibleTeams(
  teams: readonly ScheduledTeamItem[],
  { game, scope, day = 'all' }: ScheduledTeamFilters,
  { userId, now }: TeamViewer,
): ScheduledTeamItem[] {
  const date = new Date(now);
  // Rolls over at the end of a month or year.
  if (day === 'tomorrow') date.setDate(date.getDate() + 1);
  // A started team stays current however long ago it began.
  const isCurrent = (team: ScheduledTeamItem) =>
    team.status === STATUS.started || (!isOver(team) && now - startOf(team) <= LATE_START);
  // The 'mine' scope skips isCurrent and so keeps ended and expired teams. The filters return new
  // arrays, so the sort leaves the caller's list as it was.
  return teams
    .filter((team) => !game || team.game === game)
    .filter((team) => (scope === 'mine' ? isMember(team, userId) : isCurrent(team)))
    .filter((team) => day === 'all' || new Date(team.startsAt).toDateString() === date.toDateString())
    .sort((a, b) => startOf(a) - startOf(b));
}

/** The team that a link names in its `scheduled_team` parameter. */
export const linkedTeamId = (value = ''): string | undefined => (/^[1-9]\d*$/.test(value) ? value : undefined);
