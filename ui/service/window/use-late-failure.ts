import { use, useState } from 'react';
import { PaneShown, useIsOpen } from '../../kit/layers/opening.tsx';
import { toast } from './toast-store.ts';

/**
 * For a form whose request can outlive it. The returned function shows a failure as a toast once the form is gone, and
 * does nothing while the form can still show it. Pass `open` for a dialog that stays mounted while closed.
 */
export function useLateFailure(open = true): (text: string) => void {
  const isShown = useIsOpen(use(PaneShown) && open);
  return (text) => {
    if (!isShown()) toast('error', text);
  };
}

/** The error line of such a form. `fail` fills it with a failed request's message. */
export function useFormError(open = true) {
  const [error, setError] = useState<string>();
  const reportIfClosed = useLateFailure(open);
  const fail = (text: string) => {
    setError(text);
    reportIfClosed(text);
  };
  return { error, setError, fail };
}
