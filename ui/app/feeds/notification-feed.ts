// Forwards chat events to the tray and the title bar.
import type { Bridge } from '../../../bridge/channels.ts';
import { debug } from '../../kit/debug.ts';
import { disposables } from '../../kit/disposables.ts';
import { type Clock, systemClock, Turns, throttle } from '../../kit/flow.ts';
import { channelOfConversation } from '../../messaging/formats/conversation-id.ts';
import type { IMSession } from '../../messaging/session/im-session.ts';
import type { IMMessage } from '../../messaging/session/sdk.ts';
import { createUnreadReader } from '../../messaging/unread-reader.ts';
import { getDirectUnreadCount, getTotalUnreadCount } from '../../messaging/unread-store.ts';
import {
  GUILD_NOTIFICATION_SETTINGS_UPDATED,
  type GuildNotificationSettings,
  shouldNotifyGuildMessage,
} from '../../service/guild/guild-notifications.ts';
import { tellWindow } from '../../service/window/window-events.ts';
import type { ChannelContexts } from './channel-contexts.ts';
import { newMessageNotice } from './new-message-notice.ts';

/** Quiet period after signing in, while the chat SDK replays old events. */
const QUIET_MS = 2000;
/** Throttle interval for reading the unread counts. */
const COUNT_PAUSE_MS = 250;

export interface NotificationFeedDeps {
  session: Pick<IMSession, 'getIM' | 'onIMReady' | 'onIMEvent'>;
  /** Missing outside the desktop shell. */
  tray: Bridge['notification'] | undefined;
  loadChannelContexts: () => Promise<ChannelContexts>;
  clock?: Clock;
}

/** In epoch milliseconds; NaN when the message has no time. */
function timeOf({ time, clientTime, serverTime }: IMMessage & { clientTime?: number; serverTime?: number }): number {
  const value = Number(time || clientTime || serverTime || Number.NaN);
  return value > 10_000_000_000 ? value : value * 1000;
}

/** Starts once the chat is ready; returns a function that stops the feed. */
export function startNotificationFeed(deps: NotificationFeedDeps): () => void {
  const { session, tray, loadChannelContexts, clock = systemClock } = deps;
  const owned = disposables();
  const [countTurns, requestTurns] = [new Turns(), new Turns()];
  owned.add(() => countTurns.end());
  owned.add(() => requestTurns.end());
  let contexts: ChannelContexts = new Map();
  /** Settings saved since the channels were requested, by guild id. */
  const savedSettings = new Map<string, GuildNotificationSettings>();
  let requests = 0;
  let readyAt = clock.now();
  const isQuiet = () => clock.now() < readyAt + QUIET_MS;

  /** Failures are only logged: the next event brings the counts up to date. */
  const attempt = async (work: () => Promise<void>, failure: string) => {
    try {
      await work();
    } catch (error) {
      debug(failure, error);
    }
  };

  const reader = createUnreadReader();
  // Summed from the conversation list: the SDK's total includes voice broadcasts and other control messages.
  const tellUnread = () =>
    attempt(async () => {
      const turn = countTurns.next();
      const im = session.getIM();
      const conversations = im && (await reader.read(im));
      if (!conversations || turn.stale) return;
      tellWindow('im:unread-count-updated', getTotalUnreadCount(conversations));
      if (!isQuiet()) tray?.unreadCount(getDirectUnreadCount({ data: conversations }));
    }, '[IMNotificationBridge] 获取未读总数失败:');
  const refreshUnread = throttle(COUNT_PAUSE_MS, tellUnread, clock);
  owned.add(refreshUnread.cancel);

  const refreshRequests = () =>
    attempt(async () => {
      const turn = requestTurns.next();
      const answer = await session.getIM()?.getFriendApplicationList();
      if (!answer || turn.stale) return;
      const { unreadCount, friendApplicationList } = answer.data;
      const count = Math.max(0, Math.trunc(unreadCount ?? friendApplicationList?.length ?? 0));
      tellWindow('im:friend-request-count-updated', count);
      if (count === 0) tray?.friendRequestsHandled();
      else if (!isQuiet() && count > requests) tray?.friendRequest();
      requests = count;
    }, '[IMNotificationBridge] 获取好友请求失败:');

  function tellMessages(messages: IMMessage[]) {
    const me = session.getIM()?.getLoginUser() ?? '';
    for (const message of messages) {
      if (isQuiet() && !(timeOf(message) >= readyAt - QUIET_MS)) continue;
      const context = contexts.get(channelOfConversation(message.conversationID) ?? '');
      const settings = context && (savedSettings.get(context.guildID) ?? context.settings);
      if (settings && !shouldNotifyGuildMessage(message, me, settings)) continue;
      const notice = newMessageNotice(message, me, context);
      if (notice) tray?.newMessage(notice);
    }
    refreshUnread();
  }

  function begin() {
    readyAt = clock.now();
    owned.add(session.onIMEvent('TOTAL_UNREAD_MESSAGE_COUNT_UPDATED', refreshUnread));
    owned.add(session.onIMEvent('MESSAGE_RECEIVED', tellMessages));
    owned.add(session.onIMEvent('FRIEND_APPLICATION_LIST_UPDATED', refreshRequests));
    owned.listen(window, GUILD_NOTIFICATION_SETTINGS_UPDATED, ({ detail: saved }) => {
      if (saved) savedSettings.set(String(saved.guild_id), saved);
    });
    refreshUnread();
    void refreshRequests();
    void attempt(async () => {
      contexts = await loadChannelContexts();
    }, '[IMNotificationBridge] 加载服务器列表失败:');
  }

  owned.add(session.onIMEvent('NET_STATE_CHANGE', ({ code }) => tellWindow('im:net-state-change', code)));
  // The SDK receives and counts messages while it is still signing in.
  owned.add(session.onIMEvent('MESSAGE_RECEIVED', reader.note));
  owned.add(session.onIMReady(begin));
  return owned.dispose;
}
