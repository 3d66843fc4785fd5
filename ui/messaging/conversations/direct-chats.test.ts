// @vitest-environment happy-dom
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { setTokens } from '../../service/session/tokens.ts';
import type { ChatClient, IMMessage } from '../session/sdk.ts';
import { TYPES } from '../session/sdk.ts';
import { createDirectChats, type Outgoing } from './direct-chats.ts';

const ME = '7';
const policy = vi.fn();
vi.stubGlobal('fetch', async (_: string, { method, body }: RequestInit) => {
  const answer = await policy(method, JSON.parse(String(body)));
  return Response.json(answer ?? { code: 0, data: { reservation_token: 'r1' } });
});
const logged = vi.spyOn(console, 'error').mockReturnValue();

beforeEach(() => {
  setTokens('a', 'r');
  policy.mockReset();
});

function setUp() {
  const history = new Map<string, IMMessage[]>();
  const message = ({ to, payload }: { to: string; payload: object }) =>
    ({
      ID: JSON.stringify(payload),
      conversationID: `C2C${to}`,
      type: TYPES.MSG_TEXT,
      from: ME,
      status: 'unSend',
      payload,
    }) as IMMessage;
  const cloud = {
    getLoginUser: () => ME,
    getMessageList: async ({ conversationID }: { conversationID: string }) => ({
      data: { messageList: history.get(conversationID) ?? [] },
    }),
    setMessageRead: async () => {},
    createTextMessage: message,
    sendMessage: vi.fn(async (sent: IMMessage) => ({ data: { message: { ...sent, status: 'success' } } })),
  };
  const chats = createDirectChats({
    getIM: () => cloud as unknown as ChatClient,
    isIMReady: () => true,
    onIMReady(listener) {
      listener();
      return () => {};
    },
    onIMEvent: () => () => {},
  });
  const texts = (peer: string) =>
    chats
      .logOf(peer)
      .get()
      .rows.map(({ content }) => content);
  const say = (peer: string, text: string, heard?: Pick<Outgoing, 'onTaken' | 'onRefused'>) =>
    chats.send(peer, { kind: 'text', payload: { text }, ...heard });
  const open = (peer: string) => chats.open(chats.logOf(peer));
  return { chats, cloud, history, open, say, texts };
}

describe('direct chats', () => {
  test('a refused message is neither created nor shown, and the service’s reason is only logged', async () => {
    const { chats, open, say, texts } = setUp();
    open('8');
    policy.mockResolvedValueOnce({ code: 403, message: '对方只接收好友的私信' });
    const heard: string[] = [];
    const sending = say('8', '在吗', { onTaken: () => heard.push('taken'), onRefused: () => heard.push('refused') });
    expect(heard).toEqual(['taken']);
    await sending;
    expect([heard, texts('8')]).toEqual([['taken', 'refused'], []]);
    expect(chats.logOf('8').get().notice).toBe('发送失败，请检查网络后重试');
    expect(logged).toHaveBeenLastCalledWith('[ChatConversation] sendMessage 失败:', new Error('对方只接收好友的私信'));
  });

  test('a slow message goes to its own conversation after a switch, and blocks other sends meanwhile', async () => {
    const { cloud, history, open, say, texts } = setUp();
    let agree = (_: unknown) => {};
    policy.mockReturnValueOnce(new Promise((resolve) => (agree = resolve)));
    const leave = open('8');
    const sending = say('8', '给八');
    leave();
    const leaveNine = open('9');
    await say('9', '太早');
    agree(undefined);
    await sending;
    expect(cloud.sendMessage).toHaveBeenCalledTimes(1);
    expect(cloud.sendMessage.mock.calls[0]?.[0].conversationID).toBe('C2C8');
    expect(texts('9')).toEqual([]);

    leaveNine();
    history.set('C2C8', [cloud.createTextMessage({ to: '8', payload: { text: '给八' } })]);
    open('8');
    await vi.waitFor(() => expect(texts('8')).toEqual(['给八']));
  });

  test('a failed send releases its reservation, shows an error in any conversation, and keeps its row', async () => {
    const { chats, cloud, history, open, say, texts } = setUp();
    cloud.sendMessage.mockRejectedValueOnce(new Error('offline'));
    history.set('C2C8', [cloud.createTextMessage({ to: '8', payload: { text: '早' } })]);
    const leaveNine = open('9');
    await say('8', '丢了');
    expect(policy).toHaveBeenLastCalledWith('DELETE', { to_user_id: 8, reservation_token: 'r1' });
    expect(chats.logOf('9').get().notice).toBe('发送失败，请检查网络后重试');
    leaveNine();
    open('8');
    await vi.waitFor(() => expect(texts('8')).toEqual(['早', '丢了']));
  });

  test('a reservation times out, and the text is restored only in its own conversation', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    const { open, say, texts } = setUp();
    policy.mockReturnValueOnce(new Promise(() => {}));
    const onRefused = vi.fn();
    const leave = open('8');
    void say('8', '给八', { onRefused });
    leave();
    const leaveNine = open('9');
    await vi.advanceTimersByTimeAsync(8000);
    await say('9', '给九');
    expect([texts('9'), onRefused.mock.calls.length]).toEqual([['给九'], 0]);
    leaveNine();
    open('8');
    expect(onRefused).toHaveBeenCalledOnce();
  });
});
