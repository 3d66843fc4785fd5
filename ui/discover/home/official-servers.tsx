/*
 * Pages through the official communities with an animation between pages. `page` is the page asked
 * for and `shown` the one on screen; they differ only while the old trio slides out. A click
 * changes `page`, which starts the exit and the request for the new page together, and the timeout
 * then copies `page` into `shown`, which mounts the new grid.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { ChevronLeftIcon, ChevronRightIcon } from '../../kit/display/icons.ts';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { useTimeout } from '../../kit/hooks/use-timeout.ts';
import { listOf } from '../../kit/record.ts';
import { useRouter } from '../../kit/router.ts';
import { guildPath } from '../../service/guild/channel-path.ts';
import { useCoverColors } from '../cards/cover-colors.ts';
import { OFFICIAL_PAGE_SIZE, officialPageQuery } from '../discover-queries.ts';
import { OfficialGuildCard } from './official-guild-card.tsx';

/**
 * Equals the grid's `duration-200`; a shorter wait would cut the exit off, a longer one would
 * leave a gap.
 */
const SLIDE_MS = 200;

/** The official communities, three at a time. The trio on screen slides out before the next one slides in. */
export function OfficialServers() {
  const router = useRouter();
  const [page, setPage] = useState(1);
  // The entry classes are stored with the page because `forward` is false after the swap,
  // whichever way the user went. They start empty, so the first trio appears without sliding.
  const [shown, setShown] = useState({ page, enters: '' });
  // While this page has no data its total counts as 0, which disables the next button until the
  // end of the list is known.
  const { data: wanted } = useQuery(officialPageQuery(page));
  const { data: onScreen, isPending } = useQuery(officialPageQuery(shown.page));
  const colors = useCoverColors(listOf(wanted?.list));

  const forward = page > shown.page;
  // The `starting:` styles apply only when an element is first rendered, so the grid is keyed by
  // `shown.page` to be mounted anew.
  const enters = `starting:opacity-0 ${forward ? 'starting:translate-x-15' : 'starting:-translate-x-15'}`;
  useTimeout(() => setShown({ page, enters }), page === shown.page ? undefined : SLIDE_MS, page);
  // From page 1 to 2 the old trio leaves to the left and the new one comes in from the right.
  const leaves = `opacity-0 ${forward ? '-translate-x-15' : 'translate-x-15'}`;

  return (
    <section aria-label="官方服务器">
      <header className="flex h-13 items-center gap-2">
        <h3 className="grow text-title font-semibold">官方服务器</h3>
        <IconButton
          label="上一页"
          look="filled"
          round
          tip={false}
          disabled={page <= 1}
          onClick={() => setPage(page - 1)}
        >
          <ChevronLeftIcon />
        </IconButton>
        <IconButton
          label="下一页"
          look="filled"
          round
          tip={false}
          disabled={page * OFFICIAL_PAGE_SIZE >= (wanted?.total ?? 0)}
          onClick={() => setPage(page + 1)}
        >
          <ChevronRightIcon />
        </IconButton>
      </header>
      <div
        key={shown.page}
        className={`grid min-h-52 grid-cols-3 gap-3 transition duration-200 ease-out ${page === shown.page ? shown.enters : leaves}`}
      >
        {isPending && [1, 2, 3].map((place) => <Skeleton key={place} className="rounded-m" />)}
        {onScreen?.list.map((guild) => (
          <OfficialGuildCard
            key={guild.id}
            guild={guild}
            gradientFrom={colors[guild.id]}
            onClick={() => void router.push(guildPath(guild.id))}
          />
        ))}
      </div>
    </section>
  );
}
