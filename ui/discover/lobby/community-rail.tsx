/*
 * Lays communities out in a sideways scrolling grid of two rows, with arrows that appear only
 * where there is more to see. Scroll position is the source of truth: an arrow merely scrolls the
 * band, and the scroll event then updates the two flags that decide which arrows exist. Cards are
 * reordered beforehand, because the grid fills column by column.
 */
import { memo, useEffect, useRef, useState } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { ChevronLeftIcon, ChevronRightIcon } from '../../kit/display/icons.ts';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import type { ListedGuild } from '../../service/guild/guild.ts';
import { CommunityRailCard } from '../cards/community-rail-card.tsx';
import { useCoverColors } from '../cards/cover-colors.ts';
import { arrangeRailPages, RAIL_GAP } from './lobby-layout.ts';

interface CommunityRailProps {
  guilds: readonly ListedGuild[];
  loading: boolean;
  columns: number;
  cardWidth: number;
  /**
   * The rail is memoized, so a handler that is new on each render would make it render again each
   * time.
   */
  onEnter: (guild: ListedGuild) => void;
}

/**
 * Hidden arrows are only transparent, so they can still be reached by keyboard and show themselves
 * when focused.
 */
const arrow =
  'absolute top-1/2 z-1 -translate-y-1/2 opacity-0 shadow-float group-hover/rail:opacity-100 focus-visible:opacity-100';

/** The official communities in two rows. Its arrows show while the pointer is over the `group/rail` around it. */
export const CommunityRail = memo(({ guilds, loading, columns, cardWidth, onEnter }: CommunityRailProps) => {
  const band = useRef<HTMLDivElement>(null);
  const colors = useCoverColors(guilds);
  const [hasPrevious, setHasPrevious] = useState(false);
  const [hasNext, setHasNext] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: more or wider cards change the scroll width.
  useEffect(() => {
    const element = band.current;
    if (!element) return;
    const read = () => {
      // The pixel of tolerance, here and below, absorbs fractional scroll positions, which could
      // otherwise leave an arrow standing at the very end.
      setHasPrevious(element.scrollLeft > 1);
      setHasNext(element.scrollLeft + element.clientWidth < element.scrollWidth - 1);
    };
    // An observer reports once as soon as it starts observing, which gives the first reading
    // without a separate call. It watches the band's own box and not its content, hence the
    // effect's dependencies.
    const sizes = new ResizeObserver(read);
    sizes.observe(element);
    element.addEventListener('scroll', read, { passive: true });
    return () => {
      sizes.disconnect();
      element.removeEventListener('scroll', read);
    };
  }, [guilds.length, cardWidth]);

  // Moves by the visible width less one card, but at least by one card. With cards of 370 in a
  // band of 1142 that is 772, exactly two cards and their gaps; in a band of 370 it is 386.
  const turn = (direction: 1 | -1) =>
    band.current?.scrollBy({ left: direction * Math.max(cardWidth + RAIL_GAP, band.current.clientWidth - cardWidth) });

  return (
    <section aria-label="官方社区" className="relative">
      <div
        ref={band}
        style={{ gridAutoColumns: cardWidth, columnGap: RAIL_GAP }}
        className="grid grid-flow-col grid-rows-[148px_148px] gap-y-3 overflow-x-auto scroll-smooth py-3 [scrollbar-width:none] empty:hidden"
      >
        {loading && [...Array(2 * columns).keys()].map((place) => <Skeleton key={place} className="rounded-m" />)}
        {arrangeRailPages(guilds, columns).map((guild) => (
          <CommunityRailCard key={guild.id} guild={guild} gradientColor={colors[guild.id]} onEnter={onEnter} />
        ))}
      </div>
      {hasPrevious && (
        <IconButton
          label="上一组社区"
          look="filled"
          round
          tip={false}
          onClick={() => turn(-1)}
          className={`-left-3 ${arrow}`}
        >
          <ChevronLeftIcon />
        </IconButton>
      )}
      {hasNext && (
        <IconButton
          label="下一组社区"
          look="filled"
          round
          tip={false}
          onClick={() => turn(1)}
          className={`-right-3 ${arrow}`}
        >
          <ChevronRightIcon />
        </IconButton>
      )}
    </section>
  );
});
