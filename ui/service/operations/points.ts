import { get, optionsOf, post, queryKeyOf } from '../operation.ts';
import type { EnergyBalance } from '../points/energy.ts';

export const getApiPoints = get<{ balance?: EnergyBalance } | null, { page?: number; page_size?: number }>()(
  '/api/points',
);
export const getApiPointsOptions = optionsOf(getApiPoints);
export const getApiPointsQueryKey = queryKeyOf(getApiPoints);
export const getApiPointsDailyTasks = get()('/api/points/daily-tasks');
export const getApiPointsDailyTasksOptions = optionsOf(getApiPointsDailyTasks);
export const getApiPointsDailyTasksQueryKey = queryKeyOf(getApiPointsDailyTasks);
export const postApiPointsDailyTasksByIdClaim = post()('/api/points/daily-tasks/{id}/claim');
export const postApiPointsWithdraw = post<unknown, unknown>()('/api/points/withdraw');
export const postApiPointsWithdrawBalance = post<unknown, unknown>()('/api/points/withdraw-balance');
