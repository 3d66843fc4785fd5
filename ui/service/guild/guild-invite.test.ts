/*
 * Checks the helpers that turn text into invite codes, targets into message data, request bodies
 * and addresses, and friends into searchable contacts. They are called directly with plain
 * objects, without stubs. The link under test is built from `settings`, because the parser
 * compares a link's host with the configured one.
 */
import { describe, expect, test } from 'vitest';
import { settings } from '../settings.ts';
import {
  buildChannelTargetUrl,
  buildGuildInviteCreateBody,
  buildInviteMessageData,
  extractGuildInviteSearchCode,
  filterInviteContacts,
  isGuildInviteExpired,
  toInviteContact,
} from './guild-invite.ts';

describe('guild invites', () => {
  // The link case covers the editor's escaped colon, upper case and a trailing slash at once.
  // `abc1234` has seven characters, so neither the link nor the bare-code pattern matches it.
  test.each([
    [`${settings.SERVICE_BASE_URL.replace('http:', 'https\\:')}/i/ABC123/`, 'abc123'],
    ['ABC123', 'abc123'],
    ['abc1234', undefined],
  ])('extracts the invite code from %s', (text, code) => {
    expect(extractGuildInviteSearchCode(text)).toBe(code);
  });

  test('an invite targets its channel, or the recruit hall', () => {
    const guild = { guildId: 'g/1', guildName: ' 夜航船 ' };
    const channel = { ...guild, channelId: '5', channelName: ' 大厅 ' };
    expect(buildInviteMessageData(channel, 'link')).toMatchObject({
      invite_title: '邀请你进入 #大厅',
      server_name: '夜航船',
      server_type: '文本频道 · 大厅',
      target_type: 'text_channel',
    });
    // Without a `channelId` the target type falls back to `recruit`, which also selects the last
    // label.
    expect(buildInviteMessageData({}, 'link')).toMatchObject({
      invite_title: '邀请你进入服务器',
      server_name: 'ZOVO 服务器',
      server_type: '服务器招募大厅',
    });
    expect(buildGuildInviteCreateBody(guild, '7d')).toMatchObject({ target_type: 'recruit', target_id: 'recruit' });
    // A voice room needs a `channelId` as its `target_id`; without one there is no body to send.
    expect(buildGuildInviteCreateBody({ ...guild, targetType: 'voice_room' }, '7d')).toBeUndefined();
    expect(buildChannelTargetUrl(' https://zovo.example// ', guild)).toBe(
      'https://zovo.example/channels/g%2F1/recruit/',
    );
  });

  test('an invite is expired at its expiry time, or when that time is invalid', () => {
    const now = Date.parse('2026-01-01T00:00:00Z');
    // In order: permanent, one second left, exactly at expiry, unparsable. `Date.parse('明天')` is
    // NaN, and `NaN > now` is false, so it counts as expired.
    const times = [null, '2026-01-01T00:00:01Z', '2026-01-01T00:00:00Z', '明天'];
    expect(times.map((time) => isGuildInviteExpired(time, now))).toEqual([false, false, true, true]);
  });

  test('contacts are found by name, second line and id', () => {
    const contacts = [{ id: '12', name: 'Alice' }, { id: '3', secondary: '在线 ALI' }, { id: '4' }];
    expect(filterInviteContacts(contacts, ' ali ').map(({ id }) => id)).toEqual(['12', '3']);
    // A blank query trims to an empty string, which every field includes, so nobody is filtered
    // out.
    expect(filterInviteContacts(contacts, ' ')).toHaveLength(3);
  });

  // A remark wins over the nickname, and the id stands in when both are absent. An activity
  // replaces the online status, with the "playing" label even for the type `listening`.
  test.each([
    [
      { user_id: 5, nickname: '阿飞', remark: '飞哥', online: true },
      { id: '5', name: '飞哥', secondary: '在线' },
    ],
    [
      { user_id: 5, activity: { type: 'listening' as const, name: '晴天' } },
      { name: '5', secondary: '正在玩 晴天', online: false },
    ],
    [
      { user_id: 6, nickname: '小满' },
      { id: '6', name: '小满', secondary: '离线' },
    ],
  ])('builds the invite contact for the friend %j', (friend, contact) => {
    expect(toInviteContact(friend)).toMatchObject(contact);
  });
});
