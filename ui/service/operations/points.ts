/*
 * Declares the operations for the points balance with its log, for the daily tasks, and for
 * withdrawals. Each of the two reads also gets query options and a query key derived from the same
 * operation, so cached reads and refreshes refer to one definition.
 */
import { get, optionsOf, post, queryKeyOf } from '../operation.ts';
import type { EnergyBalance, EnergyDailyTask, EnergyLogEntry } from '../points/energy.ts';

/**
 * The answer may be null, and either field may be missing, so handle both cases before reading the
 * balance or the logs.
 */
export const getApiPoints = get<
  { balance?: EnergyBalance; logs?: EnergyLogEntry[] } | null,
  { page?: number; page_size?: number; start_date?: string; end_date?: string }
>()('/api/points');
export const getApiPointsOptions = optionsOf(getApiPoints);
export const getApiPointsQueryKey = queryKeyOf(getApiPoints);
export const getApiPointsDailyTasks = get<{ tasks?: EnergyDailyTask[]; refresh_at?: string } | null>()(
  '/api/points/daily-tasks',
);
export const getApiPointsDailyTasksOptions = optionsOf(getApiPointsDailyTasks);
export const getApiPointsDailyTasksQueryKey = queryKeyOf(getApiPointsDailyTasks);
export const postApiPointsDailyTasksByIdClaim = post()('/api/points/daily-tasks/{id}/claim');
/**
 * Both withdrawal bodies are `unknown`, so the compiler accepts whatever fields a caller sends.
 */
export const postApiPointsWithdraw = post<unknown, unknown>()('/api/points/withdraw');
export const postApiPointsWithdrawBalance = post<unknown, unknown>()('/api/points/withdraw-balance');
