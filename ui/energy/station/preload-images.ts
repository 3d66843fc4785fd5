/*
 * Loads images ahead of use and remembers which of the station's own have arrived. Callers wait
 * through `preloadEnergySupplyImages`, and `isArtworkLoaded` lets a later opening skip that wait.
 */
import { withTimeOut } from '../../kit/flow.ts';
import { stationImage } from '../images.ts';

const ENERGY_SUPPLY_IMAGES = [
  'bg.webp',
  'logo.svg',
  'icon-energy.svg',
  'icon-energy-detail.svg',
  'icon-close.svg',
  'icon-energy-dot.svg',
  'icon-energy-coin.svg',
  'icon-card-energy.svg',
  'icon-refresh.svg',
  'item-placeholder.webp',
  'tag-featured-bg.png',
  'icon-task-login.svg',
  'icon-task-first-game.svg',
  'icon-task-join-room.svg',
  'icon-task-three-games.svg',
  'icon-task-create-room.svg',
  'icon-task-weekend.svg',
].map(stationImage);

/** Keeps references: the browser evicts an unreferenced image, and every opening would reload the artwork. */
const loadedArtwork = new Map<string, HTMLImageElement>();

/**
 * Comparing sizes is enough, because only addresses from the list enter the map and the list has
 * no duplicates.
 */
export const isArtworkLoaded = (): boolean => loadedArtwork.size === ENERGY_SUPPLY_IMAGES.length;

async function settled(address: string): Promise<void> {
  if (loadedArtwork.has(address)) return;
  const image = new Image();
  // An error resolves as well, so one broken image cannot hold up the rest.
  await new Promise<unknown>((resolve) => {
    image.onload = resolve;
    image.onerror = resolve;
    image.src = address;
    // An image that is already available need not wait for its event; a second resolve has no
    // effect.
    if (image.complete) resolve(undefined);
  });
  // A failed image has no natural width and stays out of the map, so the next preload tries it
  // again. Other pictures, such as avatars, are not retained.
  if (image.naturalWidth > 0 && ENERGY_SUPPLY_IMAGES.includes(address)) loadedArtwork.set(address, image);
}

/** Resolves to whether every image has loaded or failed within `capMs`. */
export const preloadEnergySupplyImages = (addresses = ENERGY_SUPPLY_IMAGES, capMs = 3000): Promise<boolean> =>
  withTimeOut(capMs, () => Promise.all([...new Set(addresses)].map(settled))).then(
    () => true,
    () => false,
  );
