/*
 * Fills the left half of the exchange dialog with the item's type, picture, name, tag and
 * description. An avatar frame is shown around the user's own avatar in a mock profile, and other
 * items as a floating picture. The description is HTML, so it goes through `SafeHtml`, and its
 * links are handed to `openHttpLink`.
 */
import { Picture } from '../../kit/display/picture.tsx';
import { SafeHtml } from '../../kit/html/safe-html.tsx';
import { openHttpLink } from '../../service/window/links.ts';
import { ITEM_PLACEHOLDER } from '../images.ts';
import { AvatarFramePreview } from './avatar-frame-preview.tsx';
import { isAcceleratorItem, isAvatarFrameItem, type ShopItemView } from './shop-item.ts';

export function ExchangeItemPreview({ item, avatar }: { item: ShopItemView; avatar: string }) {
  // `avatar` is used for avatar frames only. The description's box has a fixed height of 60
  // pixels, exactly its limit of three lines of 20, so a short text doesn't shift the name above
  // it.
  return (
    <div className="flex w-111 shrink-0 flex-col bg-window bg-radial-[at_50%_42%] from-accent/18 to-transparent to-60% p-7">
      <p className="max-w-full self-start truncate rounded-full bg-white/10 px-3 py-1 text-hint">{item.itemTypeName}</p>
      <div className="grid grow place-items-center">
        {isAvatarFrameItem(item) ? (
          <ProfileMockUp frame={item.image} avatar={avatar} />
        ) : (
          <Picture
            src={item.image}
            fallback={ITEM_PLACEHOLDER}
            className={`energy-float object-contain ${isAcceleratorItem(item) ? 'h-42.5 w-54 -rotate-10' : 'h-45 w-47.5'}`}
          />
        )}
      </div>
      <div className="flex items-center gap-2">
        <h2 className="truncate text-title font-semibold">{item.name}</h2>
        {item.tagLabel && (
          <span className="max-w-28 shrink-0 truncate rounded-[4px] bg-danger-fill px-1.5 text-hint font-semibold text-white">
            {item.tagLabel}
          </span>
        )}
      </div>
      <SafeHtml
        html={item.description || '兑换后可在背包或对应权益入口查看。'}
        onOpenLink={openHttpLink}
        className="mt-2 line-clamp-3 h-15 text-note leading-5 text-muted [&_a]:text-accent"
      />
    </div>
  );
}

/**
 * The negative margin of 86 pixels is half the preview's size of 172, which puts the centre of the
 * avatar on the lower edge of the grey banner. Change the two together. The bars below merely
 * suggest lines of text.
 */
function ProfileMockUp({ frame, avatar }: { frame: string; avatar: string }) {
  return (
    <div className="relative h-72 w-64 overflow-hidden rounded-l bg-white shadow-float">
      <div className="h-26 bg-[#c9ced7]" />
      <AvatarFramePreview frame={frame} avatar={avatar} size={172} mode="always" className="mx-auto -mt-21.5" />
      <div className="mt-2 grid justify-items-center gap-3 *:h-2.5 *:rounded-full *:bg-[#e1e4e9]">
        <div className="w-24" />
        <div className="w-48" />
        <div className="w-36" />
      </div>
    </div>
  );
}
