/*
 * Draws messages in a portal on `document.body`, either as a column of buttons or as one card in
 * the centre. The caller owns the list: a click only reports an id through `onDismiss`, and a
 * toast starts to leave once the caller passes a list without it. `useLeaving` then keeps it drawn
 * until its exit transition has run.
 */
import { useEffect } from 'react';
import { createPortal } from 'react-dom';
import { AlertIcon, CheckCircleIcon, InfoIcon, WifiIcon } from '../display/icons.ts';
import { keepDoubleClicksInside } from './double-click.ts';
import { useLeaving } from './leaving.ts';

export interface ToastMessage {
  /**
   * Must be unique in the list: `useLeaving` tells by it which toasts are gone, and React uses it
   * as the key.
   */
  id: number;
  type: 'success' | 'error' | 'info' | 'network';
  message: string;
}

/**
 * Has no entry for `network`, so a row must rule out that type before it looks up its sign.
 */
const signs = {
  success: <CheckCircleIcon className="size-4.5 text-success" />,
  error: <AlertIcon className="size-4.5 text-danger-text" />,
  info: <InfoIcon className="size-4.5 text-accent" />,
};

/** Renders the toasts at the bottom of the window; a network notice replaces all others. */
export function Toasts({ toasts, onDismiss }: { toasts: readonly ToastMessage[]; onDismiss: (id: number) => void }) {
  // Only the first network notice counts; a second one waits in the list until the first is
  // removed.
  const network = toasts.find((toast) => toast.type === 'network');
  // 200 ms matches the card's `duration-200`, as 150 ms below matches the rows' `duration-150`. A
  // shorter time would cut the exit transition off; a longer one would leave an invisible element
  // mounted.
  const cards = useLeaving(network ? [network] : [], 200);
  // An empty list makes the rows leave while the card enters. Toasts still in `toasts` when the
  // notice goes come back as rows.
  const rows = useLeaving(network ? [] : toasts, 150);
  useEffect(keepDoubleClicksInside, []);
  return createPortal(
    <>
      <div
        aria-live="polite"
        className="pointer-events-none fixed inset-x-0 bottom-6 z-60 flex flex-col items-center gap-2"
      >
        {rows.map(({ item, leaving }) => (
          <button
            key={item.id}
            type="button"
            data-toast
            inert={leaving}
            onClick={() => onDismiss(item.id)}
            className={`flex max-w-90 items-center gap-2.5 rounded-m bg-raised px-4 py-2.5 text-left shadow-float transition duration-150 starting:translate-y-2 starting:scale-96 starting:opacity-0 ${leaving ? '-translate-y-2 opacity-0' : 'pointer-events-auto'}`}
          >
            {item.type !== 'network' && signs[item.type]}
            <span className="min-w-0 break-words">{item.message}</span>
          </button>
        ))}
      </div>
      {cards.map(({ item, leaving }) => (
        <div key={item.id} className="pointer-events-none fixed inset-0 z-60 grid place-items-center">
          <div
            className={`pointer-events-auto transition duration-200 [app-region:no-drag] starting:scale-92 starting:opacity-0 ${leaving ? 'scale-92 opacity-0' : ''}`}
          >
            <NetworkAlertCard message={item.message} />
          </div>
        </div>
      ))}
    </>,
    document.body,
  );
}

/**
 * Takes no dismiss handler, so the card stays until the caller drops the notice from `toasts`.
 */
function NetworkAlertCard({ message }: { message: string }) {
  return (
    <div
      role="alert"
      className="flex w-105 max-w-[calc(100vw-32px)] flex-col items-center rounded-l bg-raised px-6 py-8 text-center shadow-float"
    >
      <span className="relative mb-4 grid size-16 place-items-center rounded-l bg-hover text-muted">
        <WifiIcon className="size-8" />
        <span className="absolute -top-1.5 -right-1.5 grid size-5 place-items-center rounded-full bg-danger text-hint font-bold text-white shadow-[0_0_0_3px_var(--color-raised)]">
          !
        </span>
      </span>
      <h2 className="text-title font-semibold">{message}</h2>
      <p className="mt-1 text-muted">请检查你的网络</p>
    </div>
  );
}
