/*
 * Shows up to three of a guild's newest open or started teams as cards that link to its recruit
 * tab. A card's link carries the team's id in `scheduled_team`, which useTeamBoard reads to open
 * the detail there. The teams come from homeTeamsQuery as the service sends them, without
 * normalizing, and reloadTeams invalidates that query after an operation on the board.
 */
import { useQuery } from '@tanstack/react-query';
import type { MouseEvent } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { ArrowRightIcon } from '../../kit/display/icons.ts';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { useRoute, useRouter } from '../../kit/router.ts';
import { buildChannelTabPath } from '../../service/guild/channel-path.ts';
import type { ScheduledTeam } from '../../service/guild/scheduled-team.ts';
import { SCHEDULED_TEAM_STATUS } from './team-item.ts';
import { homeTeamsQuery } from './team-queries.ts';

export interface UniversityTeamsSectionProps {
  guildId: string;
}

/**
 * Cancelled and finished teams are left out of the section.
 */
const { open, started } = SCHEDULED_TEAM_STATUS;
const START = { month: 'numeric', day: 'numeric', hour: '2-digit', minute: '2-digit' } as const;
/** As high as a card with one line of description, so that the feed below doesn't jump. */
const BLOCK = 'min-h-26 rounded-m';

/**
 * Newest means created last, not starting last. The filter makes a copy, so the sort doesn't
 * reorder the cached list. Defined outside the component, it stays the same function between
 * renders, and the query needn't select again for unchanged data.
 */
const newestTeams = (teams: ScheduledTeam[]) =>
  teams
    .filter(({ status }) => status === open || status === started)
    .sort((a, b) => Date.parse(b.created_at) - Date.parse(a.created_at))
    .slice(0, 3);

/** The newest scheduled teams of a university guild, as links into its board. */
export function UniversityTeamsSection({ guildId }: UniversityTeamsSectionProps) {
  const router = useRouter();
  // Built from the current route's values, so it may already have a query; the cards' links
  // therefore choose between "?" and "&" before adding the id.
  const hall = buildChannelTabPath(guildId, 'recruit', useRoute().values);
  const {
    data: teams = [],
    isLoading,
    isError,
    refetch,
  } = useQuery({ ...homeTeamsQuery(guildId), select: newestTeams });
  // Gives a link a real address while the router does the navigation.
  const linkTo = (href: string) => ({
    href,
    draggable: false,
    onClick(event: MouseEvent) {
      // Without this the browser would follow the address itself and load the page anew.
      event.preventDefault();
      void router.push(href);
    },
  });

  // The skeleton stands for the first load, so a later refetch leaves the cards in place. A failed
  // refetch, however, replaces them with the retry message, because the error is tested before the
  // teams.
  return (
    <section aria-label="本校组队" aria-busy={isLoading}>
      <div className="mb-2.5 flex items-center justify-between">
        <h2 className="text-lead font-semibold">本校组队</h2>
        <a {...linkTo(hall)} className="flex h-6 items-center gap-1 text-note text-accent hover:brightness-112">
          发起组队
          <ArrowRightIcon className="size-3.5" />
        </a>
      </div>
      {isLoading ? (
        <Skeleton className={BLOCK} />
      ) : isError || teams.length === 0 ? (
        <p className={`${BLOCK} flex items-center justify-center bg-panel text-note text-muted`}>
          {isError ? '组队内容加载失败，' : '暂无本校组队，前往招募大厅发起组队。'}
          {isError && (
            <Button look="ghost" size="s" onClick={() => refetch()} className="px-1 text-accent">
              点击重试
            </Button>
          )}
        </p>
      ) : (
        <div className="grid grid-cols-3 gap-3">
          {teams.map((team) => (
            <a
              key={team.id}
              {...linkTo(`${hall}${hall.includes('?') ? '&' : '?'}scheduled_team=${team.id}`)}
              className={`${BLOCK} flex flex-col gap-1.5 bg-raised p-3.5 text-hint text-muted transition-colors hover:bg-hover`}
            >
              <span className="flex items-baseline justify-between gap-2">
                <span className="truncate text-body font-semibold text-text">{team.title}</span>
                <span className="shrink-0 tabular-nums">{`${team.member_count}/${team.capacity} 人`}</span>
              </span>
              {team.description && <span className="line-clamp-2 wrap-anywhere">{team.description}</span>}
              <span className="mt-auto flex gap-2 whitespace-nowrap">
                <span className="truncate">{team.host_name}</span>
                <span className="grow truncate">{team.game}</span>
                {team.status === started ? (
                  <span className="text-success">开黑中</span>
                ) : (
                  <time dateTime={team.starts_at}>{new Date(team.starts_at).toLocaleString('zh-CN', START)}</time>
                )}
              </span>
            </a>
          ))}
        </div>
      )}
    </section>
  );
}
