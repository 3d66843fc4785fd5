/** The marketplace's credit score. The service applies every rule; the client only shows the result. */
import { companionQuery } from '../../service/companion/companion.ts';

export interface CreditPenaltyRule {
  code: string;
  name?: string;
  /** Negative. */
  delta?: number;
}

export interface CreditEvent {
  id: number;
  reason?: string;
  /** The change was revoked. */
  reversed?: boolean;
  created_at?: string;
  source_type?: string;
  /** 0 for none. */
  source_id?: number;
  delta?: number;
  score_after?: number;
}

export interface UserCredit {
  /** 0 to 100. */
  score?: number;
  level?: string;
  /** May not start new deals or applications. */
  restricted?: boolean;
  can_recover?: boolean;
  /** The earliest time of the next recovery request. */
  recover_at?: string;
  rules?: CreditPenaltyRule[];
  /** The count across all pages. */
  total?: number;
  events?: CreditEvent[];
}

export const CREDIT_PAGE_SIZE = 20;

export const userCreditQuery = (userId: string | undefined, page: number) => ({
  ...companionQuery<UserCredit>(['user-credit', userId, page], `/api/user/credit?page=${page}`),
  staleTime: 0,
});

/** `订单 #12`; empty for a change without a source. */
export function creditEventSource({ source_type, source_id = 0 }: CreditEvent): string {
  const name = source_type === 'order' ? '订单' : source_type === 'bounty' ? '悬赏' : '举报';
  return source_id > 0 ? `${name} #${source_id}` : '';
}
