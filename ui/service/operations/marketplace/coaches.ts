import { get, post } from '../../operation.ts';

export const getApiCoaches = get()('/api/coaches', { open: true });
export const getApiCoachesById = get()('/api/coaches/{id}', { open: true });
export const getApiCoachesByIdReviews = get()('/api/coaches/{id}/reviews', { open: true });
export const postApiCoachesByIdView = post()('/api/coaches/{id}/view');
