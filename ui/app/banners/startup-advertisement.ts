import { withTimeOut } from '../../kit/flow.ts';
import { recordsOf } from '../../kit/record.ts';
import { answerOf } from '../../service/client.ts';
import { getApiAdSlotsBySlotCode } from '../../service/operations/platform/ad-slots.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import type { AdSlot, Advertisement } from '../../service/promotions/advertisement.ts';
import {
  canShowStartupAdvertisement,
  markStartupAdvertisementHandled,
  preloadStartupAdvertisements,
  STARTUP_AD_SLOT_CODE,
} from '../../service/promotions/advertisement-gating.ts';

export interface StartupAdvertisement extends AdSlot {
  ads: Advertisement[];
}

/** Timeout: an advertisement that appears later would interrupt the user. */
const PATIENCE = 10_000;

/**
 * The advertisement to show this user, with its images preloaded. Requested once per user and session, whatever the
 * outcome, unless the signal aborted the attempt.
 */
export async function findStartupAdvertisement(
  userId: string,
  signal: AbortSignal,
): Promise<StartupAdvertisement | undefined> {
  if (!canShowStartupAdvertisement(userId)) return undefined;
  const load = async (late: AbortSignal) => {
    const end = AbortSignal.any([signal, late]);
    const slot = await answerOf(getApiAdSlotsBySlotCode({ path: { slot_code: STARTUP_AD_SLOT_CODE }, signal: end }));
    return { ...slot, ads: await preloadStartupAdvertisements(recordsOf(slot.ads), cdnUrl, end) };
  };
  const found = await withTimeOut(PATIENCE, load).catch(() => undefined);
  if (signal.aborted || !canShowStartupAdvertisement(userId)) return undefined;
  markStartupAdvertisementHandled(userId);
  return found?.ads.length ? found : undefined;
}
