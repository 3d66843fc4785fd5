/*
 * Draws one shop item as a card that is a single large button and hands the item to `onOpen` when
 * clicked. Avatar frames get the hover preview and other items a plain picture. Price, duration
 * and unit are those of the item's first variant.
 */
import { memo } from 'react';
import { Picture } from '../../kit/display/picture.tsx';
import { EnergyIcon } from '../energy-icon.tsx';
import { ITEM_PLACEHOLDER, stationImage } from '../images.ts';
import { AvatarFramePreview } from './avatar-frame-preview.tsx';
import { isAcceleratorItem, isAvatarFrameItem, priceText, type ShopItemView } from './shop-item.ts';

interface ShopItemCardProps {
  item: ShopItemView;
  avatar: string;
  onOpen: (item: ShopItemView) => void;
}

/**
 * `memo` skips cards whose props are unchanged while the user types or more pages load. That works
 * only if `onOpen` keeps its identity, as the state setter passed by the shop does, and the item
 * objects are reused.
 */
export const ShopItemCard = memo(function ShopItemCard({ item, avatar, onOpen }: ShopItemCardProps) {
  // An accelerator is shown tilted and without its type badge.
  const accelerator = isAcceleratorItem(item);
  // Inside a button only phrasing content is valid, hence spans instead of divs. `group` is what
  // the avatar preview's hover effect responds to. The fixed height matters for
  // `content-visibility`: a card that is skipped off screen keeps its size, so the scroll position
  // doesn't jump.
  return (
    <button
      type="button"
      onClick={() => onOpen(item)}
      className="group relative flex h-68 flex-col rounded-m bg-panel p-3 text-left -outline-offset-2 transition-colors [content-visibility:auto] hover:bg-page"
    >
      <span className="-mx-3 -mt-3 grid grow place-items-center bg-radial from-white/7 to-transparent to-65%">
        {isAvatarFrameItem(item) ? (
          <AvatarFramePreview frame={item.image} avatar={avatar} size={122} mode="hover" />
        ) : (
          <Picture
            src={item.image}
            fallback={ITEM_PLACEHOLDER}
            className={`size-33 object-contain ${accelerator ? '-rotate-10' : ''}`}
          />
        )}
      </span>
      <span className="flex items-center gap-2">
        <span className="truncate font-medium">{item.name}</span>
        {!accelerator && (
          <span className="max-w-20 shrink-0 truncate rounded-[4px] bg-raised px-1.5 text-hint text-muted">
            {item.itemTypeName}
          </span>
        )}
      </span>
      <span className="mt-0.5 text-hint text-faint">{`已有 ${item.redeemed}人兑换`}</span>
      <span className="mt-2.5 flex h-9 items-center justify-center rounded-s bg-raised transition-colors group-hover:bg-accent group-hover:text-on-accent">
        <EnergyIcon kind="card-energy" size={18} />
        <b className="ml-1.5 text-lead tabular-nums">{priceText(item.price, item.duration)}</b>
        {item.unit && <span className="ml-0.5 text-hint">{item.unit}</span>}
      </span>
      {item.tagLabel && (
        <span
          style={{ backgroundImage: `url(${stationImage('tag-featured-bg.png')})` }}
          className="absolute top-0 left-0 max-w-28 truncate bg-size-[100%_100%] pr-4 pl-3 text-hint leading-6 font-semibold text-white"
        >
          {item.tagLabel}
        </span>
      )}
    </button>
  );
});
