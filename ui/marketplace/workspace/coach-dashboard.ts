/** The queries and cache updates shared across the companion's workspace. */
import {
  type CompanionPresenceState,
  type CompanionProfile,
  coachProfileQuery,
  companionPost,
  companionQuery,
} from '../../service/companion/companion.ts';
import { queryClient, refreshQueries } from '../../service/query-client.ts';
import { tellWindow } from '../../service/window/window-events.ts';
import { LIST_POLL_MS } from '../orders/order-queries.ts';

/** 0 under review, 1 paid out, 2 refused. */
type WithdrawalStatus = 0 | 1 | 2;

export interface Withdrawal {
  id: number;
  created_at?: string;
  amount?: number;
  status: WithdrawalStatus;
  reject_reason?: string;
}

/** Money in cents. */
export interface CoachDashboard {
  /** Net, by Beijing time. */
  today_income?: number;
  pending_orders?: number;
  completed_orders?: number;
  reviews?: { total?: number; average?: number };
  /** The platform's share of what is paid: 0.2 is a fifth. */
  fee_rate?: number;
  /** The amount available for withdrawal. */
  balance?: number;
  settled_income?: number;
  /** Paid, and not yet settled. */
  pending_gross?: number;
  withdraw_minimum?: number;
  /** Old orders without a settlement record. */
  legacy_orders?: number;
  /** The latest fifty. */
  withdrawals?: Withdrawal[];
}

export const coachDashboardQuery = {
  ...companionQuery<CoachDashboard>(['companion-workspace'], '/api/coach/dashboard'),
  refetchInterval: LIST_POLL_MS,
};

export const refreshCompanionWorkspace = (): Promise<void> =>
  refreshQueries(
    ['companion-workspace'],
    ['companion-orders'],
    ['coach-profile'],
    ['service-coaches'],
    ['companion-detail'],
  );

/** Without a heartbeat, a companion who chose to accept orders goes offline and can't be booked. */
export const shownPresence = ({ presence_state, online }: CompanionProfile): CompanionPresenceState =>
  presence_state && presence_state !== 'accepting' ? presence_state : online ? 'accepting' : 'resting';

/** Writes an accepted change to the cache, so that it shows even if the refetch fails. */
export function updateCachedProfile(change: Partial<CompanionProfile>): void {
  queryClient.setQueryData(coachProfileQuery.queryKey, (profile) => profile && { ...profile, ...change });
}

export async function setCompanionPresence(state: CompanionPresenceState): Promise<void> {
  await companionPost('/api/coach/presence', { state });
  const online = state === 'accepting';
  updateCachedProfile({ presence_state: state, online });
  tellWindow('companion-presence-intent', { state, online });
  await refreshCompanionWorkspace();
}
