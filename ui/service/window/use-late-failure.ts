import { use } from 'react';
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
