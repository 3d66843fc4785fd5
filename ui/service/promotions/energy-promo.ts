/** The promotion card for the energy station; hidden permanently once it has been followed. */
import { readStored, writeStored } from '../storage.ts';

const READ = 'zovo:recruit-energy-promo-read';
const TOLD = 'zovo:energy-promo-read';

export const isEnergyPromoRead = (): boolean => readStored(READ) === 1;

/** Also hides every card that is currently shown. */
export function markEnergyPromoRead(): void {
  writeStored(READ, 1);
  dispatchEvent(new Event(TOLD));
}

export function onEnergyPromoRead(listener: () => void): () => void {
  addEventListener(TOLD, listener);
  return () => removeEventListener(TOLD, listener);
}
