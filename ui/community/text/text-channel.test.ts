// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest';
import type { ChatMessage } from '../../messaging/formats/chat-message.ts';
import { fraudDismissalKey } from './anti-fraud.ts';
import { formatChannelMessageTime } from './channel-bubble.ts';
import { indexMembers, indexMessages, messagePreview, search, searchKey } from './search/channel-search.ts';
import { channelSenders, displayName } from './senders.ts';

/**
 * Fills in the required fields, so each case names only those that matter to it.
 */
const row = (fields: Partial<ChatMessage>): ChatMessage => ({ id: 'm', type: 'text', avatar: '', ...fields });

describe('senders', () => {
  // The second member's public number equals the first one's user id. The third shares the first
  // one's nickname but has no level, and is a friend without a remark, so the nickname stays.
  const senders = channelSenders(
    [
      { user_id: 1, uid: 881, nickname: '甲', merit_level: 9 },
      { user_id: 2, uid: 1, nickname: '乙', merit_level: 2, merit_level_name: ' ', battle_level_name: '功勋 3' },
      { user_id: 3, nickname: '甲', merit_level: 0 },
    ],
    [{ user_id: 2, remark: '老乙' }, { user_id: 3 }],
  );
  // Merit is looked up by id before name. User 3 is found by id and so gets no label, rather than
  // the namesake's "LV.6". "u_1" isn't in the names, so the author's name is shown, but its digits
  // still lead to user 1 and "LV.6".
  test.each([
    ['a user id that is also another member’s public number', '1', '甲', 'LV.6'],
    ['a free public number', '881', '甲', 'LV.6'],
    ['a friend with a remark', '2', '老乙', '功勋 3'],
    ['a member without a level, who has a namesake', '3', '甲', undefined],
    ['an account that ends in a user id', 'u_1', '乙', 'LV.6'],
    ['a sender who isn’t loaded, by name', '999', '乙', '功勋 3'],
  ])('%s', (_, senderUserId, name, merit) => {
    const message = row({ senderUserId, author: '乙' });
    expect([displayName(message, senders.names), senders.meritOf(message)]).toEqual([name, merit]);
  });
});

describe('the time of a channel message', () => {
  // Months count from zero, so 2 is March. With 7 March 2026 as today, the day is left out for
  // today, the year for this year, and an invalid time falls back to the given text.
  test.each([
    [new Date(2026, 2, 7, 8, 5), '08:05'],
    [new Date(2026, 2, 6, 23, 59), '3月6日 23:59'],
    [new Date(2024, 2, 7, 8, 5), '2024年3月7日 08:05'],
    [new Date(Number.NaN), 'as given'],
  ])('sent at %s is shown as "%s"', (sent, text) => {
    // `getTime` gives milliseconds, while `rawTime` is in seconds.
    const message = { rawTime: sent.getTime() / 1000, timestamp: 'as given' };
    expect(formatChannelMessageTime(message, new Date(2026, 2, 7))).toBe(text);
  });
});

describe('fraudDismissalKey', () => {
  test('keeps its parts apart, and needs a user', () => {
    // The colon inside the first part is encoded, so it can't pass for a separator. Outer spaces
    // are trimmed, and an empty last part becomes "fallback".
    expect(fraudDismissalKey(' 7:8 ', 'a/b', '')).toBe('zovo:fraud:7%3A8:a%2Fb:fallback');
    expect(fraudDismissalKey(' ', '101', 'v2')).toBeUndefined();
  });
});

describe('search', () => {
  // The name map replaces the author of the second row. The invitation has a server name but no
  // title, so it can be found by the server while its preview is the general label.
  const messages = indexMessages(
    [
      row({ type: 'date', content: '今天' }),
      row({ author: '原名', senderUserId: '7', content: 'GG 再来' }),
      row({ content: '长\\*宽*高' }),
      row({ type: 'file', fileName: '攻略.pdf' }),
      row({ type: 'invite_link', serverName: '夜猫子' }),
      row({ type: 'image' }),
    ],
    new Map([['7', '阿飞']]),
  );
  // The blank query lists everything but the date row. "长*宽" matches although the source escapes
  // the first asterisk, because the plain text is indexed. The replaced author's name finds
  // nothing.
  test.each([
    ['  ', ['GG 再来', '长*宽*高', '[文件] 攻略.pdf', '[频道邀请]', '[图片]']],
    [' gG ', ['GG 再来']],
    ['阿飞 7', ['GG 再来']],
    ['长*宽', ['长*宽*高']],
    ['夜猫', ['[频道邀请]']],
    ['原名', []],
  ])('messages for "%s"', (query, previews) => {
    expect(search(messages, searchKey(query)).map(messagePreview)).toEqual(previews);
  });

  test('members are found by id, region and any role', () => {
    const members = indexMembers([
      { user_id: 1, ip_location: '四川' },
      { user_id: 22, roles: [{ role_id: 'r', name: '@everyone' }] },
    ]);
    const found = ['22', '四川', '@every'].map((key) => search(members, key).map(({ user_id }) => user_id));
    expect(found).toEqual([[22], [1], [22]]);
  });
});
