/*
 * Draws a guild as a card with its cover above a block of text. On hover or focus the block grows
 * over the cover, and the description, cut at two lines before, is shown in full and can scroll.
 * The name is a button without a handler: it takes the keyboard focus, and its click bubbles to
 * the card, which calls `onClick` with the guild. The grid's classes and the matching column count
 * are exported alongside.
 */
import { memo } from 'react';
import { formatCompactCount } from '../../kit/display/compact-count.ts';
import { textOf, trimmedText } from '../../kit/record.ts';
import type { ListedGuild } from '../../service/guild/guild.ts';
import { ServerIdChip, ServerLevelChip } from '../../service/guild/guild-chips.tsx';
import { GuildIcon } from '../../service/guild/guild-icon.tsx';
import { ClickableCard } from './clickable-card.tsx';
import { CommunityCover } from './community-cover.tsx';
import { OnlineCount } from './online-count.tsx';

/** As many columns of at least 220 px as fit. */
export const COMMUNITY_GRID = 'grid grid-cols-[repeat(auto-fill,minmax(220px,1fr))] gap-4';

/**
 * Must agree with `COMMUNITY_GRID`. For n columns the grid needs 220n + 16(n - 1) px, so the width
 * plus one gap is divided by 236. At 692 px that gives 708 / 236 = 3 columns, at 691 px only 2. A
 * narrower space than 220 px still has one column, as in the CSS.
 */
export const communityColumns = (width: number) => Math.max(1, Math.floor((width + 16) / 236));

interface FeaturedCommunityCardProps {
  guild: ListedGuild;
  onClick: (guild: ListedGuild) => void;
}

/**
 * The hover state lives in `ClickableCard`, so a moving pointer calls the `children` function
 * again but doesn't re-render this component. `discover_cover_image` takes precedence over
 * `cover_image` when it holds text.
 */
export const FeaturedCommunityCard = memo(({ guild, onClick }: FeaturedCommunityCardProps) => {
  // The chip needs both the flag and an id that isn't blank after trimming.
  const sid = guild.sid_enabled ? textOf(guild.sid).trim() : '';
  return (
    <ClickableCard
      data-featured-channel-card={guild.id}
      onClick={() => onClick(guild)}
      className="h-71.5 nth-[n+9]:[content-visibility:auto]"
    >
      {(hovered) => (
        <>
          <CommunityCover
            cover={trimmedText(guild.discover_cover_image) || trimmedText(guild.cover_image)}
            playing={hovered}
            className="inset-x-0 top-0 h-34 transition-[filter] duration-300 group-hover:brightness-68"
          />
          <div className="absolute inset-x-0 bottom-0 flex h-37 flex-col bg-raised px-4 pt-6 pb-2.5 transition-[height] duration-300 group-focus-within:h-45 group-hover:h-45">
            <div className="absolute inset-x-0 bottom-full h-16 bg-linear-to-t from-raised opacity-0 transition-opacity duration-300 group-focus-within:opacity-100 group-hover:opacity-100" />
            <GuildIcon icon={guild.avatar} className="absolute -top-6 left-4 size-11 rounded-m ring-3 ring-raised" />
            <button type="button" className="shrink-0 truncate text-left text-lead font-semibold">
              {guild.name}
            </button>
            <div className="mt-0.5 flex gap-1.5">
              {sid && <ServerIdChip sid={sid} />}
              <ServerLevelChip guildLevel={guild.guild_level} />
            </div>
            <section
              // biome-ignore lint/a11y/noNoninteractiveTabindex: a long description is scrolled with the keys.
              tabIndex={0}
              aria-label={`${guild.name}社区简介`}
              className="mt-1.5 min-h-0 grow overflow-hidden text-hint wrap-anywhere text-faint transition-colors duration-300 group-focus-within:overflow-y-auto group-focus-within:text-text group-hover:overflow-y-auto group-hover:text-text"
            >
              <p className="line-clamp-2 group-focus-within:line-clamp-none group-hover:line-clamp-none">
                {guild.description}
              </p>
            </section>
            <footer className="mt-1 flex h-5 shrink-0 items-center justify-between gap-2 text-hint text-muted">
              <OnlineCount count={formatCompactCount(guild.online_count ?? 0)} />
              <span className="max-w-22 truncate text-faint">{trimmedText(guild.game_name)}</span>
            </footer>
          </div>
        </>
      )}
    </ClickableCard>
  );
});
