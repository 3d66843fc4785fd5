import { get, post, put } from '../../operation.ts';

export const postApiCoachApply = post<unknown, unknown>()('/api/coach/apply');
export const getApiCoachDashboard = get()('/api/coach/dashboard');
export const postApiCoachOffline = post()('/api/coach/offline');
export const postApiCoachOnline = post()('/api/coach/online');
export const getApiCoachOrders = get()('/api/coach/orders');
export const postApiCoachPresence = post<unknown, unknown>()('/api/coach/presence');
export const postApiCoachPresenceHeartbeat = post()('/api/coach/presence/heartbeat');
export const getApiCoachProfile = get()('/api/coach/profile');
export const putApiCoachProfile = put<unknown, unknown>()('/api/coach/profile');
export const postApiCoachReviewsByIdReply = post<unknown, unknown>()('/api/coach/reviews/{id}/reply');
