/** The card that points to the energy station; it goes for good once somebody has followed it. */
import { readStored, writeStored } from '../storage.ts';

const READ = 'zovo:recruit-energy-promo-read';
const TOLD = 'zovo:energy-promo-read';

export const isEnergyPromoRead = (): boolean => readStored(READ) === 1;

/** Every card that is open at that moment hides, too. */
export function markEnergyPromoRead(): void {
  writeStored(READ, 1);
  dispatchEvent(new Event(TOLD));
}

export function onEnergyPromoRead(listener: () => void): () => void {
  addEventListener(TOLD, listener);
  return () => removeEventListener(TOLD, listener);
}
