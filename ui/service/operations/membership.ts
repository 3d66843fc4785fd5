import { get, post } from '../operation.ts';

export const postApiMembershipBuy = post<unknown, unknown>()('/api/membership/buy');
export const postApiMembershipCallback = post<unknown, unknown>()('/api/membership/callback', { open: true });
export const getApiMembershipPlans = get()('/api/membership/plans');
