import { get, mutationOf, optionsOf, post, queryKeyOf } from '../operation.ts';

export const postApiReferralRedeem = post<unknown, unknown>()('/api/referral/redeem');
export const postApiReferralRedeemMutation = mutationOf(postApiReferralRedeem);
export const getApiReferralStatus = get()('/api/referral/status');
export const getApiReferralStatusOptions = optionsOf(getApiReferralStatus);
export const getApiReferralStatusQueryKey = queryKeyOf(getApiReferralStatus);
