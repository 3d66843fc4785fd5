import { useIsOpen } from '../../kit/layers/opening.tsx';
import { toast } from './toast-store.ts';

/**
 * For a form whose request can outlive it. The returned function shows a failure as a toast once the form is gone, and
 * does nothing while the form can still show it.
 */
export function useLateFailure(): (text: string) => void {
  const isShown = useIsOpen(true);
  return (text) => {
    if (!isShown()) toast('error', text);
  };
}
