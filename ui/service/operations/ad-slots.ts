import { get, optionsOf } from '../operation.ts';

export const getApiAdSlotsBySlotCode = get()('/api/ad-slots/{slot_code}', { open: true });
export const getApiAdSlotsBySlotCodeOptions = optionsOf(getApiAdSlotsBySlotCode);
