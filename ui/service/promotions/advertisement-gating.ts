// When the start-up advertisement may show: once per window session, and not again on the day the user dismissed it.
import { attempt } from '../../kit/attempt.ts';

export const STARTUP_AD_SLOT_CODE = 'home_popup';

const HANDLED = 'zovo:startup-ad:handled:';
const DISMISSED_DAY = 'zovo:startup-ad:dismissed-day:';
const LOAD_LIMIT = 8000;

/** Kept in memory too, in case storage is unavailable. */
const handled = new Set<string>();

const dayOf = (time: number) => {
  const date = new Date(time);
  return [date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-');
};

export function canShowStartupAdvertisement(userId: string, now = Date.now()): boolean {
  return (
    userId !== '' &&
    !handled.has(userId) &&
    attempt(() => sessionStorage.getItem(HANDLED + userId)) !== '1' &&
    attempt(() => localStorage.getItem(DISMISSED_DAY + userId)) !== dayOf(now)
  );
}

export function markStartupAdvertisementHandled(userId: string): void {
  handled.add(userId);
  attempt(() => sessionStorage.setItem(HANDLED + userId, '1'));
}

export function dismissStartupAdvertisementToday(userId: string, now = Date.now()): void {
  markStartupAdvertisementHandled(userId);
  attempt(() => localStorage.setItem(DISMISSED_DAY + userId, dayOf(now)));
}

/** Without a user id, resets all users. */
export function resetStartupAdvertisementSession(userId?: string): void {
  if (userId === undefined) handled.clear();
  else handled.delete(userId);
  attempt(() => {
    const keys = userId === undefined ? Object.keys(sessionStorage) : [HANDLED + userId];
    for (const key of keys) if (key.startsWith(HANDLED)) sessionStorage.removeItem(key);
  });
}

function imageLoads(url: string, signal: AbortSignal): Promise<boolean> {
  return new Promise((resolve) => {
    const end = AbortSignal.any([signal, AbortSignal.timeout(LOAD_LIMIT)]);
    if (end.aborted) return resolve(false);
    end.addEventListener('abort', () => resolve(false));
    const image = new Image();
    image.onload = () => resolve(true);
    image.onerror = () => resolve(false);
    image.src = url;
  });
}

/** The ads whose images load within 8 s, in their original order. */
export async function preloadStartupAdvertisements<Ad extends { image_url?: string }>(
  ads: readonly Ad[],
  urlOf: (image: string) => string,
  signal: AbortSignal,
): Promise<Ad[]> {
  const loaded = await Promise.all(
    ads.map(async ({ image_url }) => {
      const url = image_url?.trim() && attempt(() => urlOf(image_url));
      return Boolean(url) && imageLoads(url as string, signal);
    }),
  );
  return ads.filter((_, index) => loaded[index]);
}
