import { get } from '../../operation.ts';

export const getApiBountyUsersByIdReviews = get()('/api/bounty-users/{id}/reviews', { open: true });
