import { post } from '../operation.ts';

export const postApiActivityCdkRedeem = post<{ granted_hours?: number } | null, { code: string }>()(
  '/api/activity/cdk/redeem',
);
