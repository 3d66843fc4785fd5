/** How the marketplace changes things: one run at a time, a busy text on the button, the failure in a line. */
import type { QueryKey } from '@tanstack/react-query';
import { useId, useState } from 'react';
import { useBusy } from '../../kit/controls/busy.ts';
import { Button, type ButtonProps } from '../../kit/controls/button.tsx';
import { companionError } from '../../service/companion/companion.ts';
import { queryClient } from '../../service/query-client.ts';

export interface Action {
  /** Does nothing while other work runs. A failure becomes `error`. */
  run(work: () => unknown, name?: string): void;
  busy: boolean;
  /** The name of the work that runs. */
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

export interface ActionButtonProps extends Omit<ButtonProps, 'onClick' | 'busy'> {
  action: Action;
  onRun: () => unknown;
  busyText?: string;
}

/** Busy while its own work runs, disabled while that of another button of the action does. */
export function ActionButton({ action, onRun, busyText, disabled, children, ...button }: ActionButtonProps) {
  const id = useId();
  const busy = action.running === id;
  return (
    <Button
      {...button}
      // The next step's button may appear where this one stood, and take over its focus.
      ignoreDoubleClick
      onKeyDown={(event) => event.repeat && event.key === 'Enter' && event.preventDefault()}
      busy={busy}
      disabled={!busy && (disabled || action.busy)}
      onClick={() => action.run(onRun, id)}
    >
      {busy && busyText ? busyText : children}
    </Button>
  );
}

/** Reads again everything under these keys. It never fails: an accepted action stays one when the read after it fails. */
export async function refresh(...keys: QueryKey[]): Promise<void> {
  await Promise.allSettled(keys.map((queryKey) => queryClient.invalidateQueries({ queryKey })));
}
