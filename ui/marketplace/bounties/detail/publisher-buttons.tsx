/*
 * Offers the publisher the steps that a bounty's status allows: closing, arbitration, and one
 * primary button that moves the task forward. Two sets of permissions work together: `offered`
 * decides which buttons exist, and the stricter ones in `source` decide whether they can be used
 * now. Arbitration only calls back to the parent, while the other buttons run through `perform`.
 */
import { useSettled } from '../../../kit/controls/behaviour/settled.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { BOUNTY_STATUS, type BountyPermissions } from '../../../service/companion/bounty-rules.ts';
import { BOUNTY_ACTIONS } from '../bounty-actions.ts';
import { BountyActionButton } from '../panels/bounty-action-button.tsx';
import type { BountyDetail } from './use-bounty-detail.ts';

/**
 * The first two entries are labels of actions, and the rest tell an outcome. An open bounty has no
 * entry and gets the prompt to choose an applicant.
 */
const NEXT_STEPS: Record<number, string> = {
  [BOUNTY_STATUS.selected]: BOUNTY_ACTIONS.start.label,
  [BOUNTY_STATUS.active]: BOUNTY_ACTIONS.complete.label,
  [BOUNTY_STATUS.completed]: '任务已完成',
  [BOUNTY_STATUS.arbitration]: '仲裁处理中',
  [BOUNTY_STATUS.closed]: '悬赏已关闭',
};

interface PublisherButtonsProps {
  source: BountyDetail;
  status: number;
  /** The actions that the status allows, even during a refetch. */
  offered: BountyPermissions;
  arbitrating: boolean;
  onArbitrate: () => void;
}

/**
 * The primary button is keyed by its label, so a new step mounts a new button instead of changing
 * the one just pressed.
 */
export function PublisherButtons({ source, status, offered, arbitrating, onArbitrate }: PublisherButtonsProps) {
  const { permissions, pending, perform } = source;
  // Each poll briefly hides two buttons. They keep their space, so that nothing shifts under the pointer.
  const shownIf = (allowed: boolean) => (allowed || pending ? '' : 'invisible transition-none');
  // Any status but `selected` gives 'complete', even one without a next step. The button is then
  // held back by `disabled`, which needs permission to start or complete.
  const next = status === BOUNTY_STATUS.selected ? 'start' : 'complete';
  // The status advances while the start action is still pending.
  const label = pending === 'start' ? BOUNTY_ACTIONS.start.label : (NEXT_STEPS[status] ?? '请先选择接单者');
  const settled = useSettled(pending !== '', label);
  return (
    <>
      {offered.canClose && (
        <BountyActionButton
          action="close"
          pending={pending}
          settled={settled}
          onRun={perform}
          className={`w-32 ${shownIf(permissions.canClose)}`}
        />
      )}
      {offered.canArbitrate && (
        <Button
          ignoreDoubleClick
          aria-expanded={arbitrating}
          disabled={pending !== ''}
          onClick={onArbitrate}
          className={`w-32 ${shownIf(permissions.canArbitrate)}`}
        >
          申请平台仲裁
        </Button>
      )}
      <BountyActionButton
        key={label}
        look="primary"
        action={pending === 'start' ? pending : next}
        label={label}
        pending={pending}
        settled={settled}
        disabled={!(permissions.canStart || permissions.canComplete)}
        onRun={perform}
        className="w-36"
      />
    </>
  );
}
