import { useMemo, useSyncExternalStore } from 'react';

/** The read-only side of a store: its state and its change notifications. */
export interface Observable<T> {
  get(): T;
  /** Calls the listener after each change; returns the unsubscribe function. */
  subscribe(listener: () => void): () => void;
}

export interface Store<T> extends Observable<T> {
  set(next: T | ((current: T) => T)): void;
}

/** `const volume = createStore(80); volume.set(60); volume.set((now) => now + 5);` */
export function createStore<T>(initial: T): Store<T> {
  let state = initial;
  const listeners = new Set<() => void>();
  return {
    get: () => state,
    set(next) {
      const value = typeof next === 'function' ? (next as (current: T) => T)(state) : next;
      if (Object.is(value, state)) return;
      state = value;
      for (const listener of listeners) listener();
    },
    subscribe(listener) {
      // Wrapped, so that a function subscribed twice can be unsubscribed separately.
      const entry = () => listener();
      listeners.add(entry);
      return () => listeners.delete(entry);
    },
  };
}

/**
 * Keeps a store up to date only while it has subscribers: `watch` runs for the first subscriber, and its cleanup after
 * the last one unsubscribes.
 */
export function whileObserved<T>({ get, subscribe }: Observable<T>, watch: () => () => void): Observable<T> {
  let observers = 0;
  let end = () => {};
  return {
    get,
    subscribe(listener) {
      const unsubscribe = subscribe(listener);
      observers += 1;
      if (observers === 1) end = watch();
      return () => {
        unsubscribe();
        observers -= 1;
        if (observers === 0) end();
      };
    },
  };
}

/**
 * Reads a store in a component, which re-renders when the selected value changes. `const muted = useStore(voice,
 * (state) => state.muted);`
 */
export function useStore<T>(store: Observable<T>): T;
export function useStore<T, Part>(store: Observable<T>, select: (state: T) => Part): Part;
export function useStore<T, Part>(store: Observable<T>, select?: (state: T) => Part): T | Part {
  const read = useMemo((): (() => T | Part) => {
    if (!select) return store.get;
    // React requires a stable snapshot, so the result of `select` is cached per state.
    let last: { state: T; part: Part } | undefined;
    return () => {
      const state = store.get();
      if (!last || !Object.is(last.state, state)) last = { state, part: select(state) };
      return last.part;
    };
  }, [store, select]);
  return useSyncExternalStore(store.subscribe, read);
}
