/** JSON in local storage. None of these functions throws. */

import { attempt } from '../kit/attempt.ts';
import { getCurrentUserId } from './session/tokens.ts';

/** The stored value: `null` when there is none, `undefined` when it can't be read. */
export const readStored = (key: string): unknown => attempt(() => JSON.parse(localStorage.getItem(key) ?? 'null'));

/** Returns whether the value was stored: storage may be full or blocked. */
export function writeStored(key: string, value: unknown): boolean {
  try {
    localStorage.setItem(key, JSON.stringify(value));
    return true;
  } catch {
    return false;
  }
}

export const removeStored = (key: string): void => attempt(() => localStorage.removeItem(key));

/** The storage key for the signed-in user's record; the bare key while signed out. */
export function userKey(key: string): string {
  const id = getCurrentUserId();
  return id ? `${key}:${id}` : key;
}

/** Calls the listener when another window changes the signed-in user's record; returns the unsubscribe function. */
export function onStoredElsewhere(key: string, listener: () => void): () => void {
  const heard = (event: StorageEvent) => event.key === userKey(key) && listener();
  addEventListener('storage', heard);
  return () => removeEventListener('storage', heard);
}
