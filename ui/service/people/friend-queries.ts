/** The signed-in user's friends, as all screens of a window share them. */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { recordsOf } from '../../kit/record.ts';
import { answerOf } from '../client.ts';
import { getApiFriendListOptions, getApiFriendListQueryKey, postApiFriendCheck } from '../operations/friend.ts';
import { refreshQueries } from '../query-client.ts';

export const friendsQuery = { ...getApiFriendListOptions(), staleTime: 30_000, meta: { silent: true } };

/** `const { data: friends } = useFriends();` */
export const useFriends = () => useQuery({ ...friendsQuery, select: (answer) => recordsOf(answer.data) });

const friendshipKey = (userId?: number) => ['friendship', ...(userId ? [userId] : [])];

/** Whether a user is a friend. */
export const friendshipQuery = (userId: number) =>
  queryOptions({
    queryKey: friendshipKey(userId),
    queryFn: async () => {
      const answer = await answerOf(postApiFriendCheck({ body: { user_ids: [userId] } }));
      return answer?.results?.[userId] === true;
    },
    meta: { silent: true },
  });

/** Call after adding or removing a friend. Never rejects. */
export const refreshFriends = (): Promise<void> => refreshQueries(getApiFriendListQueryKey(), friendshipKey());
