import { del, get, post } from '../../operation.ts';

export const getApiClubsAdmin = get()('/api/clubs/admin');
export const postApiClubsAdminMembers = post<unknown, unknown>()('/api/clubs/admin/members');
export const deleteApiClubsAdminMembersByCoachId = del()('/api/clubs/admin/members/{coach_id}');
export const postApiClubsApply = post<unknown, unknown>()('/api/clubs/apply');
export const getApiClubsPackages = get()('/api/clubs/packages');
export const postApiClubsPurchaseExposure = post<unknown, unknown>()('/api/clubs/purchase_exposure');
