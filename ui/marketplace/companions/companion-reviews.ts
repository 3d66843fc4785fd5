import type { PagedList } from '../../service/companion/companion.ts';

export interface CompanionReview {
  id: number;
  nickname?: string;
  avatar?: string;
  game?: string;
  /** 1 to 5. */
  score?: number;
  text?: string;
  /** The companion's reply. */
  reply?: string;
  created_at?: string;
}

export interface CompanionReviewPage extends PagedList<CompanionReview> {
  average?: number;
  /** The share of four and five stars, in per cent. */
  positive_rate?: number;
  /** The number of reviews for each score, whatever the filter. */
  distribution?: number[];
}
