// @vitest-environment happy-dom
import { afterEach, describe, expect, it, test, vi } from 'vitest';
import { queryClient } from '../query-client.ts';
import { signInAs } from '../session/test-sign-in.ts';
import { buildChannelTabPath } from './channel-path.ts';
import { countedChannels, isGuildOwner, readGuild, readGuilds } from './guild.ts';
import { hasPermission, PERMISSION_DEFINITIONS, Permissions, withPermission } from './guild-permissions.ts';
import { guildMembershipQuery } from './guild-queries.ts';
import { acceptGuildInvite, joinGuild } from './join-guild.ts';
import { getServerLevelTier, getServerLevelTierByBoostPoints } from './levels/server-level.ts';
import { createScheduledTeam, formatScheduledTeamDay, launchScheduledTeam } from './scheduled-team.ts';
import { countVoiceParticipants, parseVoiceStageState } from './voice-stage.ts';

// Runs after failed tests too, so one test's `fetch` stub can't reach the next.
afterEach(() => vi.unstubAllGlobals());

// The joins are wrapped in functions so that they start inside the test, after the cache and
// `fetch` have been prepared.
test.each([
  ['by its id', () => joinGuild('g')],
  ['by an invitation', () => acceptGuildInvite('abc123')],
])('a guild joined %s is read again although the answer is lost, and shown as before until then', async (_, join) => {
  const { queryKey } = guildMembershipQuery('g');
  const data = { is_member: false, nickname: '' };
  // Caches the user as a non-member, the state in which someone opens a guild before joining it.
  queryClient.setQueryData(queryKey, data);
  signInAs(1);
  vi.stubGlobal('fetch', async () => Promise.reject(new TypeError('Failed to fetch')));
  await expect(join()).rejects.toThrow();
  // Polls, because the invalidation may follow the rejection. Invalidating keeps the old `data`,
  // whereas a reset would drop it. Nothing observes the query here, so no refetch clears the flag.
  await vi.waitFor(() => expect(queryClient.getQueryState(queryKey)).toMatchObject({ data, isInvalidated: true }));
});

describe('permissions', () => {
  it('has one definition for each of 29 bits', () => {
    // The set proves that bits 0 to 28 are all there but would hide a duplicate. The next check
    // lists 29 positions, 13 general, 6 text and 10 voice, which rules that out.
    expect(new Set(PERMISSION_DEFINITIONS.map(({ bit }) => bit))).toEqual(new Set(Array(29).keys()));
    expect(PERMISSION_DEFINITIONS.map(({ sortOrder }) => sortOrder).join()).toBe(
      '1,2,3,4,5,6,7,8,9,10,11,12,13,1,2,3,4,5,6,1,2,3,4,5,6,7,8,9,10',
    );
    expect(Permissions.USE_VOICE_ACTIVITY).toBe(0x10000000);
  });

  it('keeps the bits that this client doesn’t know', () => {
    // 2 ** 40 lies beyond the 32 bits of bitwise operators, and 2 ** 31 would turn negative in
    // them. Either would be damaged if the helpers used `|` or `&`.
    const held = 2 ** 40 + 2 ** 31 + Permissions.SPEAK;
    const more = withPermission(held, Permissions.MANAGE_GUILD, true);
    expect(hasPermission(more, Permissions.MANAGE_GUILD)).toBe(true);
    expect(hasPermission(more, Permissions.MANAGE_ROLES)).toBe(false);
    expect(hasPermission(undefined, Permissions.MANAGE_GUILD)).toBe(false);
    // Revoking the added permission and granting `SPEAK`, which is already held, must lead back to
    // exactly the starting mask.
    expect(withPermission(withPermission(more, Permissions.MANAGE_GUILD, false), Permissions.SPEAK, true)).toBe(held);
  });
});

