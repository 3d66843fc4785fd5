/*
 * Checks how a guild's raw data becomes the tree on screen, where the guild is entered and what
 * the user may do. The tests share one small guild, built through readGuild so that the data
 * passes through the same reader as a real answer. It has a home, two channels of the hidden type,
 * a voice channel and a text channel. A test passes in just the fields that matter to it.
 */
import { describe, expect, test } from 'vitest';
import { readGuild } from '../service/guild/guild.ts';
import { Permissions } from '../service/guild/guild-permissions.ts';
import { channelTree, entranceOf, findChannel, firstTextChannel, rightsIn } from './channel-tree.ts';

/**
 * The given fields are spread last and replace whole fields: top_channels: [] removes the home as
 * well as the hidden channel 11.
 */
const guildWith = (given: object = {}) => {
  const guild = readGuild({
    id: 1,
    top_channels: [
      { id: 10, name: 'home', type: 2, is_home: true },
      { id: 11, type: 3 },
    ],
    categories: [
      {
        id: 2,
        name: '语音',
        children: [
          { id: 20, type: 1, audio_quality: 100, my_permissions: null },
          { id: 21, name: '闲聊', type: 0 },
          { id: 22, name: '暗室', type: 3 },
        ],
      },
    ],
    ...given,
  });
  if (!guild) throw new Error('no guild');
  return guild;
};

describe('the channel tree', () => {
  test('shows the home under its own name, and a hidden channel only by its URL', () => {
    const tree = channelTree(guildWith());
    expect(tree.topChannels).toEqual([expect.objectContaining({ id: '10', name: '社区主页', isHome: true })]);
    expect(tree.categories[0]?.channels.map(({ id }) => id)).toEqual(['20', '21']);
    // The quality 100 is none of the supported rates and becomes 64. The missing password fields
    // become false rather than undefined.
    expect(tree.categories[0]?.channels[0]).toMatchObject({ audioQuality: 64, hasPassword: false, verified: false });
    expect(firstTextChannel(tree)?.id).toBe('21');
    // Channel 21 is the only one of type 0, so nothing is left once it is excluded.
    expect(firstTextChannel(tree, ['21'])).toBeUndefined();
    expect(findChannel(guildWith(), '22')?.name).toBe('暗室');
  });

  // The numeric id 21 matches the channel's string id. The unknown 404 falls back to the home, 10,
  // and without a home to the recruit tab.
  test.each([
    [{ welcome_channel_id: 21 }, '21'],
    [{ welcome_channel_id: '404' }, '10'],
    [{ welcome_channel_id: '404', top_channels: [] }, 'recruit'],
  ])('a guild with %j is entered at %s', (given, entrance) => expect(entranceOf(guildWith(given))).toBe(entrance));

  test('takes rights from the guild or the channel, and the right to write from the channel alone', () => {
    const guild = guildWith({ my_permissions: Permissions.MANAGE_ROLES });
    const [channel] = channelTree(guild).categories[0]?.channels ?? [];
    if (!channel) throw new Error('no channel');
    // Channel 20 has null permissions, which the tree turns into undefined. That counts as
    // unrestricted for writing, hence canSendMessages is true although no such right was given.
    expect(rightsIn(guild, channel, false)).toEqual({
      canManageRoles: true,
      canEditCover: false,
      canManageMessages: false,
      canManageContent: false,
      canSendMessages: true,
    });
    // Now the channel states its permissions, and the right to send is not among them. Managing
    // messages doesn't imply writing them.
    const manager = { ...channel, myPermissions: Permissions.MANAGE_MESSAGES };
    expect(rightsIn(guild, manager, false)).toMatchObject({ canManageContent: true, canSendMessages: false });
    expect(rightsIn(guild, undefined, true)).toMatchObject({ canEditCover: true, canSendMessages: false });
    // With no guild loaded the rights are unknown, and writing is not refused yet. In the line
    // above the guild is there but the channel isn't, so it is.
    expect(rightsIn(undefined, undefined, false).canSendMessages).toBe(true);
  });
});
