// People as every list of the service gives them, and as their cards show them.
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
  /** What the service keeps as the friend's name; the user's private note is another record. */
  remark?: string;
  online?: boolean;
}

/** Who has the public number that somebody looked for. */
export interface FoundUser {
  id: number;
  uid?: number;
  nickname?: string;
  avatar?: string;
}

/** What the signed-in user has written on somebody, for no one else to see. */
export interface UserNote {
  target_user_id: number;
  note?: string | null;
}

/** What the small card and the profile dialog show of somebody: a friend, a member, the sender of a message. */
export interface UserCardProfile {
  id: string;
  uid?: string | number;
  name: string;
  /** An address, or an object key. */
  avatar?: string;
  cover?: string;
  bio?: string;
  /** The name of the activity. */
  playing?: string;
  activityType?: PresenceActivity['type'];
  gameIcon?: string;
  gamePlayTime?: string;
  ipLocation?: string;
  /** The private note, as far as the caller knows it. */
  note?: string;
}

/**
 * Where private notes are loaded, the note goes before the remark:
 * `friendName(friend, resolveUserNote(notes, friend.user_id, friend.remark))`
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
