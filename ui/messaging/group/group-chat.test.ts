// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import { fakeClock } from '../../kit/fake-clock.ts';
import { type ChatClient, type IMMessage, TYPES } from '../session/sdk.ts';
import { createGroupChat, type GroupChatOptions } from './group-chat.ts';

for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});

let count = 0;
const message = (from: string, fields: object) =>
  ({ ID: `m${++count}`, conversationID: 'GROUPch_1', from, type: TYPES.MSG_TEXT, ...fields }) as IMMessage;

/** `refusals` are the error codes of the first join and create calls, in order. */
async function openChat(options: Partial<GroupChatOptions> = {}, refusals: number[] = []) {
  const clock = fakeClock();
  const calls: string[] = [];
  const scripted = (name: string) => async () => {
    calls.push(name);
    const code = refusals.shift();
    if (code) throw { data: { code } };
  };
  const cloud = {
    ready: true,
    getLoginUser: () => 'me',
    joinGroup: scripted('join'),
    createGroup: scripted('create'),
    getMessageList: async () => ({ data: {} }),
    getMessageListHopping: async () => ({ data: { messageList: [message('other', { payload: { text: '早' } })] } }),
    setMessageRead: vi.fn(),
    createTextMessage: (fields: object) => message('me', fields),
    createImageMessage: (fields: object) => message('me', { ...fields, type: TYPES.MSG_IMAGE }),
    sendMessage: vi.fn(async (sent: IMMessage) => ({ data: { message: sent } })),
    deleteMessage: vi.fn(),
  };
  const handlers = new Map<string, unknown>();
  const session: GroupChatOptions['session'] = {
    getIM: () => cloud as unknown as ChatClient,
    isIMReady: () => cloud.ready,
    onIMReady: (listener) => clock.after(0, listener),
    onIMEvent(event, handler) {
      handlers.set(event, handler);
      return () => {};
    },
  };
  const chat = createGroupChat({ groupId: 'ch_1', tag: 'Test', clock, session, ...options });
  chat.open();
  await clock.pass(1);
  const hear = (heard: IMMessage) => (handlers.get('MESSAGE_RECEIVED') as (batch: IMMessage[]) => void)([heard]);
  return { chat, cloud, calls, hear, rows: () => chat.log.get().rows };
}

describe('joining', () => {
  test.each([
    ['already a member', { createAs: '闲聊' }, [10013], 'join'],
    ['a missing group', { createAs: '闲聊' }, [10015], 'join create join'],
    [
      'a busy server, with a retry',
      { createAs: '闲聊', triesTwice: true },
      [10010, 10002, 10002],
      'join create create join',
    ],
    ['a busy server, without a retry', { createAs: '闲聊' }, [10010, 10002], 'join create join'],
    ['a missing group without createAs', {}, [10010], 'join'],
  ])('%s', async (_, options, refusals, expected) => {
    const { calls, rows } = await openChat(options, refusals);
    expect(calls.join(' ')).toBe(expected);
    expect(rows()).toHaveLength(1);
  });
});

describe('sending', () => {
  test('a picture and a quick message keep the draft; only a text uses the reply target', async () => {
    const { chat, rows } = await openChat();
    chat.draft.set(' 写到一半 ');
    chat.reply.set(rows()[0]);
    await chat.sendImage(new File([''], 'a.png'));
    await chat.sendText('来了');
    expect(chat.draft.get()).toBe(' 写到一半 ');
    await chat.sendText();
    expect(chat.draft.get()).toBe('');
    expect(rows().map(({ content, replyToContent }) => [content, replyToContent])).toEqual([
      ['早', undefined],
      [undefined, undefined],
      ['来了', '早'],
      ['写到一半', undefined],
    ]);
  });

  test('a send that can’t start keeps the draft; a hanging one blocks no other; a failed one keeps its row', async () => {
    const { chat, cloud, rows } = await openChat();
    chat.draft.set('在吗');
    cloud.ready = false;
    await chat.sendText();
    cloud.ready = true;
    expect(chat.draft.get()).toBe('在吗');

    cloud.sendMessage.mockReturnValueOnce(new Promise(() => {})).mockRejectedValueOnce(new Error('refused'));
    void chat.sendText('先发的');
    await chat.sendText();
    expect(rows().slice(1)).toMatchObject([{ content: '先发的' }, { content: '在吗', failed: true }]);
    expect([chat.draft.get(), chat.log.get().notice]).toEqual(['', '发送失败']);
  });
});

describe('unread state', () => {
  test('new rows are unread until the chat is visible, then marked read as they arrive', async () => {
    const { chat, cloud, hear } = await openChat();
    const state = () => [chat.unread.get(), cloud.setMessageRead.mock.calls.length];
    expect(state()).toEqual([true, 0]);
    const leave = chat.watch();
    hear(message('other', { payload: { text: '一' } }));
    expect(state()).toEqual([false, 2]);
    leave();
    hear(message('other', { type: TYPES.MSG_CUSTOM, payload: { data: '{"msg_type":"voice.stage_state"}' } }));
    expect(state()).toEqual([false, 2]);
    hear(message('other', { payload: { text: '二' } }));
    expect(state()).toEqual([true, 2]);
  });
});
