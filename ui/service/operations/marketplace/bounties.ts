import { get, post } from '../../operation.ts';

export const getApiBounties = get()('/api/bounties', { open: true });
export const postApiBounties = post<unknown, unknown>()('/api/bounties');
export const getApiBountiesMine = get()('/api/bounties/mine');
export const getApiBountiesPublished = get()('/api/bounties/published');
export const getApiBountiesTerms = get()('/api/bounties/terms');
export const getApiBountiesById = get()('/api/bounties/{id}', { open: true });
export const getApiBountiesByIdApplicants = get()('/api/bounties/{id}/applicants', { open: true });
export const getApiBountiesByIdApplications = get()('/api/bounties/{id}/applications');
export const postApiBountiesByIdApply = post<unknown, unknown>()('/api/bounties/{id}/apply');
export const postApiBountiesByIdArbitrate = post<unknown, unknown>()('/api/bounties/{id}/arbitrate');
export const postApiBountiesByIdClose = post()('/api/bounties/{id}/close');
export const postApiBountiesByIdComplete = post()('/api/bounties/{id}/complete');
export const getApiBountiesByIdContact = get()('/api/bounties/{id}/contact');
export const getApiBountiesByIdDispute = get()('/api/bounties/{id}/dispute');
export const postApiBountiesByIdReviews = post<unknown, unknown>()('/api/bounties/{id}/reviews');
export const postApiBountiesByIdSelect = post<unknown, unknown>()('/api/bounties/{id}/select');
export const postApiBountiesByIdStart = post()('/api/bounties/{id}/start');
