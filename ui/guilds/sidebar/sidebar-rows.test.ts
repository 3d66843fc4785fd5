/*
 * Checks the sidebar's pure functions without rendering anything: which rows appear and in what
 * order, how seats are counted, what a click leads to, and how open rooms are capped. Rows are
 * compared by key only, so the keys' format is part of what is tested.
 */
import { describe, expect, test } from 'vitest';
import { toSidebarChannel } from '../channel-tree.ts';
import { openRoomCount, pressOf, seatsOf, sidebarRows } from './sidebar-rows.ts';

/**
 * `more` is spread last, so a case can override any field that `toSidebarChannel` filled in. Type
 * 1 is the voice kind.
 */
const channel = (id: string, type = 0, more: object = {}) => ({ ...toSidebarChannel({ id, name: id, type }), ...more });
const nowhere = { connected: false, channelId: null, remoteUsers: [] };
/**
 * The third category has a blank name, so neither it nor its channel is expected below. `quiet` is
 * listed with no members, which differs from being absent: an absent channel would get
 * placeholders.
 */
const content = {
  topChannels: [channel('home', 2, { isHome: true }), channel('top')],
  categories: [
    { id: '1', name: '文字', channels: [channel('chat')] },
    { id: '2', name: '语音', channels: [channel('talk', 1), channel('quiet', 1)] },
    { id: '3', name: '  ', channels: [channel('unnamed')] },
  ],
  isOfficial: false,
  hasAdvertisement: false,
  rooms: [],
  folded: new Set<string>(),
  members: new Map([
    ['talk', [{ id: '7', name: '阿飞', avatar: '' }]],
    ['quiet', []],
  ]),
  voice: nowhere,
};
const keys = (given: object = {}) => sidebarRows({ ...content, ...given }).map(({ key }) => key);

describe('the sidebar rows', () => {
  test('lists the home, the channels outside and inside categories, and voice members', () => {
    const shown = ['home', 'channel top', 'category 1', 'channel chat', 'category 2', 'channel talk', 'channel talk 7'];
    expect(keys()).toEqual([...shown, 'channel quiet']);
    expect(keys({ folded: new Set(['category 1', 'channel talk']) })).toEqual([
      ...['home', 'channel top', 'category 1', 'category 2', 'channel talk', 'channel quiet'],
    ]);
    // `home` is in the hidden set too, yet stays, because the home's row is added without
    // consulting it. Hiding `talk` removes its member as well.
    expect(keys({ hidden: new Set(['home', 'top', 'talk']) })).toEqual([
      ...['home', 'category 1', 'channel chat', 'category 2', 'channel quiet'],
    ]);
    const [talk, unread] = [channel('talk', 1, { onlineCount: 2 }), channel('unread', 1, { onlineCount: 2 })];
    const categories = [{ id: '2', name: '语音', channels: [talk, unread] }];
    // Both channels report two people online, but `talk` has no entry and gets two placeholders.
    // `unread` has an entry whose value is undefined, so `has` is true and it gets none.
    const members = new Map([['unread', undefined]]);
    expect(keys({ topChannels: [], categories, members })).toEqual([
      ...['category 2', 'channel talk', 'channel talk #0', 'channel talk #1', 'channel unread'],
    ]);
    // With a room active, the guild's own channels and categories disappear, while the home and
    // the official entries stay.
    const rooms = [{ id: 'room_1' }];
    expect(keys({ isOfficial: true, hasAdvertisement: true, activeChannelId: 'room_1', rooms })).toEqual([
      ...['advertisement', 'home', 'recruit', 'rooms', 'room room_1'],
    ]);
  });

  // The user plus three remote users make 4, although only 2 are listed. That exceeds the limit of
  // 2, but the user's own channel never counts as full.
  const here = { connected: true, channelId: 'a', remoteUsers: [1, 2, 3] };
  test.each([
    ['known members', { maxUsers: 5 }, 5, nowhere, { count: 5, max: 5, full: true }],
    ['the user’s own channel', { maxUsers: 2 }, 2, here, { count: 4, max: 2, full: false }],
    ['no limit', { maxUsers: 0 }, 5, nowhere, { count: 5, max: 0, full: false }],
    ['nothing known yet', { onlineCount: 3 }, undefined, nowhere, { count: 3, max: 99, full: false }],
  ])('counts the seats of a channel: %s', (_, given, listed, voice, seats) => {
    expect(seatsOf(channel('a', 1, given), listed, voice)).toEqual(seats);
  });

  // The baseline in which nothing holds; each case overrides only what it names.
  const free = { active: false, full: false, connected: false, remembered: false };
  test.each([
    [0, {}, {}, 'open'],
    [0, { hasPassword: true }, {}, 'password'],
    [0, { hasPassword: true }, { active: true }, 'open'],
    [0, { hasPassword: true, verified: true }, {}, 'open'],
    [1, {}, {}, 'arm'],
    [1, { hasPassword: true }, { full: true }, 'nothing'],
    [1, { hasPassword: true, verified: true }, {}, 'password'],
    [1, { hasPassword: true }, { remembered: true }, 'arm'],
    [1, { hasPassword: true }, { connected: true }, 'arm'],
  ])('a press on a channel of kind %i with %j while %j: %s', (type, given, now, what) => {
    expect(pressOf(channel('a', type, given), { ...free, ...now })).toBe(what);
  });

  test('caps the count of open rooms at three', () => {
    // The missing limit defaults to 5, so 3 of 5 is open, 5 of 5 is not, and the record without a
    // count is open as 0 of 5.
    const rooms = [{ current_players: 3 }, { current_players: 5 }, {}].map((room, id) => ({
      id: `room_${id}`,
      ...room,
    }));
    expect(openRoomCount(rooms)).toBe(2);
    // Doubling the list gives four open rooms, which the cap cuts to three.
    expect(openRoomCount([...rooms, ...rooms])).toBe(3);
  });
});
