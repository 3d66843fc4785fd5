/*
 * Checks the data functions behind the settings tabs without rendering anything. Raw records,
 * often with missing fields or mixed number and string ids, go through the readers and then
 * through the function under test, and the result is compared with the rows to show or the changes
 * to send. The override cases chain three steps: stored records, edits applied to them, and the
 * writes that remain.
 */
import { describe, expect, test } from 'vitest';
import { type Guild, readCategories, readChannels } from '../../service/guild/guild.ts';
import { editedForm, guildChanges, storedForm } from './basic/server-basic-form.ts';
import { channelGroups } from './channels/channel-groups.ts';
import { memberRows, roleOptions } from './members/member-rows.ts';
import {
  applyEdits,
  type OverrideTarget,
  overrideWrites,
  readOverrides,
  stateOf,
} from './overrides/permission-overrides.ts';

describe('the basic information form', () => {
  // Each row holds the stored guild, the edits, and what is sent besides name and description.
  // Cleared choices go out in the field's own type: 0 for `game_id`, '' for `welcome_channel_id`.
  test.each([
    [{}, {}, {}],
    [
      { game_id: 3, welcome_channel_id: '7' },
      { gameId: '', welcomeChannelId: '' },
      { game_id: 0, welcome_channel_id: '' },
    ],
    [{ type: 1, sid_enabled: true }, {}, { sid_enabled: false }],
    [{ type: 1, sid_enabled: true }, { accessMode: 'public' }, { type: 'public', sid_enabled: false }],
  ] as const)('the basic information of %o with the edits %o sends %o', (guild, edits, sent) => {
    const stored = storedForm({ name: '名', ...guild } as Guild);
    expect(guildChanges(editedForm(stored, edits), stored, {})).toEqual({ name: '名', description: '', ...sent });
  });
});

describe('channel groups', () => {
  test('leave out nameless categories and channels that are never shown', () => {
    // Category 1 has a blank name and disappears with its channel. In category 2, channel 21 of
    // type 3 is left out, so just '聊' remains.
    const categories = readCategories([
      { id: 1, name: ' ', children: [{ id: 10 }] },
      {
        id: 2,
        name: '乙',
        children: [
          { id: 20, name: '聊' },
          { id: 21, type: 3 },
        ],
      },
    ]);
    const shown = (channels: object[]) =>
      channelGroups(categories, readChannels(channels)).map((group) => group.channels.map(({ name }) => name));
    // Channel 20 comes from both lists but appears once, with the name that only the category's
    // record has.
    expect(shown([{ id: 20, category_id: '2' }])).toEqual([['聊']]);
    // The home channel gets a fixed title in place of 'home' and a group of its own in front.
    expect(shown([{ id: 30, name: 'home', is_home: true }])).toEqual([['社区主页'], ['聊']]);
  });
});

describe('memberRows', () => {
  test('sorts members by rank, and keeps their hidden roles', () => {
    const options = roleOptions(['@everyone', '教练'].map((name) => ({ id: name, name, position: 0, permissions: 0 })));
    const member = (user_id: number, ...ids: string[]) => ({
      user_id,
      joined_at: `2026-01-0${user_id}`,
      roles: ids.map((role_id) => ({ role_id })),
    });
    // The third argument makes member 3 the owner, who comes first; member 2 follows with a listed
    // role. Members 4 and 1 have no listed role, so 'join_desc' puts the later joiner, 4, ahead.
    // The unknown 'gone' doesn't raise member 1 but must survive in `roleIds`.
    const rows = memberRows([member(1, 'gone'), member(2, '教练'), member(3), member(4)], options, 3, 'join_desc');
    expect(rows.map(({ user, roleIds }) => [user.user_id, ...roleIds])).toEqual([[3], [2, '教练'], [4], [1, 'gone']]);
  });
});

describe('channel overrides', () => {
  // A bit beyond 32: JavaScript's bitwise operators on plain numbers would drop it, so HIGH + 64
  // would lose HIGH when 64 is cleared.
  const HIGH = 2 ** 40;
  const everybody = { targetType: 0, targetId: '1' };
  const coach = { targetType: 0, targetId: '2' };
  const member = { targetType: 1, targetId: '2' };
  const stored = readOverrides([
    { id: 11, target_type: 0, target_id: 1, allow: 0, deny: 64 },
    { id: 12, target_type: '0', target_id: ' 2 ', allow: HIGH + 64, deny: 64 },
    { id: 13, target_type: 2, target_id: 3 },
  ]);
  const edit = (target: OverrideTarget | undefined, state: 'allow' | 'inherit') => ({ target, flag: 64, state });

  test('switching off deletes emptied records and keeps the other bits of the rest', () => {
    // Record 12 has bit 64 in both masks, and allow wins. Its string type and padded id still
    // match `coach`.
    expect(stateOf(stored, coach, 64)).toBe('allow');
    // An edit without a target reaches the stored records. Record 11 goes from deny 64 to 0 with
    // nothing allowed, so it is deleted; record 12 keeps HIGH and is written. Record 13, of target
    // type 2, appears in neither list.
    const writes = overrideWrites(stored, applyEdits(stored, [edit(undefined, 'inherit')]));
    expect(writes).toMatchObject({ deleteIds: ['11'], put: [{ targetId: '2', allow: HIGH, deny: 0 }] });
  });

  test.each([
    ['an edit that was reverted', stored, [edit(member, 'allow'), edit(member, 'inherit')]],
    ['a deletion already done by a partly failed save', stored.slice(1), [edit(everybody, 'inherit')]],
  ])('%s sends nothing', (_name, known, edits) => {
    expect(overrideWrites(known, applyEdits(known, edits))).toEqual({ put: [], deleteIds: [] });
  });
});
