// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest';
import { settings } from '../../service/settings.ts';
import { type IMMessage, TYPES } from '../session/sdk.ts';
import { type ChatMessage, imMessageToChatMessage, insertDateSeparators } from './chat-message.ts';
import { getMessageContextMenuPosition, removeDeletedChatMessage, removeRevokedChatMessages } from './message-rows.ts';

/**
 * Invite links are recognised by the configured service host, so the cases build theirs from the
 * same setting.
 */
const host = new URL(settings.SERVICE_BASE_URL).host;
/**
 * By default a text from user 8 in a direct chat; `fields` replaces any of it.
 */
const message = (fields: object) =>
  ({ ID: 'm1', from: '8', nick: '小满', type: TYPES.MSG_TEXT, conversationID: 'C2C8', ...fields }) as IMMessage;
/**
 * Strings are passed on unchanged, so that a case can use empty data; other values are serialised
 * as the payload expects.
 */
const custom = (data: unknown, fields = {}) =>
  message({
    type: TYPES.MSG_CUSTOM,
    payload: { data: typeof data === 'string' ? data : JSON.stringify(data) },
    ...fields,
  });
/**
 * The spaces around the title must be gone in the converted row.
 */
const notice = {
  msg_type: 'system.notification',
  title: ' 开播 ',
  content: '来看',
  image_url: 'a.png',
  notification_id: 5,
};
/**
 * The same payload counts as a notice only when it comes from this account.
 */
const system = { from: 'administrator' };
/**
 * There is no conversation type here, so the group has to be recognised by the prefix of its id.
 */
const inGroup = { conversationID: 'GROUPch_1' };

/**
 * Each entry holds a test name, the SDK message and the expected fields. Only the listed fields
 * are compared, and undefined means that the message must give no row at all.
 */
const conversions: [what: string, from: IMMessage, to: Partial<ChatMessage> | undefined][] = [
  ['a text', message({ payload: { text: '你好' } }), { type: 'text', content: '你好', author: '小满', isMine: false }],
  ['a recalled message', message({ payload: { text: '你好' }, isRevoked: true }), undefined],
  ['a group tip', message({ type: TYPES.MSG_GRP_TIP }), undefined],
  [
    'a reply',
    message({
      payload: { text: '好' },
      cloudCustomData: '{"replyToId":"m0","replyToAuthor":"我","replyToContent":{}}',
    }),
    { content: '好', replyToId: 'm0', replyToAuthor: '我', replyToContent: undefined },
  ],
  ['custom data that is not JSON', message({ payload: { text: '好' }, cloudCustomData: '{' }), { content: '好' }],
  [
    'an invite link in a group, in any case and either scheme',
    message({ ...inGroup, payload: { text: ` HTTPS://${host}/i/AbC123/ ` } }),
    { type: 'invite_link', inviteTitle: '服务器邀请', inviteLink: `${settings.SERVICE_BASE_URL}/i/abc123` },
  ],
  ['an invite link in a direct chat', message({ payload: { text: `http://${host}/i/abc123` } }), { type: 'text' }],
  ['a link among words', message({ ...inGroup, payload: { text: `来 http://${host}/i/abc123` } }), { type: 'text' }],
  ['a link of another host', message({ ...inGroup, payload: { text: 'https://other/i/abc123' } }), { type: 'text' }],
  [
    'an image uses the first of its largest sizes',
    message({
      type: TYPES.MSG_IMAGE,
      payload: { imageInfoArray: [{ url: 'a' }, { size: 30, url: 'b' }, null, { size: 30, url: 'c' }] },
    }),
    { type: 'image', imageUrl: 'b' },
  ],
  [
    'an image without sizes, after a null entry',
    message({ type: TYPES.MSG_IMAGE, payload: { imageInfoArray: [null, { url: 'a' }] } }),
    { type: 'image', imageUrl: 'a' },
  ],
  [
    'a file',
    message({ type: TYPES.MSG_FILE, payload: { fileName: 'a.zip', fileSize: 1536, fileUrl: 'u' } }),
    { type: 'file', fileName: 'a.zip', fileSize: '1.5k', fileUrl: 'u' },
  ],
  ['an empty file', message({ type: TYPES.MSG_FILE, payload: { fileSize: 0 } }), { fileSize: '', fileUrl: '' }],
  [
    'a notice of the system account',
    custom(notice, system),
    {
      type: 'system_notification',
      author: '系统通知',
      systemTitle: '开播',
      systemNotificationId: 5,
      systemLinkUrl: '',
    },
  ],
  ['the same notice from an ordinary user', custom(notice), { type: 'text', content: JSON.stringify(notice) }],
  [
    'an order push',
    custom({ msg_type: 'notify.order_completed', order_id: '12', status: 'confirmed' }, system),
    { systemTitle: '订单已确认完成', systemZovoUrl: 'zovo://service-order?id=12&role=coach' },
  ],
  ['an order push without an order', custom({ msg_type: 'notify.new_order', order_id: 0 }, system), { type: 'text' }],
  ['a voice event', custom({ data: { msg_type: 'voice.server_mute' } }), undefined],
  ['a room event', custom({ msg_type: 'room.closed' }), undefined],
  ["the cloud's own signals", custom({ businessID: 'call' }), undefined],
  [
    'an invite of the service',
    custom({ msg_type: 'invite_link', server_name: '', invite_link: 'l' }),
    { type: 'invite_link', inviteTitle: '邀请你进入频道', serverName: '', serverType: '频道邀请', inviteLink: 'l' },
  ],
  ['custom data with a text', custom({ text: '嗨' }), { type: 'text', content: '嗨' }],
  ['empty custom data', custom(''), { type: 'text', content: '[自定义消息]' }],
];

