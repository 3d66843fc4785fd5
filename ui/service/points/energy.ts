/** Energy: the points that users earn by daily tasks and spend in the shop and on guild boosts. */
import { getApiPointsOptions, getApiPointsQueryKey } from '../operations/points.ts';
import { queryClient } from '../query-client.ts';

export interface BattleLevel {
  level: number;
  name: string;
  /** The total earned energy from which this level holds. */
  min_earned: number;
}

export interface EnergyBalance {
  /** What can be spent now. */
  balance?: number;
  total_earned?: number;
  today_earned?: number;
  total_spend?: number;
  /** In any order. */
  battle_levels?: BattleLevel[];
}

/** The one cache entry of the account; the `EnergyBalance` is the envelope's `data.balance`. */
export const energyAccountQuery = getApiPointsOptions({ query: { page: 1, page_size: 1 } });

/** After a change of the account: reads the balance and every shown ledger page again. */
export const refreshEnergy = (): Promise<void> => queryClient.invalidateQueries({ queryKey: getApiPointsQueryKey() });
