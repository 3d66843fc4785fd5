import { post } from '../operation.ts';

export const postApiActivityCdkRedeem = post<unknown, unknown>()('/api/activity/cdk/redeem');
