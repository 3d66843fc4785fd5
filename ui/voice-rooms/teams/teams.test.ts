// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import type { ScheduledTeam } from '../../service/guild/scheduled-team.ts';
import { roomSeats } from '../../service/room/team-room.ts';
import { defaultScheduledTeamStart, validateScheduledTeam } from './team-form.ts';
import { getScheduledTeamAction, linkedTeamId, normalizeScheduledTeam, visibleTeams } from './team-item.ts';
import { createTeamOperations } from './team-operations.ts';

/**
 * One minute before local midnight, so that a team 60,000 ms ahead falls on the next day. Built
 * from local parts, it gives the same calendar day in any time zone.
 */
const now = new Date(2030, 0, 5, 23, 59).getTime();
const at = (ahead: number) => new Date(now + ahead).toISOString();
const members = [1, 2].map((user_id) => ({ user_id, nickname: '', in_room: false }));
/**
 * By default user 1 hosts, users 1 and 2 are members and one of three seats is free; a row
 * overrides what it needs.
 */
const team = (ahead: number, fields: Partial<ScheduledTeam> = {}) =>
  normalizeScheduledTeam({ host_id: 1, members, capacity: 3, starts_at: at(ahead), ...fields });
const [host, member, stranger] = ['1', '2', '3'];

describe('scheduled teams', () => {
  // Rows one millisecond apart pin the limits: 300,000 ms is the five minutes before the start,
  // and 7,200,000 ms the two hours after it. Capacity 2 makes the team full.
  test.each([
    [host, 300_001, {}, '等待开局', true],
    [host, 300_000, {}, '开始开黑', false],
    [host, -7_200_000, {}, '开始开黑', false],
    [host, -7_200_001, {}, '已过期', true],
    [host, 0, { status: 1 }, '已取消', true],
    [host, 0, { status: 2 }, '已结束', true],
    [member, 0, { status: 3 }, '进入语音房', false],
    [member, 0, { capacity: 2 }, '退出约局', false],
    [stranger, 0, { status: 3 }, '已开局', true],
    [stranger, 0, {}, '报名已结束', true],
    [stranger, 1, { capacity: 2 }, '已满员', true],
    [stranger, 1, {}, '报名约局', false],
  ])('user %s, %i ms before a team %j, sees "%s"', (userId, ahead, fields, label, disabled) => {
    expect(getScheduledTeamAction(team(ahead, fields), { userId, now })).toMatchObject({ label, disabled });
  });

  test.each([
    [{ scope: 'all' }, 'started late tomorrow'],
    [{ scope: 'mine' }, 'started expired late cancelled'],
    [{ scope: 'all', day: 'tomorrow' }, 'tomorrow'],
    [{ scope: 'all', day: 'today', game: 'a' }, 'late'],
  ] as const)('the board filtered by %j shows: %s', (filters, titles) => {
    // Listed out of order, so that the expected titles also prove the sorting. The first has no
    // members and is therefore absent from 'mine'. 'late' is exactly two hours past its start and
    // still current, while 'expired' is one millisecond beyond.
    const teams = [
      team(60_000, { title: 'tomorrow', game: 'a', members: [] }),
      team(0, { title: 'cancelled', status: 1 }),
      team(-7_200_000, { title: 'late', game: 'a' }),
      team(-7_200_001, { title: 'expired' }),
      team(-9_000_000, { title: 'started', status: 3 }),
    ];
    expect(visibleTeams(teams, filters, { userId: member, now }).map(({ title }) => title)).toEqual(titles.split(' '));
  });

  // The row with both a blank game and no title shows that the game is checked first.
  test.each([
    [{}, undefined],
    [{ game: ' ', title: '' }, '请选择游戏'],
    [{ title: '' }, '约局标题请填写 1–30 个字'],
    [{ starts_at: '' }, '请选择未来的开局时间'],
    [{ starts_at: at(0) }, '请选择未来的开局时间'],
    [{ starts_at: at(604_800_001) }, '可以预约未来 7 天内的组队'],
    [{ capacity: 11 }, '组队人数应为 2–10 人（含发起人）'],
    [{ description: '字'.repeat(201) }, '补充说明最多 200 个字'],
  ])('a new team with %j is rejected with: %s', (fields, text) => {
    // Valid as it stands, with a start at the very limit: 604,800,000 ms is seven days.
    const sound = { game: 'a', title: 'b', starts_at: at(604_800_000), capacity: 4, style: '', description: '' };
    expect(validateScheduledTeam({ ...sound, ...fields }, now)).toBe(text);
  });

  // The strings have no zone and are read as local time. The rows cover rounding up, dropped
  // seconds on an exact quarter, and a roll past midnight.
  test.each([
    ['2030-01-05T14:07', '2030-01-05T15:15'],
    ['2030-01-05T14:00:30', '2030-01-05T15:00'],
    ['2030-01-05T23:50', '2030-01-06T01:00'],
  ])('a form opened at %s proposes %s', (opened, start) => {
    expect(defaultScheduledTeamStart(new Date(opened).getTime())).toBe(start);
  });

  // An id with a leading zero is refused, as are zero itself and a value with other characters.
  test('a link names a team only by a plain positive number', () => {
    expect(['12', '012', '0', '1/2'].map((value) => linkedTeamId(value))).toEqual([
      '12',
      undefined,
      undefined,
      undefined,
    ]);
  });

  test('a room that is launched for a user who leaves their call meanwhile isn’t entered', async () => {
    // Another seat request is made while the launch is in flight, so launch finds its own request
    // aborted once the room arrives.
    vi.stubGlobal('fetch', async () => {
      roomSeats.request();
      return Response.json({ data: { id: 'room_1' } });
    });
    // Would accept the room, so nothing but the aborted request can keep it from being called.
    const onJoinRoom = vi.fn(async () => true);
    const { runScheduledTeamAction } = createTeamOperations({
      guildId: 'g',
      userId: () => member,
      onJoinRoom,
      reportIfLeft: vi.fn(),
    });
    // Status 3 and a member as the user make this an 'enter' action.
    await runScheduledTeamAction(team(0, { status: 3 }));
    expect(onJoinRoom).not.toHaveBeenCalled();
    vi.unstubAllGlobals();
  });
});
