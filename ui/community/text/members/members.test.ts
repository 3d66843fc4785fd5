// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import { queryClient } from '../../../service/query-client.ts';
import { assignRole } from './assign-role.ts';
import { createCompanionLookup } from './companion-lookup.ts';
import { companionGames, memberCardPosition } from './member-card.ts';
import { groupMembers, roleIdsWith } from './panel-member.ts';
import { panelMembersQuery } from './use-panel-members.ts';

/**
 * The id doubles as the name, so the expected lists of ids below read like role names.
 */
const hoisted = (name: string) => ({ role_id: name, name, hoist: true });

describe('groupMembers', () => {
  test('groups members by their first hoisted role, then by presence', () => {
    const groups = groupMembers([
      { user_id: 1, presence_status: 'invisible', roles: [hoisted('@everyone')] },
      { user_id: 2, roles: [{ role_id: 'x', name: '路人' }, hoisted('教练'), hoisted('管理员')] },
      { user_id: 3, presence_status: 'away' },
      { user_id: 4, presence_status: 'online', roles: [hoisted('管理员')] },
      { user_id: 5, roles: [hoisted('教练')] },
    ]);
    // The coach group comes first because user 2 precedes user 4 in the input, and user 5 then
    // joins the existing group.
    expect(groups.map(({ name, members }) => `${name} ${members.map(({ user_id }) => user_id)}`)).toEqual([
      '教练 2,5',
      '管理员 4',
      '在线 3',
      '离线 1',
    ]);
  });
});

describe('assigning a role', () => {
  test('keeps the nameless roles, and adds no duplicate', () => {
    // The role without a name is never shown, but it must stay in the list, since the service
    // takes the whole list and would otherwise drop it.
    const member = { user_id: 1, roles: [{ role_id: 'nameless' }, hoisted('教练')] };
    expect(roleIdsWith(member, 'new')).toEqual(['nameless', '教练', 'new']);
    expect(roleIdsWith(member, '教练')).toEqual(['nameless', '教练']);
  });

  test('caches the new role before the list is refetched', async () => {
    vi.stubGlobal('fetch', async () => Response.json({ code: 0 }));
    const member = { user_id: 1, roles: [hoisted('教练')] };
    const { queryKey } = panelMembersQuery('101');
    // The cache is filled in the shape of an infinite query, under the same key that the panel
    // reads.
    queryClient.setQueryData(queryKey, { pages: [{ list: [member] }], pageParams: [1] });
    await assignRole('101', member, 'first');
    // If the cache had no entry, the fallback would be the old member, and the expectation would
    // fail for want of "first".
    const known = queryClient.getQueryData(queryKey)?.pages[0]?.list?.[0] ?? member;
    expect(roleIdsWith(known, 'second')).toEqual(['教练', 'first', 'second']);
  });
});

describe('member card', () => {
  // The expected x is 300 less than the row's but not below 8: 1000 gives 700, and 250 gives 8,
  // not -50. A row at y 700 in a window of 900 moves up to 196.
  test.each([
    [{ x: 1000, y: 200 }, 900, { x: 700, y: 200 }],
    [{ x: 1000, y: 700 }, 900, { x: 700, y: 196 }],
    [{ x: 250, y: 20 }, 900, { x: 8, y: 48 }],
    [{ x: 1000, y: 300 }, 600, { x: 700, y: 32 }],
  ])('beside %o in a window of %i px', (row, height, corner) => {
    expect(memberCardPosition(row, height)).toEqual(corner);
  });

  test('shows at most four games, matched exactly', () => {
    // "Lol" fails on its capital letter, the empty part is skipped, and the last name matches no
    // game.
    expect(companionGames('Lol, 绝地求生,,原神').map(({ id }) => id)).toEqual(['pubg']);
    expect(companionGames('lol,pubg,apex,delta,naraka')).toHaveLength(4);
  });
});

describe('companion lookup', () => {
  // The clock moves only when a page is fetched, by `pageTime`, or when a test sets `now`. User n
  // has the companion id 500 + n and pages hold 50 entries, so user 60 has id 560 and is on page
  // 2. `pages` lists the page numbers asked for, in order.
  function setUp(total: number, pageTime = 0) {
    const time = { now: 0 };
    const all = Array.from({ length: total }, (_, index) => ({ id: 501 + index, user_id: 1 + index, status: 1 }));
    const get = vi.fn(async (page: number) => {
      time.now += pageTime;
      return { list: all.slice(50 * (page - 1), 50 * page), total };
    });
    const pages = () => get.mock.calls.flat();
    return { time, get, pages, find: createCompanionLookup(get, () => time.now) };
  }

  // A hit ends the search, so user 60 costs two pages. An unknown user costs every page, but a
  // total of 100 must not lead to a request for an empty third one. "07" isn't a plain user
  // number, so nothing is asked.
  test.each([
    [120, '60', 560, [1, 2]],
    [120, '999', undefined, [1, 2, 3]],
    [100, '999', undefined, [1, 2]],
    [120, '07', undefined, []],
  ])('among %i, user %s', async (total, userId, coachId, asked) => {
    const { find, pages } = setUp(total);
    expect((await find(userId))?.id).toBe(coachId);
    expect(pages()).toEqual(asked);
  });

  test('lookups share their pages for a minute, and a failed page is retried', async () => {
    const { find, get, pages, time } = setUp(120);
    get.mockRejectedValueOnce(new Error('offline'));
    await expect(find(1)).rejects.toThrow('offline');
    await Promise.all([find(999), find(60)]);
    await find(110);
    time.now = 60_000;
    await find(1);
    // The first 1 is the failed request and the second its retry. The two parallel lookups share
    // pages 1 to 3, user 110 is found without a request, and at 60,000 ms page 1 has expired.
    expect(pages()).toEqual([1, 1, 2, 3, 1]);
  });

  test('a lookup that outlives the cache still ends, after a hundred pages at most', async () => {
    // User 5999 is on page 120 of 120. At 40 seconds a page, the early pages expire during the
    // search, so only the limit of 100 ends it.
    const { find, pages } = setUp(6000, 40_000);
    expect(await find(5999)).toBeUndefined();
    expect(pages()).toHaveLength(100);
  });
});
