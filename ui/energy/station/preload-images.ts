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

const settled = (address: string) =>
  new Promise<unknown>((resolve) => {
    const image = new Image();
    image.onload = resolve;
    image.onerror = resolve;
    image.src = address;
    if (image.complete) resolve(undefined);
  });

/** Whether every image has loaded or failed within the cap. */
export const preloadEnergySupplyImages = (addresses = ENERGY_SUPPLY_IMAGES, capMs = 3000): Promise<boolean> =>
  withTimeOut(capMs, () => Promise.all([...new Set(addresses)].map(settled))).then(
    () => true,
    () => false,
  );
