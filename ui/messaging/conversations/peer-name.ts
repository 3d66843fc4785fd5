/*
 * Finds the name to show for the other side of a direct chat. Sources already at hand are tried
 * first: the fixed system name, the friends list, then the loaded conversations. Only if they all
 * fail is the chat cloud asked, and a generic label stands in until it answers.
 */
import { useQuery } from '@tanstack/react-query';
import { useCallback } from 'react';
import { useStore } from '../../kit/store.ts';
import { useFriends } from '../../service/people/friend-queries.ts';
import { getDirectConversationId } from '../formats/conversation-id.ts';
import { isSystemMessageAccount, SYSTEM_MESSAGE_NAME } from '../formats/system-notice.ts';
import { getIM, imSession } from '../session/im.ts';
import { type ConversationList, conversationList } from './conversation-list.ts';

/** A stranger's name at the chat cloud, or null. `getConversationProfile` would add an empty conversation to the list. */
const lookUp = async (userId: string): Promise<string | null> =>
  (await getIM()?.getUserProfile({ userIDList: [userId] }))?.data[0]?.nick || null;

/** A conversation's title, from the first source that has the peer's name. */
export function usePeerName(userId = ''): string {
  const ready = useStore(imSession.readiness);
  const { data: friends, isPending } = useFriends();
  const conversationId = getDirectConversationId(userId);
  const talkedWith = useStore(
    conversationList,
    useCallback(
      ({ conversations }: ConversationList) =>
        conversations?.find((one) => one.conversationID === conversationId)?.userProfile?.nick,
      [conversationId],
    ),
  );
  // Ids are compared as strings, since strict equality between a number and `userId` would fail.
  const friend = friends?.find(({ user_id }) => String(user_id) === userId);
  // `||` rather than `??` lets an empty remark fall through to the nickname.
  const known = isSystemMessageAccount(userId) ? SYSTEM_MESSAGE_NAME : friend?.remark || friend?.nickname || talkedWith;
  const stranger = useQuery({
    queryKey: ['chat-name', userId],
    queryFn: () => lookUp(userId),
    enabled: ready && !isPending && userId !== '' && !known,
    retry: false,
    meta: { silent: true },
  });
  return known || stranger.data || '用户';
}
