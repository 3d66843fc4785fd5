/*
 * Describes applications to a bounty, with a helper that copies the public fields and one that
 * finds the chosen applicant.
 */
import type { Bounty } from './bounty.ts';

export const BountyApplicationStatus = { Pending: 0, Selected: 1, NotChosen: 2 } as const;

export interface BountyApplication {
  id: number;
  user_id: number;
  status: number;
  nickname?: string;
  avatar?: string;
  bio?: string;
  credit_score?: number;
  latest_review?: string;
  created_at?: string;
  /** For the publisher only. */
  message?: string;
}

/** Keeps only the public fields, whatever else the service sends. */
export function publicApplication(application: BountyApplication): BountyApplication {
  // `message` is left out on purpose, and a new public field must be added to both lists here.
  const { id, user_id, nickname, avatar, bio, credit_score, latest_review, status, created_at } = application;
  return { id, user_id, nickname, avatar, bio, credit_score, latest_review, status, created_at };
}

/**
 * The bounty's own id wins; `||` makes 0 fall through to the applications as well, and the result
 * is undefined if none is selected.
 */
export const selectedApplicationId = (bounty: Bounty, applications: BountyApplication[]): number | undefined =>
  bounty.selected_application_id || applications.find(({ status }) => status === BountyApplicationStatus.Selected)?.id;
