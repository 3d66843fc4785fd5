import { useId, useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { ignoreHeldEnter } from '../../kit/controls/behaviour/held-enter.ts';
import { Button, type ButtonProps } from '../../kit/controls/button.tsx';
import { companionError } from '../../service/companion/companion.ts';

export interface Action {
  /** Does nothing while other work runs. A failure becomes `error`. */
  run(work: () => unknown, name?: string): void;
  busy: boolean;
  /** The name of the running work. */
  running: string | undefined;
  error: string;
  setError(error: string): void;
}

/** `const action = useAction();` with `<ActionButton action={action} …>` and `<MessageLine>{action.error}</MessageLine>` */
export function useAction(): Action {
  const [error, setError] = useState('');
  const [latest, setLatest] = useState<string>();
  const [run, busy] = useBusy(async (work: () => unknown, name?: string) => {
    setError('');
    setLatest(name);
    try {
      await work();
    } catch (failure) {
      setError(companionError(failure));
    }
  });
  return { run, busy, running: busy ? latest : undefined, error, setError };
}

interface ActionButtonProps extends Omit<ButtonProps, 'onClick' | 'busy'> {
  action: Action;
  onRun: () => unknown;
  busyText?: string;
}

/** Busy while its own work runs, and disabled while another button of the same action is busy. */
export function ActionButton({ action, onRun, busyText, disabled, children, ...button }: ActionButtonProps) {
  const id = useId();
  const busy = action.running === id;
  return (
    <Button
      {...button}
      // The next step's button may appear in the same position, and take over the focus.
      ignoreDoubleClick
      onKeyDown={ignoreHeldEnter}
      busy={busy}
      disabled={!busy && (disabled || action.busy)}
      onClick={() => action.run(onRun, id)}
    >
      {busy && busyText ? busyText : children}
    </Button>
  );
}
