import { get, post } from '../operation.ts';

export const getApiUniversities = get()('/api/universities');
export const postApiUniversitiesApplications = post<unknown, unknown>()('/api/universities/applications');
export const postApiUniversitiesByIdJoin = post()('/api/universities/{id}/join');
