import { describe, expect, test, vi } from 'vitest';
import { fakeClock } from '../../kit/fake-clock.ts';
import { type ChatClient, TYPES } from '../session/sdk.ts';
import { createMessageSearch } from './message-search.ts';

vi.spyOn(console, 'error').mockReturnValue();

function setUp() {
  const clock = fakeClock();
  const found = (conversationID: string, messages: object[], messageCount = messages.length) => ({
    conversationID,
    messageCount,
    messageList: messages,
  });
  const cloud = {
    ready: true,
    become: () => {},
    searchCloudMessages: vi.fn(async (_: object) => ({
      data: {
        searchResultList: [
          found('C2C2', [{ type: TYPES.MSG_TEXT, payload: { text: '[gamecard]瓦罗兰||a#1[/gamecard]' } }]),
          found('C2C3', [{ type: TYPES.MSG_IMAGE }]),
          found('C2C4', [], 5),
          found('GROUPch_1', [{ type: TYPES.MSG_TEXT, payload: { text: '频道' } }]),
        ],
      },
    })),
  };
  const search = createMessageSearch(
    {
      getIM: () => cloud as unknown as ChatClient,
      isIMReady: () => cloud.ready,
      onIMReady(listener) {
        cloud.become = listener;
        if (cloud.ready) listener();
        return () => {};
      },
    },
    clock,
  );
  return { clock, cloud, search };
}

describe('message search', () => {
  test('debounces the query and parses the results', async () => {
    const { clock, cloud, search } = setUp();
    const abandon = search.ask('开');
    await clock.pass(499);
    abandon();
    search.ask(' 开黑 ');
    expect(search.get()).toMatchObject({ searching: true, hits: [] });
    await clock.pass(500);
    expect(cloud.searchCloudMessages.mock.calls).toEqual([[{ keywordList: ['开黑'], count: 20 }]]);
    expect(search.get()).toEqual({
      searching: false,
      error: '',
      hits: [
        { conversationID: 'C2C2', userID: '2', text: '瓦罗兰 a#1' },
        { conversationID: 'C2C3', userID: '3', text: '[图片]' },
        { conversationID: 'C2C4', userID: '4', text: '5 条相关记录' },
      ],
    });
  });

  test('waits for the connection, and distinguishes a lost connection from a failure', async () => {
    const { clock, cloud, search } = setUp();
    cloud.ready = false;
    search.ask('开黑');
    await clock.pass(5000);
    expect(search.get().searching).toBe(true);
    cloud.become();
    await clock.pass(500);
    expect(search.get()).toEqual({ searching: false, hits: [], error: '聊天服务未连接，请稍后重试' });

    cloud.ready = true;
    cloud.searchCloudMessages.mockRejectedValueOnce(new Error('offline'));
    search.ask('开黑');
    await clock.pass(500);
    expect(search.get().error).toBe('聊天记录搜索失败，请稍后重试');
  });
});
