// Referrals: records each user's inviter.
import { Refusal } from '../api.ts';
import type { User, World } from '../world.ts';

export function redeemInvite(world: World, user: User, code: string): void {
  if (user.invited_by) throw new Refusal('你已绑定过邀请人');
  // Stored codes are in upper case, so converting the input lets people type it in either case.
  const inviter = [...world.users.values()].find((one) => one.invite_code === code.toUpperCase());
  if (!inviter) throw new Refusal('邀请码不存在');
  if (inviter === user) throw new Refusal('不能绑定自己的邀请码');
  // Once A has redeemed B's code, B can't redeem A's.
  if (inviter.invited_by?.user_id === user.id) throw new Refusal('不能与对方互相绑定');
  user.invited_by = { user_id: inviter.id, at: Date.now() };
}
