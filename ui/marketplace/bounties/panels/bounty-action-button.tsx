import { Button, type ButtonProps } from '../../../kit/controls/button.tsx';
import { BOUNTY_ACTIONS, type BountyAction } from '../bounty-actions.ts';

interface BountyActionButtonProps extends Pick<ButtonProps, 'look' | 'disabled' | 'className'> {
  action: BountyAction;
  /** In place of the action's own. */
  label?: string;
  pending: BountyAction | '';
  onRun: (action: BountyAction) => unknown;
}

export function BountyActionButton({ action, label, pending, disabled, onRun, ...button }: BountyActionButtonProps) {
  const busy = pending === action;
  return (
    <Button
      {...button}
      // The button that pays the reward out appears where the one that started the task stood.
      ignoreDoubleClick
      busy={busy}
      // Also while its own action runs: it gives up the focus, so a held Enter can't take the next step.
      disabled={disabled || pending !== ''}
      onClick={() => void onRun(action)}
    >
      {busy ? BOUNTY_ACTIONS[action].busyLabel : (label ?? BOUNTY_ACTIONS[action].label)}
    </Button>
  );
}
