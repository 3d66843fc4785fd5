import { Button, type ButtonProps } from '../../../kit/controls/button.tsx';
import { BOUNTY_ACTIONS, type BountyAction } from '../bounty-actions.ts';

interface BountyActionButtonProps extends Pick<ButtonProps, 'look' | 'disabled' | 'className'> {
  action: BountyAction;
  /** Overrides the action's default label. */
  label?: string;
  pending: BountyAction | '';
  onRun: (action: BountyAction) => unknown;
}

export function BountyActionButton({ action, label, pending, disabled, onRun, ...button }: BountyActionButtonProps) {
  const busy = pending === action;
  return (
    <Button
      {...button}
      // The button that pays the reward appears in the same position as the one that started the task.
      ignoreDoubleClick
      busy={busy}
      // Also disabled during its own action: it loses the focus, so a held Enter can't trigger the next step.
      disabled={disabled || pending !== ''}
      onClick={() => void onRun(action)}
    >
      {busy ? BOUNTY_ACTIONS[action].busyLabel : (label ?? BOUNTY_ACTIONS[action].label)}
    </Button>
  );
}
