/*
 * Shows a guild's scheduled teams as cards with filters, and opens the dialogs for creating a team
 * and for its details. `useTeamBoard` holds the filter range, the teams and the operations, which
 * the cards and the detail dialog share. Whether the create dialog is open belongs to the parent
 * instead. A new team leads back to the hook: the board changes the range, reloads the teams and
 * shows a notice.
 */
import { Button } from '../../kit/controls/button.tsx';
import { Chips } from '../../kit/controls/chips.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { CalendarIcon, PlusIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import type { Game } from '../../service/game.ts';
import { SCHEDULED_TEAM_GAME_PRESETS } from '../../service/guild/scheduled-team.ts';
import type { EnterRoom } from '../../service/room/team-room.ts';
import { CreateTeamDialog } from './create-team-dialog.tsx';
import { TeamCard } from './team-card.tsx';
import { TeamDetailDialog } from './team-detail-dialog.tsx';
import { reloadTeams } from './team-queries.ts';
import { MY_TEAMS, useTeamBoard } from './use-team-board.ts';

interface ScheduledTeamBoardProps {
  /** Also pass this as the `key`: the board must remount for another guild. */
  guildId: string;
  /**
   * May be empty; the presets then take its place.
   */
  games: readonly Game[];
  /**
   * Passed to the board's hook and also preselected in the create dialog.
   */
  selectedGameName?: string;
  /**
   * Owned by the parent. The board only asks for a change, through `onCreate` and `onCloseCreate`.
   */
  createOpen: boolean;
  onCreate: () => void;
  onCloseCreate: () => void;
  onCreated: () => void;
  onJoinRoom: EnterRoom;
}

const SCOPES = [
  { value: 'all', label: '全部约局' },
  { value: 'mine', label: '我参与的' },
] as const;
const DAYS = [
  { value: 'all', label: '全部时间' },
  { value: 'today', label: '今天' },
  { value: 'tomorrow', label: '明天' },
] as const;
/**
 * Keyed by the values in `SCOPES`, so a new scope needs its own texts here. The chosen day makes
 * no difference to them.
 */
const NO_TEAMS = {
  all: { title: '这个时间还没有约局', hint: '换个筛选条件，或发起一场自己的约局。' },
  mine: { title: '还没有参与的约局', hint: '找到合适的时间和玩法，提前留个位置。' },
};

export function ScheduledTeamBoard({ guildId, selectedGameName, onJoinRoom, ...hall }: ScheduledTeamBoardProps) {
  const board = useTeamBoard(guildId, selectedGameName, onJoinRoom);
  const { operations, viewer, busy, notice, range, setRange, teams, loadError, detail } = board;
  // Serves two purposes: the names become the choices in the create dialog, and each card finds
  // its game here by exact name. A team whose game is not in the list gets a card without a
  // `game`.
  const games = hall.games.length > 0 ? hall.games : SCHEDULED_TEAM_GAME_PRESETS;

  // Teams that are already there stay visible during a reload or after a failed one. With no
  // teams, loading comes first, and the empty state appears only without a load error, so a failed
  // request is not presented as an empty board.
  return (
    <div className="flex h-full flex-col gap-4 overflow-y-auto pt-1 pr-3 pb-5 pl-5 [scrollbar-gutter:stable]">
      <div className="flex items-center gap-3">
        <span className="grid size-11 place-items-center rounded-m bg-accent-soft text-accent">
          <CalendarIcon className="size-6" />
        </span>
        <div>
          <h2 className="text-lead font-semibold">先约好时间，再一起开黑</h2>
          <p className="text-note text-muted">下课后、晚饭后，把今晚的队友提前约好。</p>
        </div>
      </div>
      <div className="flex flex-wrap justify-between gap-2">
        <Chips
          label="约局范围"
          chips={SCOPES}
          value={range.scope}
          onChange={(scope) => setRange({ ...range, scope })}
        />
        <Chips label="开局日期" chips={DAYS} value={range.day} onChange={(day) => setRange({ ...range, day })} />
      </div>
      <MessageLine onRetry={() => reloadTeams(guildId)}>{loadError}</MessageLine>
      <MessageLine tone="info" onDismiss={() => operations.change({ notice: '' })}>
        {notice}
      </MessageLine>
      {teams.length > 0 ? (
        <div className="grid grid-cols-[repeat(auto-fill,minmax(min(270px,100%),1fr))] gap-4">
          {teams.map((team, place) => (
            <TeamCard
              key={team.id}
              {...{ team, place, viewer, operations }}
              busy={busy.has(team.id)}
              game={games.find(({ name }) => name === team.game)}
            />
          ))}
        </div>
      ) : board.loading ? (
        <div aria-live="polite" className="my-auto">
          <EmptyState icon={<CalendarIcon />} title="正在加载预约组队" hint="正在同步高校服务器里的最新约局。" />
        </div>
      ) : (
        !loadError && (
          <EmptyState icon={<CalendarIcon />} {...NO_TEAMS[range.scope]} className="my-auto">
            <Button size="s" onClick={hall.onCreate}>
              <PlusIcon />
              发起预约
            </Button>
          </EmptyState>
        )
      )}
      {hall.createOpen && (
        <CreateTeamDialog
          guildId={guildId}
          gameNames={games.map(({ name }) => name)}
          selectedGameName={selectedGameName}
          onClose={hall.onCloseCreate}
          onCreated={() => {
            // Runs before the dialog asks to be closed. The reload is not awaited, so the range,
            // the parent and the notice are updated without waiting for the new list, and the
            // notice appears even if the team is not in it yet.
            setRange(MY_TEAMS);
            void reloadTeams(guildId);
            hall.onCreated();
            operations.change({ notice: '预约已发布，其他同学可以报名了。', now: Date.now() });
          }}
        />
      )}
      {detail && (
        <TeamDetailDialog
          key={detail.id}
          team={detail}
          busy={busy.has(detail.id)}
          {...{ viewer, operations, notice }}
        />
      )}
    </div>
  );
}
