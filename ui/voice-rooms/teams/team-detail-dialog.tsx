/*
 * Renders the detail of one scheduled team: its start, game, note and seats, and the buttons that
 * act on it. The main button takes its label and disabled state from getScheduledTeamAction, and a
 * click hands the team to the operations, which work out the action again before sending anything.
 * The host gets a second button that first opens a confirmation, and the ending asked for is the
 * sole local state. Results come back through the busy and notice props.
 */
import { useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { CalendarIcon, PlusIcon } from '../../kit/display/icons.ts';
import { Tag } from '../../kit/display/tag.tsx';
import { ConfirmDialog } from '../../kit/layers/confirm-dialog.tsx';
import { TeamDialog } from './team-dialog.tsx';
import {
  freeSeats,
  getScheduledTeamAction,
  isOver,
  SCHEDULED_TEAM_STATUS,
  type ScheduledTeamItem,
} from './team-item.ts';
import { NameMark, seatsText, startText, type TeamViewProps } from './team-parts.tsx';

/**
 * Keyed by the ending that the team's status allows. The title doubles as the label of the host's
 * button.
 */
const ENDINGS = {
  finish: { title: '结束这场约局', content: '结束后将关闭本场语音房，报名记录会保留。确认结束？' },
  cancel: { title: '取消这场约局', content: '确认取消这场约局？' },
};

/**
 * The last line is what remains for an open team. Its 5 minutes repeat EARLY_START in
 * team-item.ts, so change both together.
 */
function footnoteOf({ status, cancelled }: ScheduledTeamItem): string {
  if (status === SCHEDULED_TEAM_STATUS.finished) return '约局已结束，感谢一起开黑';
  if (cancelled) return '这场约局已取消';
  if (status === SCHEDULED_TEAM_STATUS.started) return '所有队友进入同一语音房';
  return '开局前 5 分钟可开始，系统会提醒已报名队友';
}

export function TeamDetailDialog({ team, viewer, busy, operations, notice }: TeamViewProps & { notice: string }) {
  const action = getScheduledTeamAction(team, viewer);
  // A started team isn't over, so its host can still end it.
  const mayEnd = team.hostId === viewer.userId && !isOver(team);
  const ending = team.status === SCHEDULED_TEAM_STATUS.started ? 'finish' : 'cancel';
  // The confirmation closes when the team's status changes, so that confirming "cancel" can never finish the team.
  const [asked, setAsked] = useState<typeof ending>();

  return (
    <>
      <TeamDialog
        title={team.title}
        description="预约组队详情 · 报名后为你保留一个位置"
        onClose={() => operations.change({ detail: undefined })}
        footnote={footnoteOf(team)}
        footer={
          <>
            {mayEnd && (
              <Button disabled={busy} onClick={() => setAsked(ending)}>
                {ENDINGS[ending].title}
              </Button>
            )}
            <Button
              look="primary"
              ignoreDoubleClick
              busy={busy}
              disabled={action.disabled}
              onClick={() => operations.runScheduledTeamAction(team)}
            >
              {action.label}
            </Button>
          </>
        }
      >
        <div className="flex items-center gap-3.5 rounded-m bg-page p-4">
          <CalendarIcon className="size-7 text-accent" />
          <div className="min-w-0">
            <p className="text-title font-semibold tabular-nums">{startText(team, viewer.now)}</p>
            <p className="truncate text-note text-muted">{[team.game, team.style, '语音开黑'].join(' · ')}</p>
          </div>
        </div>
        <h3 className="mt-5 font-semibold">约局说明</h3>
        <p className="mt-1 text-note wrap-anywhere whitespace-pre-wrap text-muted select-text">
          {team.description || '暂时没有补充说明，到点一起开黑。'}
        </p>
        <div className="mt-5 mb-2 flex items-baseline justify-between">
          <h3 className="font-semibold">已报名的队友</h3>
          <span className="text-note text-muted tabular-nums">{seatsText(team)}</span>
        </div>
        <Seats team={team} userId={viewer.userId} />
        {notice && (
          <p role="status" className="mt-4 text-note text-muted">
            {notice}
          </p>
        )}
      </TeamDialog>
      <ConfirmDialog
        {...ENDINGS[ending]}
        open={mayEnd && asked === ending}
        onClose={() => setAsked(undefined)}
        onConfirm={() => {
          // Closes the confirmation before the request starts; the outcome appears later as the
          // notice.
          setAsked(undefined);
          // The finish flag is needed: without it, runScheduledTeamAction would take a started
          // team as one to enter.
          if (ending === 'finish') void operations.runScheduledTeamAction(team, { finish: true });
          else void operations.cancelScheduledTeamWithNotice(team.id);
        }}
      />
    </>
  );
}

/**
 * Draws the members first, then a dashed place for each free seat: capacity 4 with 2 members gives
 * two of them. A host who is in the room gets the in-room tag instead of the host tag.
 */
function Seats({ team, userId }: { team: ScheduledTeamItem; userId: string }) {
  // Shared by taken and free seats, so that both have the same height in the grid.
  const seat = 'flex h-12 items-center gap-2.5 rounded-m border px-3';
  return (
    <ul className="grid grid-cols-2 gap-2">
      {team.members.map(({ id, name, inRoom }) => (
        <li key={id} className={`${seat} border-transparent bg-page`}>
          <NameMark name={name} className="size-7 text-note" />
          <span className="grow truncate">{id === userId ? '我' : name}</span>
          {inRoom ? <Tag tone="success">已进房</Tag> : id === team.hostId && <Tag>发起人</Tag>}
        </li>
      ))}
      {[...Array(freeSeats(team)).keys()].map((place) => (
        <li key={place} className={`${seat} border-dashed border-white/12 text-note text-faint`}>
          <PlusIcon className="mx-1.5 size-4" />
          等一位队友
        </li>
      ))}
    </ul>
  );
}
