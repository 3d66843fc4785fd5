import { isSameUser } from '../../../service/companion/bounty-rules.ts';
import type { Bounty } from '../bounty.ts';

/** Whether the viewer is the bounty's publisher or its selected player. */
export const takesPart = (bounty: Bounty, viewerId: string | undefined): boolean =>
  isSameUser(viewerId, bounty.user_id) || isSameUser(viewerId, bounty.selected_user_id);
