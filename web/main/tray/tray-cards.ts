// The pop-up's cards: one per conversation with new messages, the latest first.
import type { NewMessageNotice, TrayCard, TrayNotificationPayload } from '../../../bridge/payloads.ts';

const MOST = 5;
const TEXT_LENGTH = 200;

/**
 * Returns a new list and leaves the given one unchanged. A sixth conversation pushes out the
 * oldest card along with its count, so that conversation would start again at 1.
 */
export function addNotice(cards: TrayCard[], { conversationID: key, ...notice }: NewMessageNotice): TrayCard[] {
  const unread = (cards.find((card) => card.key === key)?.unread ?? 0) + 1;
  const card: TrayCard = { ...notice, key, type: 'message', text: notice.text.slice(0, TEXT_LENGTH), unread };
  return [card, ...cards.filter((other) => other.key !== key)].slice(0, MOST);
}

export function payloadOf(cards: TrayCard[], friendRequestUnread: number): TrayNotificationPayload {
  // Two cards with 2 and 3 unread messages and one friend request make 6.
  const total = cards.reduce((sum, { unread }) => sum + unread, friendRequestUnread);
  return { title: `新消息 (${total})`, cards, friendRequestUnread };
}
