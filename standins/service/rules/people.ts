// Users as others see them.
import { Refusal } from '../api.ts';
import { picture } from '../art/picture.ts';
import { whole } from '../fields.ts';
import type { User, World } from '../world.ts';
import { balanceOf } from './energy.ts';

/**
 * Fills in a complete user around the given fields, which come last and replace any default. The
 * `uid` and the invite code derive from the id: id 1 gives 880001 and 48271, which is "118v" in
 * base 36 and so 00118V. The code must be in upper case because `redeemInvite` compares it with
 * upper-case input. An id already in use replaces that user in the world.
 */
export function addUser(world: World, given: Partial<User> & { nickname: string }): User {
  const id = given.id ?? world.nextId();
  const user: User = {
    id,
    uid: 880_000 + id,
    avatar: picture.avatar(id, given.gender),
    cover: '',
    avatar_frame: '',
    bio: '',
    gender: 'unknown',
    ip_location: '上海',
    phone: '',
    password: '',
    wechat: '',
    real_name_verified: false,
    university_id: null,
    university_name: '',
    university_verified: false,
    university_verification_status: 'unverified',
    status: 'online',
    seen_at: 0,
    activity: null,
    friends: new Set(),
    blocked: new Set(),
    notes: new Map(),
    privacy: {
      show_activity_status: true,
      allow_direct_messages: true,
      add_friend_everyone: true,
      add_friend_friends_of_friends: false,
      add_friend_channel_members: false,
    },
    invite_code: ((id * 48_271) % 36 ** 6).toString(36).padStart(6, '0').toUpperCase(),
    invited_by: null,
    ledger: [],
    balance: 0,
    tasks_done: new Set(),
    accelerator_seconds: 7200,
    deletion_at: null,
    token_seconds: 7200,
    ...given,
  };
  world.users.set(id, user);
  return user;
}

/** The user with this id; throws a `Refusal` if there is none. */
export function userAt(world: World, id: unknown): User {
  // If `whole` yields null or undefined, id 0 is looked up instead, which ends in the same 404 as
  // long as no user has that id.
  const user = world.users.get(whole(id) ?? 0);
  if (!user) throw new Refusal('用户不存在', { status: 404 });
  return user;
}

/** Looks up a seeded user by nickname. */
export function named(world: World, nickname: string): User {
  // Throws a plain error rather than a `Refusal`, unlike the other lookups here. If several users
  // share the nickname, the one added first is returned.
  for (const user of world.users.values()) if (user.nickname === nickname) return user;
  throw new Error(`Nobody is called ${nickname}`);
}

/** The signed-in user's own record. */
export function currentUser(user: User) {
  // The password and the WeChat binding leave only as yes or no. The phone number loses its fourth
  // to seventh digits, so 12345678901 becomes 123****8901.
  const { id, uid, nickname, avatar, cover, bio, gender, phone, real_name_verified } = user;
  const { university_id, university_name, university_verified, university_verification_status } = user;
  return {
    id,
    uid,
    nickname,
    avatar,
    cover,
    bio,
    gender,
    phone: phone.replace(/^(\d{3})\d{4}/, '$1****'),
    has_password: user.password !== '',
    wechat_bound: user.wechat !== '',
    real_name_verified,
    university_id,
    university_name,
    university_verified,
    university_verification_status,
    points: balanceOf(user),
  };
}

/** "online", "away" or "offline": an invisible user appears offline to others. */
export const presenceOf = (world: World, user: User): string => (world.isOnline(user) ? user.status : 'offline');

/** The fields that every list of people shares. */
export function summaryOf(world: World, user: User) {
  const { id: user_id, uid, nickname, avatar, cover, bio, gender, ip_location } = user;
  // Null both for someone offline and for someone who hides their activity, so the two look the
  // same in this field.
  const activity = world.isOnline(user) && user.privacy.show_activity_status ? user.activity : null;
  return { user_id, uid, nickname, avatar, cover, bio, gender, ip_location, activity };
}

/**
 * Writes both sides, as `unfriend` expects. Repeating it changes nothing because the ids are in
 * sets. It emits no event; that is left to the caller.
 */
export function befriend(one: User, other: User): void {
  one.friends.add(other.id);
  other.friends.add(one.id);
}

/** A user by id, phone or nickname. */
export function userKnownAs(world: World, value: unknown): User {
  const name = String(value);
  // Compares all three fields as text in a single pass, so the first user to match by any of them
  // wins. An id has no priority over another user's all-digit nickname.
  const found = [...world.users.values()].find((user) => [String(user.id), user.phone, user.nickname].includes(name));
  if (!found) throw new Refusal(`没有这个用户: ${name}`, { status: 404 });
  return found;
}
