import { createStore, useStore } from '../../kit/store.ts';
import { toggled } from '../../kit/toggled.ts';

/** The names of the running saves. Kept outside the screens, which may be left and opened anew meanwhile. */
const running = createStore<ReadonlySet<string>>(new Set());

export const useIsSaving = (name: string): boolean => useStore(running).has(name);

/** Does nothing while another save of that name runs. */
export async function runLastingSave(name: string, save: () => Promise<unknown>): Promise<void> {
  if (running.get().has(name)) return;
  const toggle = () => running.set((now) => toggled(now, name));
  toggle();
  await save().finally(toggle);
}

/**
 * Like `useBusy`, for a save that goes on when its screen is left: a screen opened anew is busy too. Its form starts from
 * outdated values, and a save of its own would write these back.
 */
export function useLastingSave(name: string, save: () => Promise<unknown>): [save: () => void, saving: boolean] {
  return [() => void runLastingSave(name, save), useIsSaving(name)];
}
