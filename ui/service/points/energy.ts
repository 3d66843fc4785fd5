/** Energy: the points that users earn by daily tasks and spend in the shop and on guild boosts. */
import { getApiPointsOptions, getApiPointsQueryKey } from '../operations/points.ts';
import { getApiUserInfoQueryKey } from '../operations/user.ts';
import { refreshQueries } from '../query-client.ts';

export interface BattleLevel {
  level: number;
  name: string;
  /** The total earned energy at which this level starts. */
  min_earned: number;
}

export interface EnergyBalance {
  /** The spendable balance. */
  balance?: number;
  total_earned?: number;
  today_earned?: number;
  total_spend?: number;
  /** In any order. */
  battle_levels?: BattleLevel[];
}

export interface EnergyLogEntry {
  /** ISO 8601, or a date and a time with a blank between them. */
  created_at?: string;
  type?: string;
  /** Negative for spending. */
  amount?: number;
  description?: string;
}

export interface EnergyDailyTask {
  id?: string | number;
  name?: string;
  reward?: number;
  icon?: string;
  status?: string;
  /** A record with the `path` at which the task is done, or its JSON text. */
  action_payload?: unknown;
}

/** The one cache entry of the account; the `EnergyBalance` is the envelope's `data.balance`. */
export const energyAccountQuery = {
  ...getApiPointsOptions({ query: { page: 1, page_size: 1 } }),
  meta: { silent: true },
};

/** Call after the account changes: refetches the balance, the ledger and the user, whose record has the balance too. */
export const refreshEnergy = (): Promise<void> => refreshQueries(getApiPointsQueryKey(), getApiUserInfoQueryKey());
