/*
 * Shows the toast store's messages over the page and keeps each one mounted after it has left the
 * store, until its fade-out ends. A hook copies the store into local state and marks what has
 * disappeared from it as leaving. The end of the card's transition then reports back, and the
 * entry is dropped from the local state. While a network notice is among the entries, it is shown
 * alone.
 */
import { useEffect, useState } from 'react';
import { AlertIcon, CheckCircleIcon, InfoIcon, WifiIcon } from '../kit/icons.ts';
import { dismiss, dismissNetwork, type ToastMessage, toast, toasts } from './toasts.ts';

/** Shows the toasts of this window, and says when the network is gone. */
export function ToastHost() {
  useEffect(() => {
    const lost = () => toast('network', '网络连接已中断');
    // The offline event tells only of a change, so a window that opens without a network has to
    // look for itself.
    if (!navigator.onLine) lost();
    window.addEventListener('offline', lost);
    window.addEventListener('online', dismissNetwork);
    return () => {
      window.removeEventListener('offline', lost);
      window.removeEventListener('online', dismissNetwork);
    };
  }, []);

  const [shown, forget] = useShownToasts();
  // A notice that is fading still counts, so the other toasts appear only once it has gone.
  const network = shown.find(isNetwork);
  return (
    <div className="pointer-events-none fixed inset-0 z-80 flex flex-col items-center justify-end gap-2 pb-6 *:pointer-events-auto *:[app-region:no-drag]">
      {network ? (
        <NetworkAlertCard key={network.id} {...network} onLeft={() => forget(network.id)} />
      ) : (
        shown.map((one) => <Toast key={one.id} {...one} onLeft={() => forget(one.id)} />)
      )}
    </div>
  );
}

interface Shown extends ToastMessage {
  /**
   * Set once the store no longer holds the toast. The cards listen for the end of a transition
   * only then; otherwise the end of the entry transition would remove a toast that has just
   * appeared.
   */
  leaving?: boolean;
}
type Leaving = Shown & { onLeft: () => void };

const isNetwork = ({ type }: ToastMessage) => type === 'network';

/** The store's toasts, and those that have just left it, until they have faded. */
function useShownToasts(): [Shown[], (id: number) => void] {
  const [shown, setShown] = useState<Shown[]>([]);
  useEffect(() => {
    const follow = () =>
      setShown((before) => {
        const now = toasts.get();
        // Beside the network notice nothing else was to be seen, so nothing else has to fade.
        const seen = before.some(isNetwork) ? before.filter(isNetwork) : before;
        // With 1 and 2 shown and 2 and 3 in the store, 1 is kept as leaving. It stays so through
        // further store changes, because it is still in the local state and still absent from the
        // store.
        const gone = seen.filter(({ id }) => !now.some((one) => one.id === id));
        // Sorting by id keeps a fading toast in its place among the others instead of moving it to
        // the front.
        return [...gone.map((one) => ({ ...one, leaving: true })), ...now].sort((a, b) => a.id - b.id);
      });
    // Takes over toasts that were in the store before this component subscribed.
    follow();
    return toasts.subscribe(follow);
  }, []);
  // Removes the entry from the local state only; the store gave it up before the fade began.
  return [shown, (id) => setShown((before) => before.filter((one) => one.id !== id))];
}

/**
 * The network notice has no icon here because its own card draws one.
 */
const icons = {
  success: <CheckCircleIcon className="text-success" />,
  error: <AlertIcon className="text-danger" />,
  info: <InfoIcon className="text-accent" />,
  network: null,
};

function Toast({ id, type, message, leaving, onLeft }: Leaving) {
  return (
    <button
      type="button"
      role={type === 'error' ? 'alert' : 'status'}
      onClick={() => dismiss(id)}
      onTransitionEnd={leaving ? onLeft : undefined}
      className={`flex max-w-90 items-center gap-2.5 rounded-m bg-raised px-4 py-2.5 text-left wrap-anywhere shadow-float transition duration-150 starting:translate-y-2 starting:scale-96 starting:opacity-0 ${leaving ? '-translate-y-2 opacity-0' : ''}`}
    >
      {icons[type]}
      {message}
    </button>
  );
}

function NetworkAlertCard({ message, leaving, onLeft }: Leaving) {
  return (
    <div
      role="alert"
      onTransitionEnd={leaving ? onLeft : undefined}
      className={`my-auto w-105 max-w-[calc(100vw-32px)] rounded-l bg-raised p-8 text-center shadow-float transition duration-200 starting:scale-92 starting:opacity-0 ${leaving ? 'scale-92 opacity-0' : ''}`}
    >
      <div className="relative mx-auto mb-4 grid size-14 place-items-center rounded-m bg-hover text-muted">
        <WifiIcon className="size-7" />
        <span className="absolute -top-1.5 -right-1.5 grid size-5 place-items-center rounded-full bg-danger text-hint font-bold text-white">
          !
        </span>
      </div>
      <h2 className="text-title font-semibold">{message}</h2>
      <p className="text-muted">请检查你的网络</p>
    </div>
  );
}
