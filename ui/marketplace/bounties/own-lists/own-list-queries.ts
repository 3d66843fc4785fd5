/** The viewer's own bounties: those applied to, and those published. */
import type { QueryKey } from '@tanstack/react-query';
import { companionQuery, type PagedList } from '../../../service/companion/companion.ts';
import { BOUNTY_POLL_MS, type Bounty } from '../bounty.ts';

export const PAGE_SIZE = 12;

export type OwnBounty = Pick<Bounty, 'id' | 'status' | 'title' | 'game' | 'service_type' | 'reward_amount'>;

export interface AppliedBountyEntry extends OwnBounty {
  application_id: number;
  is_selected?: boolean;
  is_rejected?: boolean;
  publisher_nickname?: string;
  applied_at?: string;
}

export interface PublishedBountyEntry extends OwnBounty {
  applicants?: number;
  pending_applicants?: number;
  selected_user_id?: number;
  selected_nickname?: string;
  created_at?: string;
}

const ownListQuery = <Row>(queryKey: QueryKey, url: string) => ({
  ...companionQuery<PagedList<Row>>(queryKey, url),
  staleTime: 0,
  refetchInterval: BOUNTY_POLL_MS,
});

export const appliedBountiesQuery = (viewerId = '', tab = 'applied', page = 1) =>
  ownListQuery<AppliedBountyEntry>(
    ['bounty-mine', viewerId, tab, page],
    `/api/bounties/mine?tab=${tab}&page=${page}&page_size=${PAGE_SIZE}`,
  );

export const publishedBountiesQuery = (viewerId = '', status = '', page = 1) =>
  ownListQuery<PublishedBountyEntry>(
    ['bounty-published', viewerId, status, page],
    `/api/bounties/published?page=${page}&page_size=${PAGE_SIZE}${status && `&status=${status}`}`,
  );
