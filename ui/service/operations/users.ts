/*
 * Declares the operations for avatar frames and for the user's presence, which consists of an
 * activity and a status under separate paths. Setting either one is a PUT; only the activity can
 * be deleted.
 */
import { del, get, post, put } from '../operation.ts';
import type { AvatarFrame } from '../people/avatar-frames.ts';
import type { PresenceActivity, PresenceStatus } from '../people/presence.ts';

/**
 * `AvatarFrameCache` splits its ids so that no call carries more than 100.
 */
export const getApiUsersAvatarFrames = get<AvatarFrame[], { user_ids: number[] }>()('/api/users/avatar-frames', {
  open: true,
});
export const postApiUsersPresence = post()('/api/users/presence');
export const getApiUsersPresenceActivity = get()('/api/users/presence/activity');
export const putApiUsersPresenceActivity = put<unknown, PresenceActivity>()('/api/users/presence/activity');
export const deleteApiUsersPresenceActivity = del()('/api/users/presence/activity');
/**
 * Reads give an optional plain string, while writes accept only a `PresenceStatus`.
 */
export const getApiUsersPresenceStatus = get<{ status?: string }>()('/api/users/presence/status');
export const putApiUsersPresenceStatus = put<unknown, { status: PresenceStatus }>()('/api/users/presence/status');