describe('guild records', () => {
  test('readGuild turns ids into strings and fills in missing lists', () => {
    const guild = readGuild({
      id: 7,
      owner_id: 3,
      categories: [{ id: 1, children: [{ id: 12, name: '闲聊' }, null] }],
    });
    expect(guild).toMatchObject({ id: '7', name: '', top_channels: [] });
    // The null child is dropped, the nameless category gets an empty name, and a channel without a
    // type gets 0.
    expect(guild?.categories).toEqual([{ id: '1', name: '', children: [{ id: '12', name: '闲聊', type: 0 }] }]);
    const channels = [{ id: 1, type: 0 }, { id: 2, type: 1 }, { id: 3, type: 2 }, { name: '没有编号' }];
    const counted = readGuild({ id: 7, top_channels: [{ id: 9 }], categories: [{ children: channels }, {}] });
    // The channel of type 1, the one without an id and the top channel are all left out, and the
    // category without children does no harm.
    expect(counted && countedChannels(counted)).toEqual(['1', '3']);
    expect(readGuilds([{ name: '没有编号' }, null, { id: 'g' }]).map(({ id }) => id)).toEqual(['g']);
    expect(isGuildOwner(guild, { id: 3, nickname: '' })).toBe(true);
    // Neither side has an id here; two undefined values must not count as a match.
    expect(isGuildOwner(readGuild({ id: 7 }), undefined)).toBe(false);
  });

  // Ids are escaped as path segments, so a space becomes `%20`, while in the query it becomes `+`.
  // The visitor parameters are carried over only if the route belongs to the same guild and its
  // flag is `1`.
  test.each([
    ['g1', 'recruit', {}, '/channels/g1/recruit'],
    ['g/1', 'a b', {}, '/channels/g%2F1/a%20b'],
    [
      'g1',
      'recruit',
      { guildId: 'g1', university_visitor: '1', university_name: '北京 大学' },
      '/channels/g1/recruit?university_visitor=1&university_name=%E5%8C%97%E4%BA%AC+%E5%A4%A7%E5%AD%A6',
    ],
    ['g1', 'c', { guildId: 'g1', university_visitor: '1' }, '/channels/g1/c?university_visitor=1'],
    ['g1', 'c', { guildId: 'g1', university_visitor: '0', university_name: 'x' }, '/channels/g1/c'],
    ['g1', 'c', { guildId: 'g2', university_visitor: '1' }, '/channels/g1/c'],
  ])('builds the route for %s, %s from %j', (guildId, target, route, path) => {
    expect(buildChannelTabPath(guildId, target, route)).toBe(path);
  });

  test('finds the server level tier by level and by boost points', () => {
    // Fractions are rounded down and levels are limited to 0 to 6. The string `'3'` isn't
    // converted; it yields 0.
    expect([3.9, -2, 9, '3', undefined].map((level) => getServerLevelTier(level).level)).toEqual([3, 0, 6, 0, 0]);
    // A tier starts exactly at its threshold: 299 points give level 0 and 300 give 1, while
    // 13,999.9 still give 3.
    const points = [299, 300, 13_999.9, 14_000, 1e9, -50, Number.NaN];
    expect(points.map((total) => getServerLevelTierByBoostPoints(total).level)).toEqual([0, 1, 3, 4, 6, 0, 0]);
  });

  test('counts a voice channel’s participants and parses its seats', () => {
    // While connected, the two remote users plus the user make 3, which outweighs the reported 0.
    expect(countVoiceParticipants({ connected: true, participantCount: 0, remoteUserCount: 2 })).toBe(3);
    expect(countVoiceParticipants({ connected: true, participantCount: 4, remoteUserCount: Number.NaN })).toBe(4);
    expect(countVoiceParticipants({ onlineCount: 5 })).toBe(5);
    // A reported 0 is a real count, so `onlineCount` applies only if `participantCount` is absent.
    expect(countVoiceParticipants({ participantCount: 0, onlineCount: 5 })).toBe(0);
    expect(countVoiceParticipants({ onlineCount: -1 })).toBe(0);
    expect(parseVoiceStageState(undefined)).toEqual({ mode: 'free', seats: new Set() });
    expect(parseVoiceStageState({ mode: 'host', mic_seat_user_ids: [12, '12'] }).seats).toEqual(new Set(['12']));
  });

  test('plans a team once although the answer is lost, and tells it from a cancelled one', async () => {
    const team = {
      game: '瓦',
      title: '晚上开黑',
      starts_at: '2026-12-31T12:00:00.000Z',
      capacity: 4,
      style: '',
      description: '',
    };
    // Gives id 7 with status 1, then id 8 with status 0. The start is the same instant as the
    // team's, 20:00 at +08:00 being 12:00 UTC, so comparing the texts would find no match.
    const mine = [1, 0].map((status) => ({ ...team, id: 8 - status, starts_at: '2026-12-31T20:00:00+08:00', status }));
    vi.stubGlobal('fetch', async ({ method }: Request) =>
      method === 'GET' ? Response.json({ code: 0, data: mine }) : Response.json({}, { status: 504 }),
    );
    // Creating answers 504, but the list contains the team with status 0, so that one is returned.
    expect(await createScheduledTeam('g', team)).toMatchObject({ id: 8 });
    // Removes id 8. Only the cancelled team is left, which must not pass for the new one, so the
    // original error surfaces.
    mine.pop();
    await expect(createScheduledTeam('g', team)).rejects.toMatchObject({ status: 504 });
  });

  test('formats a scheduled team’s day, and fails to launch without a room id', async () => {
    const now = new Date(2026, 11, 31, 20);
    // `Date` carries surplus days over: December 32 is January 1, and 34 is January 3.
    const dayOf = (date: number, hour: number) => formatScheduledTeamDay(new Date(2026, 11, date, hour, 5), now);
    expect(dayOf(31, 21)).toEqual({ day: '今天', time: '21:05' });
    // Just over four hours after `now`, yet tomorrow: calendar days count, not spans of 24 hours.
    expect(dayOf(32, 0)).toEqual({ day: '明天', time: '00:05' });
    expect(dayOf(34, 9)).toEqual({ day: '1月3日', time: '09:05' });
    // The request itself succeeds with code 0; the launch must still fail because the answer names
    // no room id.
    vi.stubGlobal('fetch', async () => Response.json({ code: 0, data: { room_name: '没有编号' } }));
    await expect(launchScheduledTeam('g', 1, 'start')).rejects.toThrow('进入语音房失败');
  });
});
