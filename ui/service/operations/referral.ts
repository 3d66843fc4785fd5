/*
 * Declares the operations of the invite programme: redeeming somebody's code, and reading the
 * user's own status. The status nests the reward rules and the list of invitees. Redeeming also
 * has a mutation form and the status has query options, each derived from the plain operation.
 */
import { get, mutationOf, optionsOf, post } from '../operation.ts';

/** Invite rewards; missing fields use the defaults. */
export interface RewardRules {
  first_reward?: number;
  /**
   * The list may be null, and an entry may lack `days` or `points`, so both levels need a
   * fallback.
   */
  retention_rewards?: { days?: number; points?: number }[] | null;
  milestone_rewards?: { count?: number; points?: number }[] | null;
  /** The progress restarts after this many invitees. */
  cycle_size?: number;
}

export interface Invitee {
  user_id: number;
  nickname?: string;
  avatar?: string;
  invited_at?: string;
  completed?: boolean;
  contribution_points?: number;
}

export interface ReferralStatus {
  /** Whether the user has named an inviter already. */
  has_redeemed?: boolean;
  is_official?: boolean;
  inviter_nickname?: string;
  inviter_avatar?: string;
  /**
   * Null and missing both have to be read as no known inviter id.
   */
  inviter_user_id?: number | null;
  reward_rules?: RewardRules | null;
  invitee_count?: number;
  invitees?: Invitee[] | null;
}

export const postApiReferralRedeem = post<unknown, { invite_code: string }>()('/api/referral/redeem');
export const postApiReferralRedeemMutation = mutationOf(postApiReferralRedeem);
export const getApiReferralStatus = get<ReferralStatus>()('/api/referral/status');
export const getApiReferralStatusOptions = optionsOf(getApiReferralStatus);
