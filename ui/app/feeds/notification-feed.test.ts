// @vitest-environment happy-dom
import { afterEach, describe, expect, test, vi } from 'vitest';
import { type FakeClock, fakeClock } from '../../kit/fake-clock.ts';
import type { IMEvent, IMEventData, IMMessage } from '../../messaging/session/sdk.ts';
import { TYPES } from '../../messaging/session/sdk.ts';
import {
  DEFAULT_GUILD_NOTIFICATION_SETTINGS,
  publishGuildNotificationSettings,
} from '../../service/guild/guild-notifications.ts';
import { type NotificationFeedDeps, startNotificationFeed } from './notification-feed.ts';

const ME = '7';
const NOW = 1_700_000_000_000;
const settings = { guild_id: 'g/1', ...DEFAULT_GUILD_NOTIFICATION_SETTINGS };
const hall = { guildID: 'g/1', channelID: '5', channelName: '大厅', settings };

/**
 * Replaced by each start, so that the feed is stopped even when a test fails halfway.
 */
let end = () => {};
afterEach(() => end());

/**
 * Starts a feed on a fake clock with a fake session and tray. With ready set to false, the feed
 * waits until the test calls becomeReady.
 */
function start({ ready = true } = {}) {
  const clock: FakeClock = fakeClock(NOW);
  // Keyed by handler, not by event, because the feed registers two handlers for MESSAGE_RECEIVED
  // and both must be kept.
  const handlers = new Map<(data: never) => void, IMEvent>();
  let becomeReady = () => {};
  // Read at the time of each request, so a test can change the server's counts between events.
  const cloud = { unread: 0, requests: 0 };
  const im = {
    getLoginUser: () => ME,
    getConversationList: async () => ({ data: [{ conversationID: 'C2C1', unreadCount: cloud.unread }] }),
    getFriendApplicationList: async () => ({ data: { unreadCount: cloud.requests } }),
  };
  const tray = { newMessage: vi.fn(), friendRequest: vi.fn(), friendRequestsHandled: vi.fn(), unreadCount: vi.fn() };
  const session = {
    getIM: () => im,
    onIMReady: (listener: () => void) => {
      becomeReady = listener;
      if (ready) listener();
      return () => {};
    },
    onIMEvent: (event: IMEvent, handler: (data: never) => void) => {
      handlers.set(handler, event);
      return () => handlers.delete(handler);
    },
  } as unknown as NotificationFeedDeps['session'];
  // Must run before the return below, which copies becomeReady: by then it holds the feed's own
  // listener.
  end = startNotificationFeed({ session, tray, clock, loadChannelContexts: async () => new Map([['5', hall]]) });
  return {
    clock,
    cloud,
    tray,
    handlers,
    becomeReady,
    // Calls the handlers in the order of registration, so the unread reader notes a message before
    // the feed forwards it.
    tell<E extends IMEvent>(event: E, data: IMEventData<E>) {
      for (const [handler, heard] of handlers) if (heard === event) handler(data as never);
    },
  };
}

const message = (conversationID: string, more: object = {}) =>
  ({ conversationID, type: TYPES.MSG_TEXT, payload: { text: '你好' }, from: '1', nick: '阿飞', ...more }) as IMMessage;

