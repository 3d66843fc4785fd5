// Friendships. Requests are made here and settled through the chat cloud, so both halves use these functions.
import { Refusal } from '../api.ts';
import type { User, World } from '../world.ts';
import { befriend } from './people.ts';

/**
 * Walks the first user's friend ids and stops at the first one that the other user also has, so no
 * overlap or an empty set gives false.
 */
const shareFriend = (one: User, other: User) => [...one.friends].some((id) => other.friends.has(id));
const shareGuild = (world: World, one: User, other: User) =>
  [...world.guilds.values()].some((guild) => guild.members.has(one.id) && guild.members.has(other.id));

/**
 * A block by the receiver overrides every privacy setting, so it is tested first. The three
 * settings are alternatives: one that is on and fits is enough, and with all three off nobody may
 * ask.
 */
function mayAsk(world: World, from: User, to: User): boolean {
  const { privacy } = to;
  if (to.blocked.has(from.id)) return false;
  if (privacy.add_friend_everyone) return true;
  if (privacy.add_friend_friends_of_friends && shareFriend(from, to)) return true;
  return privacy.add_friend_channel_members && shareGuild(world, from, to);
}

export function requestFriend(world: World, from: User, to: User): void {
  if (from === to) throw new Refusal('不能添加自己为好友');
  if (from.friends.has(to.id)) throw new Refusal('对方已经是你的好友');
  // The roles are swapped here: this looks for a request that `to` already sent to `from`, and
  // accepts it. Two people who ask each other thus become friends at once, without the privacy
  // check, because `to` has already asked.
  if (settleRequest(world, from, to, true)) return;
  if (!mayAsk(world, from, to)) throw new Refusal('对方不接受好友申请', { status: 403 });
  // Asking again while a request is pending does nothing: no second entry and no second event.
  if (world.friendRequests.some((one) => one.from === from.id && one.to === to.id)) return;
  world.friendRequests.push({ from: from.id, to: to.id, created_at: Date.now() });
  world.push.emit('friend-requests', { users: [from.id, to.id] });
}

/** Accepts or declines a request that `user` received; false if there is none. */
export function settleRequest(world: World, user: User, from: User, accept: boolean): boolean {
  const place = world.friendRequests.findIndex((one) => one.from === from.id && one.to === user.id);
  if (place < 0) return false;
  // The request goes whether it is accepted or declined, so the same request can't be settled
  // twice.
  world.friendRequests.splice(place, 1);
  const users = [user.id, from.id];
  if (accept) {
    befriend(user, from);
    world.push.emit('friends', { users });
  }
  world.push.emit('friend-requests', { users });
  return true;
}

export function unfriend(world: World, one: User, other: User): void {
  // Friendship is stored on both users, so both sides must be deleted together. If there was none,
  // no event goes out.
  if (!one.friends.delete(other.id)) return;
  other.friends.delete(one.id);
  world.push.emit('friends', { users: [one.id, other.id] });
}

/** The reason why `from` may not send `to` a direct message, if any. */
export function directMessageRefusal(from: User, to: User): string | undefined {
  if (from.blocked.has(to.id)) return '你已将对方拉黑，无法发送私信';
  if (to.blocked.has(from.id)) return '对方已拒绝接收你的消息';
  // Friends get through even when direct messages are turned off, but not past a block, since both
  // blocks are tested above.
  if (!from.friends.has(to.id) && !to.privacy.allow_direct_messages) return '对方只接收好友的私信';
}
