import { type ReactNode, useEffect } from 'react';
import { keepPresence } from './presence.ts';

/** Around the pages of a window: while it is there, the user is. */
export function PresenceProvider({ children }: { children: ReactNode }) {
  useEffect(() => keepPresence(), []);
  return children;
}
