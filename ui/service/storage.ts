/** JSON in local storage. None of these functions throws. */
import { getCurrentUserId } from './session/tokens.ts';

/** The stored value: `null` when there is none, `undefined` when it can't be read. */
export function readStored(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) ?? 'null');
  } catch {
    return undefined;
  }
}

/** Returns whether the value was stored: storage may be full or blocked. */
export function writeStored(key: string, value: unknown): boolean {
  try {
    localStorage.setItem(key, JSON.stringify(value));
    return true;
  } catch {
    return false;
  }
}

export function removeStored(key: string): void {
  try {
    localStorage.removeItem(key);
  } catch {
    // Blocked storage has nothing to remove.
  }
}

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
