/*
 * Draws a guild as a cover card. From back to front it stacks the cover, a tint made of gradients
 * in the cover's colour, and the guild's name, avatars and member count. `ClickableCard` tracks
 * the pointer, and the cover plays while it is over the card. A click anywhere calls `onEnter`;
 * the team-up button has no handler, so its click bubbles to the card.
 */
import { memo } from 'react';
import { formatCompactCount } from '../../kit/display/compact-count.ts';
import { listOf, trimmedText } from '../../kit/record.ts';
import type { ListedGuild } from '../../service/guild/guild.ts';
import { GuildIcon } from '../../service/guild/guild-icon.tsx';
import { AvatarStack } from '../../service/people/avatar-stack.tsx';
import { ClickableCard } from './clickable-card.tsx';
import { CommunityCover } from './community-cover.tsx';
import { channelsOf, rgba } from './cover-colors.ts';
import { TeamUpButton } from './team-up-button.tsx';

interface CommunityRailCardProps {
  guild: ListedGuild;
  /** "rgb(r, g, b)", once the cover's colour is known. */
  gradientColor?: string;
  onEnter: (guild: ListedGuild) => void;
}

/** The cover's own colour darkens towards the text. The first gradient lies on top. */
function tintOf(color: string | undefined): string {
  // Without a known colour this is the default grey of `channelsOf`, so the card has a tint from
  // its first render.
  const tint = channelsOf(color);
  // A quarter of each channel darkens the colour but keeps its hue: 100, 138, 112 becomes 25, 35,
  // 28.
  const dark = tint.map((channel) => Math.round(channel * 0.25));
  return [
    'linear-gradient(transparent, rgba(7, 9, 14, 0.92)) bottom / 100% 88px no-repeat',
    `linear-gradient(100deg, ${rgba(tint, 0.06)}, rgba(0, 0, 0, 0.02) 48%, ${rgba(dark, 0.52)})`,
    `linear-gradient(rgba(7, 9, 14, 0.04), ${rgba(tint, 0.08)} 44%, ${rgba(dark, 0.82)})`,
  ].join();
}

/**
 * `memo` only helps if the caller passes a stable `onEnter`. From the ninth card on, the browser
 * may skip rendering the content while it is off screen; the fixed height keeps the card's space
 * meanwhile.
 */
export const CommunityRailCard = memo(({ guild, gradientColor, onEnter }: CommunityRailCardProps) => (
  <ClickableCard
    onClick={() => onEnter(guild)}
    className="h-37 transition duration-200 nth-[n+9]:[content-visibility:auto] hover:-translate-y-0.5 hover:shadow-lg hover:shadow-black/40 active:scale-98"
  >
    {(hovered) => (
      <>
        <CommunityCover
          cover={trimmedText(guild.cover_image)}
          playing={hovered}
          className="inset-0 transition-transform duration-300 group-hover:scale-104"
        />
        <div style={{ background: tintOf(gradientColor) }} className="absolute inset-0" />
        <div className="absolute inset-x-3.5 bottom-3 text-white">
          <div className="flex items-center gap-2.5">
            <GuildIcon icon={guild.avatar} className="size-8.5 rounded-m" />
            <h3 className="truncate text-lead font-semibold">{guild.name}</h3>
          </div>
          <div className="mt-1.5 flex items-center gap-2">
            <AvatarStack
              people={listOf(guild.member_avatars)
                .slice(0, 3)
                .map((avatar) => ({ avatar }))}
            />
            <span className="grow truncate text-hint text-white/80">
              {formatCompactCount(guild.member_count ?? 0)} 人开黑中
            </span>
            <TeamUpButton guildName={guild.name} />
          </div>
        </div>
      </>
    )}
  </ClickableCard>
));
