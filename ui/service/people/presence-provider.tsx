import { type ReactNode, useEffect } from 'react';
import { keepPresence } from './presence.ts';

/** Keeps the user's presence alive while mounted. */
export function PresenceProvider({ children }: { children: ReactNode }) {
  useEffect(() => keepPresence(), []);
  return children;
}
