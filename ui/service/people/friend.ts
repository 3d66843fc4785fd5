// User records from the service's lists, and the profile that user cards show.
import { activityIconUrl, avatarUrl } from '../pictures/cdn-url.ts';
import { type PresenceActivity, parseMemberActivity } from './presence.ts';

export interface UserSummary {
  user_id: number;
  /** The public number, shown after "UID: ". */
  uid?: number;
  nickname?: string;
  avatar?: string;
  cover?: string;
  bio?: string;
  /** Anything but "male" and "female" is unknown. */
  gender?: string;
  ip_location?: string;
  activity?: PresenceActivity | null;
}

export interface Friend extends UserSummary {
  /** The service's display name for the friend; the user's private note is a separate record. */
  remark?: string;
  online?: boolean;
}

/** The result of a search by UID. */
export interface FoundUser {
  id: number;
  uid?: number;
  nickname?: string;
  avatar?: string;
}

/** The signed-in user's private note about another user. */
export interface UserNote {
  target_user_id: number;
  note?: string | null;
}

/** The data for the pop-up card and the profile dialog of a friend, a member or a message's sender. */
export interface UserCardProfile {
  id: string;
  uid?: string | number;
  name: string;
  /** A URL or an object key. */
  avatar?: string;
  cover?: string;
  bio?: string;
  /** The name of the activity. */
  playing?: string;
  activityType?: PresenceActivity['type'];
  gameIcon?: string;
  gamePlayTime?: string;
  ipLocation?: string;
  /** The private note, if the caller has it. */
  note?: string;
}

/**
 * Where private notes are loaded, the note takes precedence over the remark: `friendName(friend, resolveUserNote(notes,
 * friend.user_id, friend.remark))`
 */
export const friendName = (friend: Friend, note = friend.remark): string =>
  note || friend.nickname || String(friend.user_id ?? '');

/** `<UserPopupCard friend={friendCard(friend)} … />` */
export function friendCard(friend: Friend, note?: string): UserCardProfile {
  const activity = parseMemberActivity(friend.activity);
  return {
    id: String(friend.user_id),
    uid: friend.uid,
    name: friendName(friend, note),
    avatar: avatarUrl(friend.avatar),
    cover: friend.cover,
    playing: activity?.name,
    activityType: activity?.type,
    gameIcon: activityIconUrl(activity?.icon),
    gamePlayTime: activity?.detail,
    ipLocation: friend.ip_location,
    note,
  };
}
