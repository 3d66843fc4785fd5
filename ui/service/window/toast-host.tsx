/*
 * Feeds the browser's offline and online events into this window's toast store and passes the
 * store's toasts to the component that draws them.
 */
import { useEffect } from 'react';
import { disposables } from '../../kit/disposables.ts';
import { Toasts } from '../../kit/layers/toasts.tsx';
import { useStore } from '../../kit/store.ts';
import { dismiss, dismissNetwork, toast, toasts } from './toast-store.ts';

/** Shows this window's toasts, and a notice while offline. */
export function ToastHost() {
  useEffect(() => {
    const owned = disposables();
    const lost = () => toast('network', '网络连接已中断');
    // A window opened while offline gets no offline event, so the state is checked once.
    if (!navigator.onLine) lost();
    owned.listen(window, 'offline', lost);
    owned.listen(window, 'online', dismissNetwork);
    return owned.dispose;
  }, []);
  return <Toasts toasts={useStore(toasts)} onDismiss={dismiss} />;
}
