/** What the pages keep on this machine: JSON in local storage. Nothing here throws. */
import { getCurrentUserId } from './session/tokens.ts';

/** What is stored under the key: `null` when there is nothing, `undefined` when it can't be read. */
export function readStored(key: string): unknown {
  try {
    return JSON.parse(localStorage.getItem(key) ?? 'null');
  } catch {
    return undefined;
  }
}

/** Answers whether it was stored: the storage may be full or refused. */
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
    // A storage that is refused holds nothing.
  }
}

/** The key under which the signed-in user's own record stands; the bare key while nobody is signed in. */
export function userKey(key: string): string {
  const id = getCurrentUserId();
  return id ? `${key}:${id}` : key;
}

/** Calls the listener when another window has changed the signed-in user's record, until the result is called. */
export function onStoredElsewhere(key: string, listener: () => void): () => void {
  const heard = (event: StorageEvent) => event.key === userKey(key) && listener();
  addEventListener('storage', heard);
  return () => removeEventListener('storage', heard);
}
