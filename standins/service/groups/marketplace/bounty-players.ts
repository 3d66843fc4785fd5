// Simulated users for trying bounties alone: seeded players apply to yours, and seeded publishers select you.
import { group } from '../../api.ts';
import {
  addApplication,
  addReview,
  type Bounty,
  BountyStatus,
  completeBounty,
  selectApplication,
  startBounty,
  tellOfBounty,
} from '../../rules/bounties.ts';
import { decideArbitration } from '../../rules/operators.ts';
import { named } from '../../rules/people.ts';
import { accounts } from '../../seed/people.ts';
import type { User } from '../../world.ts';

/**
 * Plays the absent side of bounties from a one-second timer. Each tick counts how long a bounty
 * has kept its status and number of applications, and once a set delay is reached, acts for the
 * side that can't sign in: as players who apply, or as a publisher who selects, starts and
 * completes. A change of state sets the count back to 0, so each step waits its own delay. An
 * arbitration left for 120 seconds is decided with a refund.
 */
const { Open, Completed, Selected, Active, Arbitration } = BountyStatus;

const PLAYERS = [
  ['丁满', '这个我熟，今晚就能开始。'],
  ['柚子茶', '可以全程语音，先打一局看看配合。'],
  ['老猫', '十年老玩家，边打边讲。'],
] as const;

const canSignIn = (user: User) => accounts.some(({ phone }) => phone === user.phone);

export default group((_api, world) => {
  /** The seeded bounties keep their status until a user applies to them. */
  const seeded = new Set([...world.bounties, ...world.bounties.flatMap((bounty) => bounty.applications)]);
  /** Each bounty's last state, and the seconds that it has been in it. */
  const waits = new Map<Bounty, { state: string; seconds: number }>();

  function asPlayer(bounty: Bounty, seconds: number): void {
    // The number of applications picks the next player, real applicants included. From three on,
    // the lookup gives nothing, the name stays undefined and nobody else applies.
    const [name, message] = PLAYERS[bounty.applications.length] ?? [];
    if (bounty.status === Open && name && message && seconds >= 4) {
      addApplication(world, bounty, named(world, name), message);
      tellOfBounty(world, bounty.publisher, bounty, '有新的报名。');
    } else if (bounty.status === Arbitration && seconds >= 120) {
      decideArbitration(world, bounty, { refund: true, reason: '接单者未提供履约凭证。' });
    }
  }

  function asPublisher(bounty: Bounty, seconds: number): void {
    const application = bounty.applications.find((one) => canSignIn(one.user) && !seeded.has(one));
    if (!application) return;
    if (bounty.status === Open && seconds >= 8) selectApplication(world, bounty, application);
    else if (bounty.status === Selected && seconds >= 15) startBounty(world, bounty);
    else if (bounty.status === Active && seconds >= 40) completeBounty(world, bounty);
  }

  function review(bounty: Bounty): void {
    const sides = bounty.selected ? [bounty.publisher, bounty.selected.user] : [];
    // Picks the side that can't sign in, provided the other can. Two seeded users, or two who can
    // sign in, leave no one to write a review.
    const side = sides.some(canSignIn) ? sides.find((user) => !canSignIn(user)) : undefined;
    if (side && !bounty.reviews.some(({ from }) => from === side)) {
      addReview(world, bounty, side, 5, '配合很愉快，下次再约。');
    }
  }

  world.every(1000, () => {
    if (!world.lively) return;
    for (const bounty of world.bounties) {
      const state = `${bounty.status}:${bounty.applications.length}`;
      const last = waits.get(bounty);
      const seconds = last?.state === state ? last.seconds + 1 : 0;
      waits.set(bounty, { state, seconds });
      // An exact 3 makes this run once per stay in the completed state; `>=` would call `review`
      // on each later tick.
      if (bounty.status === Completed && seconds === 3) review(bounty);
      else if (!canSignIn(bounty.publisher)) asPublisher(bounty, seconds);
      else if (!seeded.has(bounty)) asPlayer(bounty, seconds);
    }
  });
});
