/*
 * Scrolls purchase chips sideways in an endless row and asks for more records when a loop ends.
 * The list comes from the caller; when it grows, the strip is remounted under a new key, and its
 * animation restarts with a duration that fits the new length.
 */
import { Picture } from '../../kit/display/picture.tsx';
import { DEFAULT_USER_AVATAR } from '../../service/pictures/cdn-url.ts';
import { DEFAULT_ITEM_IMAGE } from '../images.ts';
import type { ShopFeedRecord } from './feed-pager.ts';

/**
 * The width of a chip plus its margin, in pixels: w-65 is 260 and mr-6 is 24 at Tailwind's default
 * spacing. Change it together with the classes of Chip, or the duration no longer fits the row.
 */
const CHIP_WITH_GAP = 284;
/**
 * Keeps the speed the same for any length: 8 chips are 2272 pixels wide and get about 40.6
 * seconds.
 */
const PIXELS_PER_SECOND = 56;
const SHADE = 'pointer-events-none absolute inset-y-0 w-55 from-black/80';

interface FeedMarqueeRowProps {
  list: ShopFeedRecord[];
  hasMore: boolean;
  loading: boolean;
  /**
   * Called between two loops, and only if there is more to load and no load is running.
   */
  onLoopEnd: () => unknown;
  reverse?: boolean;
}

/**
 * The chips are rendered twice so that the second copy follows the first without a gap; it is
 * hidden from screen readers, which would otherwise read each purchase twice.
 */
export function FeedMarqueeRow({ list, hasMore, loading, onLoopEnd, reverse = false }: FeedMarqueeRowProps) {
  // biome-ignore lint/suspicious/noArrayIndexKey: the list only grows, and may hold a purchase twice.
  const chips = list.map((record, place) => <Chip key={`${record.id}-${place}`} record={record} />);
  return (
    <div className="relative h-7.5 overflow-hidden mask-x-from-92%">
      {list.length > 0 && (
        <div
          key={list.length}
          onAnimationIteration={() => hasMore && !loading && onLoopEnd()}
          style={{
            animationDuration: `${(CHIP_WITH_GAP * list.length) / PIXELS_PER_SECOND}s`,
            animationDirection: reverse ? 'reverse' : 'normal',
          }}
          className="energy-marquee flex w-max"
        >
          <ul className="flex">{chips}</ul>
          <ul aria-hidden="true" className="flex">
            {chips}
          </ul>
        </div>
      )}
      <div className={`left-0 bg-linear-to-r ${SHADE}`} />
      <div className={`right-0 bg-linear-to-l ${SHADE}`} />
    </div>
  );
}

function Chip({ record }: { record: ShopFeedRecord }) {
  return (
    <li className="mr-6 flex h-7.5 w-65 items-center gap-2 rounded-full bg-panel pr-2.5 pl-0.75 text-hint">
      <Picture
        src={record.avatarUrl}
        fallback={DEFAULT_USER_AVATAR}
        loading="eager"
        className="size-6 shrink-0 rounded-full object-cover"
      />
      <span className="grow truncate">
        {record.userName}
        <span className="text-faint"> 兑换了 </span>
        {record.itemName}
      </span>
      <Picture
        src={record.itemIconUrl}
        fallback={DEFAULT_ITEM_IMAGE}
        loading="eager"
        className="size-6 shrink-0 rounded-[4px] object-contain"
      />
    </li>
  );
}
