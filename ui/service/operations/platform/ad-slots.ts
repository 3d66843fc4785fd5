import { get, optionsOf } from '../../operation.ts';
import type { AdSlot } from '../../promotions/advertisement.ts';

export const getApiAdSlotsBySlotCode = get<AdSlot>()('/api/ad-slots/{slot_code}', { open: true });
export const getApiAdSlotsBySlotCodeOptions = optionsOf(getApiAdSlotsBySlotCode);
