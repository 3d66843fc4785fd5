import { useSettled } from '../../../kit/controls/behaviour/settled.ts';
import { Button, type ButtonProps } from '../../../kit/controls/button.tsx';
import { handOnFocus } from '../../parts/hand-on-focus.ts';
import { BOUNTY_ACTIONS, type BountyAction } from '../bounty-actions.ts';

interface BountyActionButtonProps extends Pick<ButtonProps, 'look' | 'disabled' | 'className'> {
  action: BountyAction;
  /** Overrides the action's default label. */
  label?: string;
  pending: BountyAction | '';
  onRun: (action: BountyAction) => unknown;
}

/** Where the button of the next step takes its place, give both a `key`, or the new one would inherit the focus. */
export function BountyActionButton({ action, label, pending, disabled, onRun, ...button }: BountyActionButtonProps) {
  const busy = pending === action;
  const settled = useSettled(busy);
  return (
    <Button
      ref={handOnFocus}
      {...button}
      // The button that pays the reward appears in the same position as the one that started the task.
      ignoreDoubleClick
      busy={!settled}
      disabled={!busy && (disabled || pending !== '')}
      onClick={() => void onRun(action)}
    >
      {busy ? BOUNTY_ACTIONS[action].busyLabel : (label ?? BOUNTY_ACTIONS[action].label)}
    </Button>
  );
}
