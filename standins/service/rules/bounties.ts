// Bounties: the publisher's reward is held in escrow until the task is completed, refunded, or arbitrated.

import type { User, World } from '../world.ts';
import { rewardDeal } from './credit.ts';
import { notify } from './notices.ts';

/**
 * Members are numbered from 0 in this order, so inserting or moving one changes the numbers of
 * those after it.
 */
export enum BountyStatus {
  Open,
  Closed,
  Completed,
  Selected,
  Active,
  Arbitration,
}

/**
 * Money moves only from `Held`, once, to either `Settled` or `Returned`.
 */
export enum Escrow {
  /** For a bounty that predates escrow. */
  None,
  Held,
  Settled,
  Returned,
}

export interface Application {
  id: number;
  user: User;
  message: string;
  created_at: string;
}

interface BountyTerms {
  title: string;
  description: string;
  game: string;
  region: string;
  service_type: string;
  target_rank: string;
  expected_time: string;
  reward_amount: number;
  /** Empty for old bounties. */
  application_deadline: string;
}

export interface Bounty extends BountyTerms {
  id: number;
  publisher: User;
  status: BountyStatus;
  escrow_status: Escrow;
  applications: Application[];
  selected: Application | null;
  reviews: { id: number; from: User; of: User; score: number; content: string; created_at: string }[];
  dispute: {
    id: number;
    reason: string;
    /** 0 open, 1 decided. */
    status: number;
    decision: string;
    decision_reason: string;
    evidence: { id: number; user: User; object_key: string; note: string }[];
  } | null;
  created_at: string;
}

export const BOUNTY_FEE_RATE = 0.05;

/**
 * Rounded down to a whole cent: a reward of 1050 has a fee of 52, not 52.5. Without escrow there
 * is no fee.
 */
export const bountyFee = ({ escrow_status, reward_amount }: Bounty): number =>
  escrow_status === Escrow.None ? 0 : Math.floor(reward_amount * BOUNTY_FEE_RATE);

const now = () => new Date().toISOString();

/** Moves no money. */
export function addBounty(world: World, publisher: User, given: BountyTerms & Partial<Bounty>): Bounty {
  // `given` is spread last, so a caller can override each default, including the status and date.
  // The default `Held` presumes that the caller has already charged the publisher.
  const bounty: Bounty = {
    id: world.nextId(),
    publisher,
    status: BountyStatus.Open,
    escrow_status: Escrow.Held,
    applications: [],
    selected: null,
    reviews: [],
    dispute: null,
    created_at: now(),
    ...given,
  };
  world.bounties.unshift(bounty);
  return bounty;
}

export function addApplication(world: World, bounty: Bounty, user: User, message: string, created_at = now()) {
  const application: Application = { id: world.nextId(), user, message, created_at };
  bounty.applications.push(application);
  return application;
}

export function addReview(world: World, bounty: Bounty, from: User, score: number, content: string): void {
  // The reviewed side follows from the author: the publisher reviews the selected applicant, and
  // anyone else reviews the publisher. If nobody was selected, the publisher's review is silently
  // dropped.
  const of = from === bounty.publisher ? bounty.selected?.user : bounty.publisher;
  if (of) bounty.reviews.unshift({ id: world.nextId(), from, of, score, content, created_at: now() });
}

/**
 * Replaces an earlier dispute. Its mere presence later keeps `completeBounty` from rewarding
 * credit, whatever its status.
 */
export function addDispute(world: World, bounty: Bounty, reason: string) {
  bounty.dispute = { id: world.nextId(), reason, status: 0, decision: '', decision_reason: '', evidence: [] };
  return bounty.dispute;
}

/**
 * Accepts undefined because callers pass the selected applicant, who may not exist yet.
 */
export function tellOfBounty(world: World, user: User | undefined, bounty: Bounty, news: string): void {
  if (!user) return;
  const link = { action_text: '查看悬赏', zovo_url: `zovo://discover?tab=bounty-hall&bounty=${bounty.id}` };
  notify(world, user, { title: '悬赏通知', content: `「${bounty.title}」${news}`, ...link });
}

/**
 * Doesn't check the bounty's status, which is up to the caller. The other applications stay in the
 * list and their authors aren't told.
 */
export function selectApplication(world: World, bounty: Bounty, application: Application): void {
  Object.assign(bounty, { status: BountyStatus.Selected, selected: application });
  tellOfBounty(world, application.user, bounty, '的发布者选择了你。');
}

export function startBounty(world: World, bounty: Bounty): void {
  bounty.status = BountyStatus.Active;
  tellOfBounty(world, bounty.selected?.user, bounty, '已开启。');
}

/** Refunds the reward. */
export function closeBounty(world: World, bounty: Bounty): void {
  bounty.status = BountyStatus.Closed;
  tellOfBounty(world, bounty.selected?.user, bounty, '已关闭。');
  // Without held money only the status changes. Marking the escrow as returned also means that a
  // second call refunds nothing.
  if (bounty.escrow_status !== Escrow.Held) return;
  bounty.escrow_status = Escrow.Returned;
  // The publisher gets the full reward back, with no fee taken.
  bounty.publisher.balance += bounty.reward_amount;
}

/** Pays the reward out, less the fee. */
export function completeBounty(world: World, bounty: Bounty): void {
  const { id, publisher, selected, reward_amount } = bounty;
  bounty.status = BountyStatus.Completed;
  tellOfBounty(world, selected?.user, bounty, '已完成。');
  // Nothing is paid if the escrow was already settled or returned, or if nobody was selected.
  if (bounty.escrow_status !== Escrow.Held || !selected) return;
  bounty.escrow_status = Escrow.Settled;
  // With a reward of 1050 the applicant receives 1050 - 52 = 998. The fee is credited to no one
  // here.
  selected.user.balance += reward_amount - bountyFee(bounty);
  // A settlement by arbitration restores no credit.
  if (bounty.dispute) return;
  // Passes the full reward, not the amount after the fee, so the fee doesn't count against the
  // minimum of 100 cents in `rewardDeal`.
  rewardDeal(world, [publisher, selected.user], { source_type: 'bounty', source_id: id, cents: reward_amount });
}

/** Closes and refunds open bounties whose application deadline has passed. */
export function expireBounties(world: World): void {
  for (const bounty of world.bounties) {
    // An empty deadline parses to NaN, and comparing NaN gives false, so old bounties without one
    // never expire.
    const isOverdue = Date.parse(bounty.application_deadline) < Date.now();
    if (bounty.status === BountyStatus.Open && isOverdue) closeBounty(world, bounty);
  }
}
