/** This window's toasts; `ToastHost` shows them. */

import type { ToastMessage } from '../../kit/layers/toasts.tsx';
import { createStore } from '../../kit/store.ts';
import { playSound } from '../preferences/sound.ts';

export const toasts = createStore<readonly ToastMessage[]>([]);
/**
 * Ids only grow and aren't reused, so a late timer can't remove a newer toast.
 */
let count = 0;

/** A "network" notice stays until the network is back. */
export function toast(type: ToastMessage['type'], message: string, lifetime = 3000): void {
  // Repeated offline events leave a single notice.
  if (type === 'network' && toasts.get().some((shown) => shown.type === 'network')) return;
  const id = count++;
  toasts.set((shown) => [...shown, { id, type, message }]);
  if (type === 'error') playSound('error');
  // If the user has dismissed the toast earlier, the timer finds no such id and removes nothing.
  if (type !== 'network') setTimeout(() => dismiss(id), lifetime);
}

export const dismiss = (id: number) => toasts.set((shown) => shown.filter((one) => one.id !== id));
/**
 * Removes by type, because the caller that learns of the network's return doesn't know the
 * notice's id.
 */
export const dismissNetwork = () => toasts.set((shown) => shown.filter((one) => one.type !== 'network'));