describe('notification feed', () => {
  // The quiet period lasts 2000 ms from the start. At 1000 ms, a message from one second ago is
  // dated at the start and passes; one from five seconds ago lies 4000 ms before the start, beyond
  // the allowed 2000 ms, and is dropped. A message without a time is dropped as well.
  test('ignores old messages right after signing in', async () => {
    const { clock, cloud, tray, tell } = start();
    cloud.unread = 3;
    await clock.pass(1000);
    const secondsAgo = (seconds: number) => message('C2C1', { time: clock.now() / 1000 - seconds });
    tell('MESSAGE_RECEIVED', [secondsAgo(1), secondsAgo(5), message('C2C1')]);
    await clock.pass(0);
    expect([tray.newMessage.mock.calls.length, tray.unreadCount.mock.calls.length]).toEqual([1, 0]);
    // The clock is now at 2000 ms, where the quiet period has just ended: the same age of message
    // is reported, and the unread count reaches the tray for the first time.
    await clock.pass(1000);
    tell('MESSAGE_RECEIVED', [secondsAgo(5)]);
    await clock.pass(0);
    expect([tray.newMessage.mock.calls.length, tray.unreadCount.mock.calls]).toEqual([2, [[3]]]);
  });

  // The server counts 2 unread messages. One of the two received is a control message, noted
  // before the chat was ready, so the window is told 1.
  test('a control message that arrives before the chat is ready is not unread', async () => {
    const { clock, cloud, tell, becomeReady } = start({ ready: false });
    const told: unknown[] = [];
    addEventListener('im:unread-count-updated', ({ detail }) => told.push(detail));
    cloud.unread = 2;
    const control = { type: TYPES.MSG_CUSTOM, payload: { data: '{"msg_type":"room.updated"}' } };
    tell('MESSAGE_RECEIVED', [message('C2C1', control), message('C2C1')]);
    becomeReady();
    await clock.pass(0);
    expect(told).toEqual([1]);
  });

  // The first count of 2 falls into the quiet period and is only remembered. Then 3 is more than 2
  // and notifies, 1 doesn't, 2 is more than 1 and notifies again, and 0 reports the requests as
  // handled.
  test('notifies once for each increase in friend requests, and when none is left', async () => {
    const { clock, cloud, tray, tell } = start();
    const told: unknown[] = [];
    addEventListener('im:friend-request-count-updated', ({ detail }) => told.push(detail));
    const { friendRequest, friendRequestsHandled } = tray;
    const calls: number[][] = [];
    for (const requests of [2, 3, 1, 2, 0]) {
      cloud.requests = requests;
      // In the first round this makes the request sent at the start stale. That one read 0, which
      // is why no 0 comes first in the told counts.
      tell('FRIEND_APPLICATION_LIST_UPDATED', undefined);
      await clock.pass(2000);
      calls.push([friendRequest, friendRequestsHandled].map(({ mock }) => mock.calls.length));
    }
    expect(told).toEqual([2, 3, 1, 2, 0]);
    expect(calls).toEqual([
      [0, 0],
      [1, 0],
      [1, 0],
      [2, 0],
      [2, 1],
    ]);
  });

  test('a notification has the sender, the text and the click target', async () => {
    const { clock, tray, tell } = start();
    // Ends the quiet period, in which these messages without a time would be dropped, and lets the
    // channel contexts load.
    await clock.pass(2000);
    // Clears the mock first, so that a message without a notification gives undefined and not the
    // previous notice. The feed calls the tray synchronously, so the clock needn't advance.
    const noticeOf = (conversationID: string, more?: object) => {
      tray.newMessage.mockClear();
      tell('MESSAGE_RECEIVED', [message(conversationID, more)]);
      return tray.newMessage.mock.lastCall?.[0];
    };
    const avatar = '/images/default-avatar.png';
    expect(noticeOf('C2C1')).toEqual({ conversationID: 'C2C1', userID: '1', name: '阿飞', avatar, text: '你好' });
    // Only the escaped asterisk loses its backslash; the bare one stays as it is.
    expect(noticeOf('C2C1', { payload: { text: '长\\*宽*高' } }).text).toBe('长*宽*高');
    // Channel 5 is in the loaded contexts, which supply the name and the guild. The slash in the
    // guild id is encoded in the path.
    expect(noticeOf('GROUPch_5', { type: TYPES.MSG_IMAGE })).toEqual({
      conversationID: 'GROUPch_5',
      userID: '1',
      name: '大厅',
      avatar,
      text: '阿飞: [图片]',
      targetType: 'channel',
      targetUrl: '/channels/g%2F1/5',
    });
    // Channel 6 has no context, so the notice has the general name and nothing to open.
    expect(noticeOf('GROUPch_6')).toMatchObject({ name: '服务器频道', targetUrl: undefined });
    const data = JSON.stringify({ msg_type: 'system.notification', title: '欢迎', content: '你好', image_url: 'a' });
    expect(
      noticeOf('C2Cadministrator', { from: 'administrator', type: TYPES.MSG_CUSTOM, payload: { data } }),
    ).toMatchObject({ name: '系统通知', avatar: '/images/chat/icons/icon-system-message.svg', text: '欢迎' });

    const controls = ['{"msg_type":"voice.stage_state"}', '{"businessID":"group_create"}'].map((control) => ({
      type: TYPES.MSG_CUSTOM,
      payload: { data: control },
    }));
    // Sent to the known channel 5, where an ordinary message does notify, so the silence comes
    // from the sender or the type.
    for (const silent of [{ from: ME }, { type: TYPES.MSG_GRP_TIP }, ...controls]) {
      expect(noticeOf('GROUPch_5', silent)).toBeUndefined();
    }
    expect(noticeOf('GROUProom_1')).toBeUndefined();
  });

  test('saved guild notification settings apply at once, even while the channels are loading', async () => {
    const { clock, tray, tell } = start();
    // Published before the channel contexts have resolved. The loaded context still has the old
    // settings, and the saved ones must win.
    publishGuildNotificationSettings({ ...settings, notification_level: 'none' });
    await clock.pass(2000);
    tell('MESSAGE_RECEIVED', [message('GROUPch_5'), message('GROUPch_6')]);
    // Channel 6 has no context and so no settings to silence it.
    expect(tray.newMessage.mock.calls).toMatchObject([[{ conversationID: 'GROUPch_6' }]]);
  });

  test('stopping removes all listeners and timers', () => {
    const { clock, handlers } = start();
    // The cleanup after the test calls it again, so stopping twice must do no harm.
    end();
    expect([handlers.size, clock.waiting]).toEqual([0, 0]);
  });
});
