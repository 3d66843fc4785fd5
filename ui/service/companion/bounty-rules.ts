/** Bounty permissions, derived from its status and publisher. Views may narrow them, never widen them. */
export const BOUNTY_STATUS = { open: 0, closed: 1, completed: 2, selected: 3, active: 4, arbitration: 5 } as const;

type UserId = number | string | undefined;

/** User ids come as numbers and as text. */
export const isSameUser = (one: UserId, other: UserId): boolean =>
  one !== undefined && one !== '' && String(one) === String(other);

const { open, closed, completed, selected, active, arbitration } = BOUNTY_STATUS;

/** Pass -1 for a status that isn't known yet. */
export function bountyPermissions(status: number, publisherId: UserId, viewerId: UserId) {
  const owner = isSameUser(publisherId, viewerId);
  return {
    owner,
    canApply: !owner && status === open,
    canSelect: owner && status === open,
    canClose: owner && (status === open || status === selected),
    canStart: owner && status === selected,
    canComplete: owner && status === active,
    canArbitrate: owner && status === active,
  };
}

export type BountyPermissions = ReturnType<typeof bountyPermissions>;

interface BountyStatusPresentation {
  label: string;
  tone: 'pending' | 'active' | 'completed' | 'closed';
}

const PRESENTATIONS: Record<number, BountyStatusPresentation> = {
  [open]: { label: '待招募', tone: 'pending' },
  [selected]: { label: '待开启', tone: 'pending' },
  [active]: { label: '进行中', tone: 'active' },
  [completed]: { label: '已完成', tone: 'completed' },
  [arbitration]: { label: '仲裁中', tone: 'pending' },
  [closed]: { label: '已关闭', tone: 'closed' },
};

export const bountyStatusPresentation = (status: number): BountyStatusPresentation =>
  PRESENTATIONS[status] ?? { label: '状态待确认', tone: 'closed' };
