import type { AdSlot } from '../advertisement.ts';
import { get, optionsOf } from '../operation.ts';

export const getApiAdSlotsBySlotCode = get<AdSlot>()('/api/ad-slots/{slot_code}', { open: true });
export const getApiAdSlotsBySlotCodeOptions = optionsOf(getApiAdSlotsBySlotCode);
