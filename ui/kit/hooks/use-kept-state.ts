import { use, useEffect, useState } from 'react';
import { DialogShown, useIsOpen } from '../layers/opening.tsx';

/** What forms held that were left before their save failed, by the form's name. */
const left = new Map<string, unknown>();
/** Gives such a state back to a form that is shown again already. */
const shown = new Map<string, (unsaved: unknown) => void>();

/**
 * `useState` for a form that stays open after a save. Leaving it drops its state; but what is given to `keep`, because a
 * save failed after the form was left, is there when it is shown again.
 */
export function useKeptState<T>(name: string, initial: () => T) {
  const [first] = useState(() => (left.has(name) ? (left.get(name) as T) : initial()));
  const [state, setState] = useState(() => first);
  const isLeaving = !use(DialogShown);
  useEffect(() => {
    if (isLeaving) return;
    left.delete(name);
    shown.set(name, (unsaved) => setState((now) => (now === first ? (unsaved as T) : now)));
    return () => void shown.delete(name);
  }, [name, first, isLeaving]);
  const isShown = useIsOpen(true);
  const keep = (unsaved: T): void => {
    if (isShown()) return;
    const giveBack = shown.get(name);
    if (giveBack) giveBack(unsaved);
    else left.set(name, unsaved);
  };
  return [state, setState, keep] as const;
}
