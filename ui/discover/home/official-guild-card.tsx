/*
 * Draws an official community as a card whose cover fades into its own colour towards the bottom.
 * The colour is parsed once into channels, which then decide both the gradient and whether the
 * text on it is dark or light. Layers are stacked in document order: picture, gradient, then the
 * counts, name and team-up button.
 */
import { formatCompactCount } from '../../kit/display/compact-count.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { listOf } from '../../kit/record.ts';
import type { ListedGuild } from '../../service/guild/guild.ts';
import { GuildIcon } from '../../service/guild/guild-icon.tsx';
import { AvatarStack } from '../../service/people/avatar-stack.tsx';
import { DEFAULT_GUILD_COVER, guildCoverUrl } from '../../service/pictures/cdn-url.ts';
import { ClickableCard } from '../cards/clickable-card.tsx';
import { channelsOf, isPale, rgba } from '../cards/cover-colors.ts';
import { OnlineCount } from '../cards/online-count.tsx';
import { TeamUpButton } from '../cards/team-up-button.tsx';

interface OfficialGuildCardProps {
  guild: ListedGuild;
  /** The cover's colour, which tints the lower part of the card. */
  gradientFrom?: string;
  onClick: () => void;
}

export function OfficialGuildCard({ guild, gradientFrom, onClick }: OfficialGuildCardProps) {
  const tint = channelsOf(gradientFrom);
  // With no direction given, the gradient runs from top to bottom. The cover is untinted down to
  // about 30%, and the tint is solid from 70% on, so the name and the footer stand on a nearly
  // even colour.
  const background = `linear-gradient(${rgba(tint, 0)} 29.833%, ${rgba(tint, 0.8)} 50%, ${rgba(tint, 1)} 70%)`;
  // White text would fade into a pale tint, so such a card gets the dark window colour without a
  // shadow.
  const text = isPale(tint) ? 'text-window' : 'text-white text-shadow-sm';
  // Avatars and user ids are parallel lists matched by position. A missing or shorter id list
  // leaves `userId` undefined, and the avatar is still passed on.
  const teamAvatars = listOf(guild.member_avatars).map((avatar, place) => ({
    avatar,
    userId: guild.member_user_ids?.[place],
  }));
  return (
    <ClickableCard
      onClick={onClick}
      className="h-52 transition duration-200 hover:-translate-y-0.5 hover:shadow-lg hover:shadow-black/40 active:scale-98"
    >
      {() => (
        <>
          <Picture
            src={guildCoverUrl(guild.cover_image)}
            fallback={DEFAULT_GUILD_COVER}
            className="size-full object-cover"
          />
          <div style={{ background }} className="absolute inset-0" />
          <OnlineCount
            count={formatCompactCount(guild.online_count ?? 0)}
            className="absolute top-3 right-3 h-6 rounded-full bg-black/55 px-2.5 text-white"
          />
          <div className={`absolute inset-x-3 top-26.75 flex items-center gap-2.5 ${text}`}>
            <GuildIcon icon={guild.avatar} className="size-10.5 rounded-m" />
            <h4 className="truncate text-lead font-semibold">{guild.name}</h4>
          </div>
          <div className={`absolute inset-x-3 bottom-3.5 flex items-center gap-1.5 ${text}`}>
            <AvatarStack people={teamAvatars} size={28} overlap={8} dropsLast />
            <span className="shrink-0 grow text-hint">{formatCompactCount(guild.member_count ?? 0)}人开黑中</span>
            <TeamUpButton guildName={guild.name} />
          </div>
        </>
      )}
    </ClickableCard>
  );
}
