// Unread counts per conversation. Messages for a closed guild channel are also counted locally, since the chat cloud
// doesn't persist counts for those groups.
import { useCallback } from 'react';
import { disposables } from '../kit/disposables.ts';
import { type Clock, systemClock, Turns } from '../kit/flow.ts';
import { createStore, type Observable, useStore, whileObserved } from '../kit/store.ts';
import { isControlMessage } from './formats/control-message.ts';
import { channelOfConversation, getChannelConversationId, peerOfConversation } from './formats/conversation-id.ts';
import { imSession } from './session/im.ts';
import type { IMSession } from './session/im-session.ts';
import { type Conversation, type IMMessage, TYPES } from './session/sdk.ts';
import { conversationsOf, createUnreadReader, unreadOf } from './unread-reader.ts';

/** Unread counts by conversation id; zero counts are omitted. */
type UnreadMap = ReadonlyMap<string, number>;

const sum = (counts: number[]) => counts.reduce((total, count) => total + count, 0);

/** The tray's count: direct messages and system notices, no channels. */
export const getDirectUnreadCount = (answer: { data: unknown }): number =>
  sum(
    conversationsOf(answer)
      .filter(({ conversationID }) => peerOfConversation(conversationID) !== undefined)
      .map(unreadOf),
  );

/** The title bar's count: every conversation that isn't muted. */
export const getTotalUnreadCount = (conversations: Conversation[]): number =>
  sum(
    conversations
      .filter(({ messageRemindType: type }) => !type || type === TYPES.MSG_REMIND_ACPT_AND_NOTE)
      .map(unreadOf),
  );

export const sumUnreadForChannels = (unread: UnreadMap, channelIds: readonly string[]): number =>
  sum(channelIds.map((id) => unread.get(getChannelConversationId(id)) ?? 0));

interface IMUnreadStore extends Observable<UnreadMap> {
  /** Keeps a channel's conversation marked as read until the returned function is called. */
  activateIMConversation(conversationId: string): () => void;
}

const sameCounts = (a: UnreadMap, b: UnreadMap) =>
  a.size === b.size && [...a].every(([id, count]) => b.get(id) === count);

/** Listens to the session only while it has subscribers. */
export function createIMUnreadStore(session: IMSession, clock: Clock = systemClock): IMUnreadStore {
  const unread = createStore<UnreadMap>(new Map());
  const openViews = new Map<string, number>();
  let atCloud: UnreadMap = new Map();
  let counted: UnreadMap = new Map();
  const reader = createUnreadReader();
  let account = '';

  function merge() {
    const next = new Map(atCloud);
    for (const [id, count] of counted) next.set(id, Math.max(count, next.get(id) ?? 0));
    if (!sameCounts(next, unread.get())) unread.set(next);
  }

  function count(messages: IMMessage[]) {
    const me = session.getIM()?.getLoginUser();
    const next = new Map(counted);
    for (const message of messages) {
      const { conversationID: id, flow, from, fromAccount } = message;
      const counts =
        channelOfConversation(id) !== undefined &&
        !openViews.has(id) &&
        flow !== 'out' &&
        (from || fromAccount) !== me &&
        !isControlMessage(message);
      if (counts) next.set(id, (next.get(id) ?? 0) + 1);
    }
    counted = next;
    merge();
  }

  function watch() {
    const watching = disposables();
    const turns = new Turns();
    let cancelRefresh = () => {};
    watching.add(() => turns.end());
    watching.add(() => cancelRefresh());

    const refresh = async () => {
      const turn = turns.next();
      try {
        const im = session.getIM();
        const conversations = im && (await reader.read(im));
        if (!conversations || turn.stale) return;
        const counts = conversations.map((one) => [one.conversationID.trim(), unreadOf(one)] as const);
        atCloud = new Map(counts.filter(([id]) => id !== ''));
        merge();
      } catch (error) {
        console.warn('[IMUnread] 获取会话未读数失败:', error);
      }
    };
    const refreshSoon = () => {
      cancelRefresh();
      cancelRefresh = clock.after(120, refresh);
    };
    const begin = () => {
      if (!session.isIMReady()) return;
      const user = session.getIM()?.getLoginUser() ?? '';
      if (account && user !== account) {
        atCloud = new Map();
        counted = new Map();
        merge();
      }
      account = user;
      refresh();
    };

    watching.add(session.onIMEvent('CONVERSATION_LIST_UPDATED', refreshSoon));
    watching.add(session.onIMEvent('TOTAL_UNREAD_MESSAGE_COUNT_UPDATED', refreshSoon));
    watching.add(
      session.onIMEvent('MESSAGE_RECEIVED', (messages) => {
        reader.note(messages);
        count(messages);
        refreshSoon();
      }),
    );
    watching.add(session.readiness.subscribe(begin));
    begin();
    return watching.dispose;
  }

  return {
    ...whileObserved(unread, watch),

    activateIMConversation(conversationId) {
      const id = conversationId.trim();
      if (channelOfConversation(id) === undefined) return () => {};
      openViews.set(id, (openViews.get(id) ?? 0) + 1);
      counted = new Map([...counted].filter(([other]) => other !== id));
      merge();
      let isOpen = true;
      return () => {
        if (!isOpen) return;
        isOpen = false;
        const left = (openViews.get(id) ?? 1) - 1;
        if (left > 0) openViews.set(id, left);
        else openViews.delete(id);
      };
    },
  };
}

const imUnread = createIMUnreadStore(imSession);
export const { activateIMConversation } = imUnread;

export const useIMUnreadConversations = (): { unreadByConversation: UnreadMap } => ({
  unreadByConversation: useStore(imUnread),
});

/** Re-renders only when the sum changes; keep `channelIds` stable between renders. */
export const useUnreadForChannels = (channelIds: readonly string[]): number =>
  useStore(
    imUnread,
    useCallback((unread: UnreadMap) => sumUnreadForChannels(unread, channelIds), [channelIds]),
  );
