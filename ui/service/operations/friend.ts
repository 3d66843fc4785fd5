import { del, get, mutationOf, optionsOf, post, queryKeyOf } from '../operation.ts';
import type { FoundUser, Friend, UserSummary } from '../people/friend.ts';

export const getApiFriendBlacklist = get<UserSummary[]>()('/api/friend/blacklist');
export const getApiFriendBlacklistOptions = optionsOf(getApiFriendBlacklist);
export const getApiFriendBlacklistQueryKey = queryKeyOf(getApiFriendBlacklist);
export const postApiFriendBlacklist = post<unknown, unknown>()('/api/friend/blacklist');
export const deleteApiFriendBlacklistByUserId = del()('/api/friend/blacklist/{user_id}');
export const deleteApiFriendBlacklistByUserIdMutation = mutationOf(deleteApiFriendBlacklistByUserId);
export const postApiFriendCheck = post<{ results?: Record<string, boolean> } | null, { user_ids: number[] }>()(
  '/api/friend/check',
);
export const postApiFriendCheckMutation = mutationOf(postApiFriendCheck);
export const getApiFriendList = get<Friend[]>()('/api/friend/list');
export const getApiFriendListOptions = optionsOf(getApiFriendList);
export const getApiFriendListQueryKey = queryKeyOf(getApiFriendList);
export const postApiFriendRequest = post<unknown, { target_user_id: number } | { target_uid: number }>()(
  '/api/friend/request',
);
export const postApiFriendRequestMutation = mutationOf(postApiFriendRequest);
export const getApiFriendSearch = get<FoundUser | null | undefined, { uid: number }>()('/api/friend/search');
export const getApiFriendSearchOptions = optionsOf(getApiFriendSearch);
export const deleteApiFriendByUserId = del()('/api/friend/{user_id}');
