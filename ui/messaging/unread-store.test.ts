// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import { fakeClock } from '../kit/fake-clock.ts';
import { createStore } from '../kit/store.ts';
import type { IMSession } from './session/im-session.ts';
import { TYPES } from './session/sdk.ts';
import { createIMUnreadStore, getDirectUnreadCount, sumUnreadForChannels } from './unread-store.ts';

function setUp() {
  const clock = fakeClock();
  const readiness = createStore(false);
  const handlers = new Map<string, (data: unknown) => void>();
  const cloud = { user: '7', list: [] as { conversationID: string; unreadCount?: unknown }[] };
  const getConversationList = vi.fn(async () => ({ data: { conversationList: cloud.list } }));
  const session = {
    readiness,
    isIMReady: readiness.get,
    getIM: () => ({ getLoginUser: () => cloud.user, getConversationList }),
    onIMEvent(event: string, handler: (data: unknown) => void) {
      handlers.set(event, handler);
      return () => handlers.delete(event);
    },
  };
  const store = createIMUnreadStore(session as unknown as IMSession, clock);
  const receive = (...messages: object[]) => {
    const usual = { conversationID: 'GROUPch_1', from: '8', flow: 'in', type: TYPES.MSG_TEXT };
    handlers.get('MESSAGE_RECEIVED')?.(messages.map((message) => ({ ...usual, ...message })));
  };
  const counts = () => Object.fromEntries(store.get());
  return { clock, readiness, handlers, cloud, getConversationList, store, receive, counts };
}

describe('unread counts', () => {
  test('a channel shows the greater of the SDK’s and the local count, until it is opened', async () => {
    const { clock, readiness, cloud, getConversationList, store, receive, counts } = setUp();
    cloud.list = [
      { conversationID: 'GROUPch_1', unreadCount: 2 },
      { conversationID: 'C2C8', unreadCount: '3' },
      { conversationID: 'C2C9', unreadCount: -1 },
    ];
    store.subscribe(vi.fn());
    expect(getConversationList).not.toHaveBeenCalled();
    readiness.set(true);
    await clock.pass(0);
    expect(counts()).toEqual({ GROUPch_1: 2, C2C8: 3 });

    const ignored = [{ from: '7' }, { flow: 'out' }, { type: TYPES.MSG_GRP_TIP }, { conversationID: 'GROUProom' }];
    receive({}, {}, {}, ...ignored);
    receive({}, {});
    expect(counts()).toEqual({ GROUPch_1: 5, C2C8: 3 });
    expect(sumUnreadForChannels(store.get(), ['1', '2'])).toBe(5);

    const closeFirst = store.activateIMConversation('GROUPch_1');
    const closeSecond = store.activateIMConversation('GROUPch_1');
    closeFirst();
    closeFirst();
    receive({});
    expect(counts().GROUPch_1).toBe(2);
    closeSecond();
    receive({}, {}, {});
    expect(counts().GROUPch_1).toBe(3);
  });

  test('a burst of events reads the list once, only changes notify, and nothing runs without subscribers', async () => {
    const { clock, readiness, handlers, getConversationList, store } = setUp();
    readiness.set(true);
    const changed = vi.fn();
    const leave = store.subscribe(changed);
    for (let i = 0; i < 5; i += 1) {
      await clock.pass(100);
      handlers.get('CONVERSATION_LIST_UPDATED')?.(undefined);
    }
    await clock.pass(120);
    expect(getConversationList).toHaveBeenCalledTimes(2);
    expect(changed).not.toHaveBeenCalled();
    handlers.get('CONVERSATION_LIST_UPDATED')?.(undefined);
    leave();
    expect([clock.waiting, handlers.size]).toEqual([0, 0]);
  });

  test('the counts of another account are dropped', async () => {
    const { clock, readiness, cloud, store, receive, counts } = setUp();
    readiness.set(true);
    store.subscribe(vi.fn())();
    const leave = store.subscribe(vi.fn());
    receive({});
    expect(counts()).toEqual({ GROUPch_1: 1 });
    leave();
    cloud.user = '9';
    store.subscribe(vi.fn());
    await clock.pass(0);
    expect(counts()).toEqual({});
  });

  test('the tray counts direct conversations, in either response format', () => {
    const list = [
      { conversationID: 'C2C8', unreadCount: 2 },
      { conversationID: 'C2Cadministrator', unreadCount: 1 },
      { conversationID: 'GROUPch_1', unreadCount: 9 },
    ];
    expect(getDirectUnreadCount({ data: list })).toBe(3);
    expect(getDirectUnreadCount({ data: { conversationList: list } })).toBe(3);
  });

  test('control messages, group tips and voice broadcasts, which the SDK counts, are not unread', async () => {
    const { clock, readiness, cloud, store, receive, counts } = setUp();
    readiness.set(true);
    store.subscribe(vi.fn());
    const control = { type: TYPES.MSG_CUSTOM, payload: { data: '{"msg_type":"voice.stage_state"}' } };
    const countsAfter = async (unreadCount: number, ...messages: object[]) => {
      cloud.list = ['GROUProom', 'GROUPgv_3'].map((conversationID) => ({ conversationID, unreadCount }));
      receive(control, ...messages.map((message) => ({ ...message, conversationID: 'GROUProom' })));
      await clock.pass(120);
      return counts();
    };
    expect(await countsAfter(4, control, {}, control, { type: TYPES.MSG_GRP_TIP })).toEqual({ GROUProom: 1 });
    expect(await countsAfter(0)).toEqual({});
    const uncounted = [{ _isExcludedFromUnreadCount: true }, { _onlineOnlyFlag: true }];
    expect(await countsAfter(1, {}, ...uncounted.map((flag) => ({ ...control, ...flag })))).toEqual({ GROUProom: 1 });
  });
});
