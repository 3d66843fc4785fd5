// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import { createStore } from '../../kit/store.ts';
import type { Friend } from '../../service/people/friend.ts';
import { type ChatClient, type Conversation, type IMEvent, TYPES } from '../session/sdk.ts';
import { conversationItems, createConversationList } from './conversation-list.ts';

/**
 * The `C2C` prefix makes this a direct conversation with `peer`; fields in `more` override the
 * defaults.
 */
const talk = (peer: string, nick: string, more: object = {}) =>
  ({ conversationID: `C2C${peer}`, userProfile: { userID: peer, nick }, ...more }) as Conversation;
const last = (type: string, payload: object, more: object = {}) => ({ lastMessage: { type, payload, ...more } });
/**
 * The payload of a system notice is a JSON string, not an object.
 */
const notice = (data: object) => last(TYPES.MSG_CUSTOM, { data: JSON.stringify(data) });
/**
 * The second friend has no nickname and no online state, and its numeric id has to match string
 * ids.
 */
const friends = [{ user_id: 2, nickname: '阿飞', remark: '飞哥', online: true }, { user_id: 3 }] as Friend[];

describe('conversation list', () => {
  // Each case holds a label, a conversation and just the fields of the row that matter to it.
  test.each([
    ['a text unchanged', talk('2', '阿飞', last(TYPES.MSG_TEXT, { text: '**打**' })), { lastMessage: '**打**' }],
    [
      'a text without its escapes',
      talk('2', '', last(TYPES.MSG_TEXT, { text: '长\\*宽*高' })),
      { lastMessage: '长*宽*高' },
    ],
    [
      'a placeholder for other message types',
      talk('2', '阿飞', last(TYPES.MSG_IMAGE, {})),
      { lastMessage: '[消息]', status: 'online' },
    ],
    ['no preview without a message', talk('4', ''), { name: '4', lastMessage: '', unread: 0, status: 'offline' }],
    [
      'the peer’s name from the last message',
      talk('4', '', last(TYPES.MSG_TEXT, {}, { nick: '小满' })),
      { name: '小满' },
    ],
    [
      'the id when the last message is the user’s own',
      talk('4', '', last('', {}, { nick: '我', fromAccount: '7' })),
      { name: '4' },
    ],
    [
      'a notice',
      talk('administrator', 'x', notice({ msg_type: 'notify.new_order', order_id: 1 })),
      { name: '系统通知', lastMessage: '有新的陪玩订单', status: 'online' },
    ],
    ['a notice without a title', talk('administrator', 'x', notice({})), { lastMessage: '[消息]' }],
  ])('a row shows %s', (_, conversation, expected) => {
    expect(conversationItems([conversation], friends)[0]).toMatchObject(expected);
  });

  test('system notices come first, and a selected friend without messages last', () => {
    const rows = (selected?: string) =>
      conversationItems([talk('4', ''), talk('2', ''), talk('administrator', '')], friends, selected).map(
        ({ id }) => id,
      );
    // User 3 is a friend without a conversation and so gets an added row at the end.
    expect(rows('3')).toEqual(['administrator', '4', '2', '3']);
    // User 2 already has a row, so selecting that friend adds no second one.
    expect(rows('2')).toEqual(['administrator', '4', '2']);
    // User 5 is not a friend, so there is nothing to build a row from.
    expect(rows('5')).toEqual(['administrator', '4', '2']);
  });

  test('follows the SDK while subscribed, and misses no update during a pending read', async () => {
    const handlers = new Map<IMEvent, Set<(data: never) => void>>();
    // Collects one resolver per list read, so the test decides when each read ends and with what
    // unread count.
    const answers: ((unread: number) => void)[] = [];
    const cloud = {
      getConversationList: () =>
        new Promise((resolve) => {
          // The unread count shows which read the state came from. The group conversation must be
          // filtered out, or `unread()` would have two entries.
          answers.push((unreadCount) =>
            resolve({
              data: { conversationList: [talk('2', '阿飞', { unreadCount }), { conversationID: 'GROUPch_1' }] },
            }),
          );
        }),
      getFriendApplicationList: async () => ({ data: { friendApplicationList: [], unreadCount: 3 } }),
    };
    const list = createConversationList({
      getIM: () => cloud as unknown as ChatClient,
      isIMReady: () => true,
      readiness: createStore(true),
      onIMEvent(event, handler) {
        // Keeps the handlers per event, so the test can fire events and finally check that each
        // was removed.
        const own = handlers.get(event) ?? new Set();
        handlers.set(event, own.add(handler as never));
        return () => own.delete(handler as never);
      },
    });
    const tell = (event: IMEvent, data?: unknown) => {
      for (const handler of handlers.get(event) ?? []) handler(data as never);
    };
    const unread = () => list.get().conversations?.map(({ unreadCount }) => unreadCount);

    const leave = list.subscribe(() => {});
    // Subscribing has started the first read, which is still pending when these two events arrive.
    // Its answer may predate them, so a second read has to follow, and the count must end at 2 and
    // not stay at 1.
    tell('MESSAGE_RECEIVED');
    tell('CONVERSATION_LIST_UPDATED');
    answers[0]?.(1);
    await vi.waitFor(() => expect(answers).toHaveLength(2));
    answers[1]?.(2);
    await vi.waitFor(() => expect(unread()).toEqual([2]));
    // The SDK's unread count wins over the length of the list, which is empty here.
    expect(list.get().requestCount).toBe(3);

    // An empty nick must not erase the known name, while the new avatar does replace the old one.
    tell('PROFILE_UPDATED', [{ userID: '2', nick: '', avatar: 'new.webp' }]);
    expect(conversationItems(list.get().conversations ?? [], [])).toMatchObject([
      { name: '阿飞', avatar: expect.stringMatching(/new\.webp$/) },
    ]);

    // The only subscriber leaves, so no handler may remain.
    leave();
    expect([...handlers.values()].every(({ size }) => size === 0)).toBe(true);
  });
});
