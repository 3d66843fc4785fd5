// @vitest-environment happy-dom
import { act, createElement } from 'react';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { testRoot } from '../../kit/test-dom.ts';
import { Permissions } from '../../service/guild/guild-permissions.ts';
import { toSidebarChannel } from '../channel-tree.ts';
import { sidebarRights } from '../sidebar/sidebar-rights.ts';
import { loadChannelMute } from './channel-mute.ts';
import { serverMenuGroups } from './server-menu-items.ts';
import { type SidebarDialogs, useSidebarDialogs } from './use-sidebar-dialogs.ts';

// Runs the item table against the real `sidebarRights`, so a change to either one shows up here.
describe('the server menu', () => {
  // The keys of the group that needs no right, and so is expected in each row.
  const own = 'notifications edit-profile hide-dnd';
  // The last column lists the groups in order, with the keys of a group joined by spaces. The
  // member and the owner both have permissions of 0: ownership doesn't add the settings item, but
  // it does remove `leave-server`.
  test.each([
    ['a member', 0, false, ['invite', own, 'leave-server']],
    ['an owner without permissions', 0, true, ['invite', own]],
    ['a guild manager', Permissions.MANAGE_GUILD, false, ['invite', 'settings', own, 'leave-server']],
    ['a channel manager', Permissions.MANAGE_CHANNELS, false, ['invite', 'create-category', own, 'leave-server']],
    ['a channel creator', Permissions.CREATE_CHANNELS, false, ['invite', 'create-channel', own, 'leave-server']],
  ])('of %s', (_, permissions, isOwner, groups) => {
    const shown = serverMenuGroups(sidebarRights(permissions, isOwner));
    expect(shown.map((group) => group.map(({ key }) => key).join(' '))).toEqual(groups);
  });
});

/**
 * Replaced at each render of `Host`, so the test calls the `submit` that belongs to the latest
 * `shown`.
 */
let dialogs: SidebarDialogs;
const Host = () => {
  dialogs = useSidebarDialogs();
  return null;
};

test('a channel can be locked while another is still being locked', () => {
  act(() => testRoot().render(createElement(Host)));
  // The promise never settles, so the first lock is still running when the second is sent.
  const request = vi.fn(() => new Promise(() => {}));
  // Opening and submitting need separate `act` calls, because `submit` works on the dialog of the
  // last render.
  for (const id of ['1', '2']) {
    act(() => dialogs.open({ kind: 'lock-channel', channel: toSidebarChannel({ id, name: id, type: 1 }) }));
    act(() => void dialogs.submit({ request, failed: '', failsInDialog: true, after() {} }));
  }
  // Without `failsInDialog`, the second call would return early, as `lock-channel` would already
  // be pending.
  expect(request).toHaveBeenCalledTimes(2);
});

describe('muted channels', () => {
  // The tests share one `localStorage` and partly the same key.
  beforeEach(() => localStorage.clear());
  // Loads a new store each time, so it shows what was saved and not what another store has in
  // memory.
  const muted = (userId: string, guildId: string) => [...loadChannelMute(userId, guildId).get()];

  // Covers a list with a wrong item, valid JSON that isn't a list, and text that can't be parsed.
  test.each([
    ['["1",2,"3"]', ['1', '3']],
    ['{"1":true}', []],
    ['no JSON', []],
  ])('stored as %s', (stored, ids) => {
    // The key is spelled out on purpose: changing its format would lose the channels that users
    // have already muted.
    localStorage.setItem('zovo:muted-channels:7:g', stored);
    expect(muted('7', 'g')).toEqual(ids);
  });

  test('are stored per user and guild and synced to the chat, with no rollback if the sync fails', async () => {
    // Just the first call is rejected, which is the one for `a`.
    const setMessageRemindType = vi.fn().mockRejectedValueOnce(new Error('no such group'));
    const mute = loadChannelMute('7', 'g', () => ({ setMessageRemindType }));
    // `a` stays muted despite its failed sync, and `b` is muted and unmuted again.
    for (const id of ['a', 'b', 'b']) await mute.toggle(id);
    // A second store finds `a` in storage and adds `c`. It has no chat, so `c` is saved but
    // missing from the calls below.
    await loadChannelMute('7', 'g', () => undefined).toggle('c');
    // Another user in the same guild and the same user in another guild have nothing muted.
    expect([muted('7', 'g'), muted('8', 'g'), muted('7', 'h')]).toEqual([['a', 'c'], [], []]);
    // Both toggles of `b` are sent, each with the state after the toggle.
    expect(setMessageRemindType.mock.calls.map(([sent]) => `${sent.groupID} ${sent.messageRemindType}`)).toEqual([
      'ch_a AcceptNotNotify',
      'ch_b AcceptNotNotify',
      'ch_b AcceptAndNotify',
    ]);
  });
});
