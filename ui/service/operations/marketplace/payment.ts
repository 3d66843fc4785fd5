import { post } from '../../operation.ts';

export const postApiPaymentCallback = post<unknown, unknown>()('/api/payment/callback', { open: true });
