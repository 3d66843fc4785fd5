/*
 * Draws one scheduled team as a card: its game and start time on a tinted banner, its title,
 * style, note and host below, and a footer with its state and two buttons. The card keeps no
 * state. What it shows is derived from the team and the `viewer`, and both buttons hand the team
 * to the shared `operations`.
 */
import { Button } from '../../kit/controls/button.tsx';
import { ArrowRightIcon, ClockIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import type { Game } from '../../service/game.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import { freeSeats, getScheduledTeamAction, isMember, teamStateText } from './team-item.ts';
import { NameMark, seatsText, startText, type TeamViewProps } from './team-parts.tsx';

/**
 * These must be six-digit hex colours, because the banner appends two more digits for the opacity:
 * `#29b7b4` becomes `#29b7b459` on one side of the gradient and `#29b7b40d`, which is far fainter,
 * on the other.
 */
const TONES = ['#29b7b4', '#8581dd', '#c69b56'];

interface TeamCardProps extends TeamViewProps {
  /** The card's index in the list, which determines its colour. */
  place: number;
  /**
   * Supplies only the pictures. The name on the card comes from `team.game`, so it appears even
   * when no matching game was found.
   */
  game?: Game;
}

export function TeamCard({ team, viewer, busy, operations, place, game }: TeamCardProps) {
  // Affects the border, the tag and the look of the action button, but not whether the button can
  // be pressed; that is up to `action`.
  const joined = isMember(team, viewer.userId);
  const action = getScheduledTeamAction(team, viewer);
  // The colours repeat after the third card: place 4 gives 4 % 3 = 1, the second colour. A card's
  // colour follows its position, so it can change when the list does.
  const tone = TONES[place % TONES.length];
  // An icon path under `/images/` is used as it is; other values, including a missing one, go
  // through `cdnUrl`. The cover has no such exception.
  const icon = game?.icon_url?.startsWith('/images/') ? game.icon_url : cdnUrl(game?.icon_url);
  // The footer counts the free seats only when `teamStateText` returns null or undefined; an empty
  // string would leave the line blank. The note uses `||` instead, so an empty description is
  // replaced by the default text.
  return (
    <article
      aria-label={team.title}
      className={`flex h-53.5 flex-col overflow-hidden rounded-m border bg-raised ${joined ? 'border-accent/55' : 'border-transparent'}`}
    >
      <div className="relative h-16 shrink-0 bg-window">
        <Picture src={cdnUrl(game?.cover_url)} fallback={null} className="size-full object-cover opacity-40" />
        <div
          style={{ backgroundImage: `linear-gradient(100deg, ${tone}59, ${tone}0d)` }}
          className="absolute inset-0 flex flex-col justify-center gap-0.5 px-3 text-white"
        >
          <p className="flex items-center gap-1.5 text-hint">
            <Picture src={icon} fallback={null} className="size-4 rounded-[4px]" />
            <span className="truncate">{team.game}</span>
          </p>
          <p className="flex items-center gap-1.5 text-hint">
            <ClockIcon className="size-4" />
            <time dateTime={team.startsAt} className="text-lead font-semibold tabular-nums">
              {startText(team, viewer.now)}
            </time>
            开局
          </p>
        </div>
      </div>
      <div className="flex grow flex-col justify-between px-3 py-2 text-hint text-muted">
        <div className="flex items-center justify-between gap-2">
          <h3 className="truncate text-body font-semibold text-text">{team.title}</h3>
          {joined && <Tag>已加入</Tag>}
        </div>
        <div className="flex gap-1.5">
          <Tag tone="quiet">{team.style}</Tag>
          <Tag tone="quiet">语音开黑</Tag>
        </div>
        <p className="truncate">{team.description || '到点一起开黑，欢迎同学上车。'}</p>
        <p className="flex items-center gap-1.5 whitespace-nowrap">
          <NameMark name={team.hostName} className="size-5 text-[11px]" />
          <span className="truncate">{team.hostName}</span>
          <span className="grow text-faint">发起</span>
          <span className="tabular-nums">{seatsText(team)}</span>
        </p>
      </div>
      <footer className="mx-3 flex h-11 shrink-0 items-center gap-1 border-t border-line">
        <p className="grow truncate text-hint text-muted">
          {teamStateText(team, viewer.now) ?? (
            <>
              还差 <b className="text-accent">{freeSeats(team)}</b> 人
            </>
          )}
        </p>
        <Button
          look="ghost"
          size="s"
          onClick={() => operations.change({ detail: { id: team.id, listed: team } })}
          className="px-2"
        >
          详情
        </Button>
        <Button
          look={joined ? 'plain' : 'primary'}
          size="s"
          ignoreDoubleClick
          busy={busy}
          disabled={action.disabled}
          onClick={() => operations.runScheduledTeamAction(team)}
          className="px-2.5"
        >
          {action.label}
          {!joined && !action.disabled && <ArrowRightIcon className="size-3.5" />}
        </Button>
      </footer>
    </article>
  );
}
