import { createStore } from '../../kit/store.ts';
import { toggled } from '../../kit/toggled.ts';
import { getErrorMessage } from '../../service/client.ts';
import {
  cancelScheduledTeam,
  finishScheduledTeam,
  joinScheduledTeam,
  launchScheduledTeam,
  leaveScheduledTeam,
} from '../../service/guild/scheduled-team.ts';
import { type EnterRoom, roomSeats } from '../../service/room/team-room.ts';
import { getScheduledTeamAction, isMember, type ScheduledTeamItem } from './team-item.ts';
import { reloadTeams } from './team-queries.ts';

interface BoardState {
  /** The board's clock. */
  now: number;
  /** The ids of the teams with a pending operation. */
  busy: ReadonlySet<string>;
  notice: string;
  /** The team whose detail is open, with the list's copy as a placeholder while it loads. */
  detail?: { id: string; listed?: ScheduledTeamItem };
}

interface TeamOperationsDeps {
  guildId: string;
  userId: () => string;
  onJoinRoom: EnterRoom;
  /** Shows a failure that the board can't show, because the user has left it. */
  reportIfLeft: (text: string) => void;
}

export type TeamOperations = ReturnType<typeof createTeamOperations>;

/** The actions of one board, one at a time per team. They never reject: failures set the notice. */
export function createTeamOperations({ guildId, userId, onJoinRoom, reportIfLeft }: TeamOperationsDeps) {
  const state = createStore<BoardState>({ now: Date.now(), busy: new Set(), notice: '' });
  const change = (changed: Partial<BoardState>) => state.set((now) => ({ ...now, ...changed }));

  /** `work` returns the notice text. */
  async function operate(
    teamId: string,
    work: () => Promise<string>,
    { failure = '操作失败，请重试', reloadsAfterFailure = true } = {},
  ) {
    if (state.get().busy.has(teamId)) return;
    change({ busy: toggled(state.get().busy, teamId) });
    const { notice, reloads } = await work().then(
      (done) => ({ notice: done, reloads: true }),
      (error) => {
        const text = getErrorMessage(error, failure);
        reportIfLeft(text);
        return { notice: text, reloads: reloadsAfterFailure };
      },
    );
    if (reloads) void reloadTeams(guildId);
    change({ notice, busy: toggled(state.get().busy, teamId), now: Date.now() });
  }

  async function toggleScheduledTeamMembership(team: ScheduledTeamItem) {
    const leaves = isMember(team, userId());
    await (leaves ? leaveScheduledTeam : joinScheduledTeam)(guildId, team.id);
    return leaves ? '已退出这场预约组队。' : '报名成功，已为你保留位置。';
  }

  async function launch(team: ScheduledTeamItem, kind: 'start' | 'enter') {
    const hadSeat = team.members.some(({ id, inRoom }) => id === userId() && inRoom);
    const request = roomSeats.request();
    const room = await launchScheduledTeam(guildId, team.id, kind);
    change({ detail: undefined });
    if (!request.aborted && (await onJoinRoom(room.id, room.room_name))) return '正在进入约局语音房。';
    // Release only a newly taken seat. A host keeps theirs: leaving the room just started would close it.
    if (kind === 'enter' && !hadSeat) await roomSeats.leave(room.id);
    return '';
  }

  return {
    state,
    change,

    async runScheduledTeamAction(team: ScheduledTeamItem, { finish = false } = {}): Promise<void> {
      if (finish) {
        return operate(team.id, async () => {
          await finishScheduledTeam(guildId, team.id);
          return '这场约局已结束，记录保留在“我参与的”。';
        });
      }
      const { kind, disabled } = getScheduledTeamAction(team, { userId: userId(), now: state.get().now });
      if (disabled || kind === 'none') return;
      return operate(team.id, () => (kind === 'membership' ? toggleScheduledTeamMembership(team) : launch(team, kind)));
    },

    cancelScheduledTeamWithNotice(teamId: string): Promise<void> {
      const cancel = async () => {
        await cancelScheduledTeam(guildId, teamId);
        return '这场预约组队已取消。';
      };
      return operate(teamId, cancel, { failure: '取消失败，请重试', reloadsAfterFailure: false });
    },
  };
}