describe('chat message rows', () => {
  test.each(conversions)('%s', (_, from, to) => {
    // The viewer is 7 and the default sender 8, so these rows aren't the viewer's own.
    const row = imMessageToChatMessage(from, '7');
    if (to) expect(row).toMatchObject(to);
    else expect(row).toBeUndefined();
  });

  // The viewer is the sender here, so the row is also marked as their own. The empty text still
  // gives a row.
  test('a name given for the sender wins over the nickname', () => {
    const names = new Map([['8', '队长']]);
    expect(imMessageToChatMessage(message({ payload: { text: '' } }), '8', names)).toMatchObject({
      author: '队长',
      isMine: true,
    });
  });

  // The sequence is taken from the id, so m4 has sequence 4. Months count from zero, and the time
  // is converted from milliseconds to the seconds that rows use.
  const at = (id: string, ...when: [number, number, number, number]): ChatMessage => ({
    id,
    type: 'text',
    avatar: '',
    rawTime: new Date(...when).getTime() / 1000,
    rawIMMessage: message({ ID: id, sequence: Number(id.slice(1)) }),
  });
  // m3 has no time and so stays under the day before it. m4 is sent exactly at midnight, which
  // already belongs to the new day.
  const rows = insertDateSeparators([
    at('m1', 2020, 0, 5, 9),
    at('m2', 2020, 0, 5, 23),
    { id: 'm3', type: 'text', avatar: '' },
    at('m4', 2020, 0, 6, 0),
  ]);
  // Reduces rows to a readable list: the label for a date row, the id for others.
  const seen = (list: ChatMessage[]) => list.map(({ type, id, content }) => (type === 'date' ? content : id));

  test('each day starts with a date row, which is removed with its last message', () => {
    expect(seen(rows)).toEqual(['2020年1月5日', 'm1', 'm2', 'm3', '2020年1月6日', 'm4']);
    // Running it on its own output must not add a second set of date rows.
    expect(insertDateSeparators(rows)).toEqual(rows);
    // m4 is the only message of its day, so the date row above it goes too.
    expect(seen(removeDeletedChatMessage(rows, 'm4'))).toEqual(['2020年1月5日', 'm1', 'm2', 'm3']);
    expect(insertDateSeparators([{ ...at('m1', 2020, 0, 1, 0), rawTime: Date.now() / 1000 }])[0]?.content).toBe('今天');
  });

  // The events cover a plain list and a wrapped object with another spelling of the sequence,
  // where 4 matches m4. An undefined result stands for a recall that must change nothing.
  test.each([
    ['by id', [{ ID: 'm1' }], ['2020年1月5日', 'm2', 'm3', '2020年1月6日', 'm4']],
    ['by sequence, wrapped', { msg: { MsgSeq: 4, conversationID: 'C2C8' } }, ['2020年1月5日', 'm1', 'm2', 'm3']],
    ['of another conversation', [{ ID: 'm1', conversationID: 'C2C9' }], undefined],
    ['without a number or id', [{ sequence: 0 }, null], undefined],
  ])('a recall %s', (_, event, left) => {
    const result = removeRevokedChatMessages(rows, event, 'C2C8');
    // The very same array must come back, not an equal copy, so that callers can tell that nothing
    // changed.
    if (left) expect(seen(result)).toEqual(left);
    else expect(result).toBe(rows);
  });

  test.each(['unSend', 'fail'])(
    'a recall ignores a message in the state %s, whose sequence is only a guess',
    (status) => {
      // The id differs from the recalled one but the sequence is equal, so only the status can
      // keep this row.
      const own = [
        imMessageToChatMessage(message({ ID: 'own', sequence: 4, status } as IMMessage), '7') as ChatMessage,
      ];
      expect(removeRevokedChatMessages(own, [{ ID: 'other', sequence: 4 }])).toBe(own);
    },
  );

  test('a menu opens towards the middle of the window and stays inside', () => {
    const [width, height] = [innerWidth, innerHeight];
    // There is room to the right and below, so the menu opens at the pointer, with 100.4 rounded
    // to 100.
    expect(getMessageContextMenuPosition({ x: 100, y: 100.4 }, 4)).toEqual({ x: 100, y: 100 });
    // Near the right and bottom edges the menu opens the other way: its corner lies 240 pixels
    // left of the pointer and 178 above it.
    expect(getMessageContextMenuPosition({ x: width - 10, y: height - 100 }, 4)).toEqual({
      x: width - 250,
      y: height - 278,
    });
    // Forty entries don't fit above the pointer, so the top is held at 8 pixels; the left side is
    // moved from 5 to 8 likewise.
    expect(getMessageContextMenuPosition({ x: 5, y: height - 5 }, 40)).toEqual({ x: 8, y: 8 });
  });
});
