import { type Clock, systemClock } from '../../flow.ts';
import { createStore, type Observable } from '../../store.ts';

const ARMED_MS = 3000;

/** Holds the id of the armed item; only one is armed at a time. */
export interface ArmedClick extends Observable<string | undefined> {
  /** Returns true on the second press of the same item within 3 s; the first press only arms it. */
  press(id: string): boolean;
  disarm(): void;
}

/**
 * A two-press guard against accidental actions, such as joining voice. `const [armed] = useState(createArmedClick);`
 * `onClick={() => armed.press(room.id) && enter(room)}`, and in the row `useStore(armed, (id) => id === room.id)`.
 */
export function createArmedClick(clock: Clock = systemClock): ArmedClick {
  const { get, subscribe, set } = createStore<string | undefined>(undefined);
  let cancel = () => {};
  const arm = (id: string | undefined) => {
    cancel();
    set(id);
    if (id !== undefined) cancel = clock.after(ARMED_MS, () => set(undefined));
  };
  return {
    get,
    subscribe,
    press(id) {
      const second = get() === id;
      arm(second ? undefined : id);
      return second;
    },
    disarm: () => arm(undefined),
  };
}
