import { formatCompactCount } from '../../kit/display/compact-count.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { listOf } from '../../kit/record.ts';
import type { ListedGuild } from '../../service/guild/guild.ts';
import { GuildIcon } from '../../service/guild/guild-icon.tsx';
import { AvatarStack } from '../../service/people/avatar-stack.tsx';
import { DEFAULT_GUILD_COVER, guildCoverUrl } from '../../service/pictures/cdn-url.ts';
import { ClickableCard } from '../cards/clickable-card.tsx';
import { channelsOf, rgba } from '../cards/cover-colors.ts';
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
  const background = `linear-gradient(${rgba(tint, 0)} 29.833%, ${rgba(tint, 0.8)} 50%, ${rgba(tint, 1)} 70%)`;
  const teamAvatars = listOf(guild.member_avatars).map((avatar, place) => ({
    avatar,
    userId: guild.member_user_ids?.[place],
  }));
  return (
    <ClickableCard
      onClick={onClick}
      className="h-52 text-white transition duration-200 hover:-translate-y-0.5 hover:shadow-lg hover:shadow-black/40 active:scale-98"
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
            className="absolute top-3 right-3 h-6 rounded-full bg-black/55 px-2.5"
          />
          <div className="absolute inset-x-3 top-26.75 flex items-center gap-2.5">
            <GuildIcon icon={guild.avatar} className="size-10.5 rounded-m" />
            <h4 className="truncate text-lead font-semibold text-shadow-sm">{guild.name}</h4>
          </div>
          <div className="absolute inset-x-3 bottom-3.5 flex items-center gap-1.5">
            <AvatarStack people={teamAvatars} size={28} overlap={8} />
            <span className="grow truncate text-hint text-shadow-sm">
              {formatCompactCount(guild.member_count ?? 0)}人开黑中
            </span>
            <TeamUpButton guildName={guild.name} />
          </div>
        </>
      )}
    </ClickableCard>
  );
}
