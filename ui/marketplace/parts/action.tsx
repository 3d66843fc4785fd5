import { useId, useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { ignoreHeldEnter } from '../../kit/controls/behaviour/held-enter.ts';
import { useSettled } from '../../kit/controls/behaviour/settled.ts';
import { Button, type ButtonProps } from '../../kit/controls/button.tsx';
import { useIsOpen } from '../../kit/layers/opening.tsx';
import { doubtIn, toastFailure, useFailureText } from '../../service/send-once.ts';
import { handOnFocus } from './hand-on-focus.ts';

export interface Action {
  /** Does nothing while other work runs. A failure becomes `error`, or a toast if its screen is gone by then. */
  run(work: () => unknown, name?: string): void;
  busy: boolean;
  /** The name of the running work. */
  running: string | undefined;
  error: string;
  /** An empty string clears the error, unless that is a doubt. */
  setError(error: string): void;
  /** For work that handles its failures itself. The text of an unclear outcome disappears once that is resolved. */
  setFailure(failure: unknown): void;
}

/** `const action = useAction();` with `<ActionButton action={action} …>` and `<MessageLine>{action.error}</MessageLine>` */
export function useAction(): Action {
  const [failure, setFailure] = useState<unknown>();
  const [latest, setLatest] = useState<string>();
  const error = useFailureText(failure);
  const isShown = useIsOpen(true);
  const [run, busy] = useBusy(async (work: () => unknown, name?: string) => {
    setFailure(undefined);
    setLatest(name);
    try {
      await work();
    } catch (thrown) {
      setFailure(thrown);
      if (!isShown()) toastFailure(thrown);
    }
  });
  const setError = (text: string) => setFailure(text ? new Error(text) : doubtIn);
  return { run, busy, running: busy ? latest : undefined, error, setError, setFailure };
}

interface ActionButtonProps extends Omit<ButtonProps, 'onClick' | 'busy'> {
  action: Action;
  /** For an action that outlives its screen: the button of a reopened one shows it as busy, too. */
  name?: string;
  onRun: () => unknown;
  busyText?: string;
}

/**
 * Busy while its own work runs, and disabled while another button of the same action is busy. Where the next step's
 * button takes its place, give both a `key`, or the new one would inherit the focus.
 */
export function ActionButton({ action, name, onRun, busyText, disabled, children, ...button }: ActionButtonProps) {
  const ownId = useId();
  const id = name ?? ownId;
  const busy = action.running === id;
  const settled = useSettled(busy);
  return (
    <Button
      ref={handOnFocus}
      {...button}
      // The next step's button may appear in the same position, and take over the focus.
      ignoreDoubleClick
      onKeyDown={ignoreHeldEnter}
      busy={!settled}
      disabled={!busy && (disabled || action.busy)}
      onClick={() => action.run(onRun, id)}
    >
      {busy && busyText ? busyText : children}
    </Button>
  );
}
