import { Button, type ButtonProps } from '../../../kit/controls/button.tsx';
import { handOnFocus } from '../../parts/hand-on-focus.ts';
import { BOUNTY_ACTIONS, type BountyAction } from '../bounty-actions.ts';

interface BountyActionButtonProps extends Pick<ButtonProps, 'look' | 'disabled' | 'className'> {
  action: BountyAction;
  /** Overrides the action's default label. */
  label?: string;
  pending: BountyAction | '';
  /** Of `useSettled` for all the bounty's buttons: a refused press, repeated, must not reach the one that pays. */
  settled: boolean;
  onRun: (action: BountyAction) => unknown;
}

/** Where the button of the next step takes its place, give both a `key`, or the new one would inherit the focus. */
export function BountyActionButton({
  action,
  label,
  pending,
  settled,
  disabled,
  onRun,
  ...button
}: BountyActionButtonProps) {
  const busy = pending === action;
  return (
    <Button
      ref={handOnFocus}
      {...button}
      // The button that pays the reward appears in the same position as the one that started the task.
      ignoreDoubleClick
      busy={busy || (pending === '' && !settled)}
      disabled={!busy && (disabled || pending !== '')}
      onClick={() => void onRun(action)}
    >
      {busy ? BOUNTY_ACTIONS[action].busyLabel : (label ?? BOUNTY_ACTIONS[action].label)}
    </Button>
  );
}
