/*
 * Asks whether to play now or to schedule a team, and passes the answer to the caller. It keeps no
 * state and sends no request; each card just calls its callback.
 */
import { ArrowRightIcon, CalendarIcon, UsersIcon } from '../../kit/display/icons.ts';
import { TeamDialog } from './team-dialog.tsx';

/**
 * Choosing a card doesn't call onClose, so closing the dialog after a choice is up to the caller.
 */
interface TeamLaunchDialogProps {
  onClose: () => void;
  onNow: () => void;
  onSchedule: () => void;
}

export function TeamLaunchDialog({ onClose, onNow, onSchedule }: TeamLaunchDialogProps) {
  // Both cards are drawn from these rows by the same markup. The name is also the React key and
  // must stay unique.
  const choices = [
    { Icon: UsersIcon, name: '现在开黑', line: '创建语音房间，等队友上车', choose: onNow },
    { Icon: CalendarIcon, name: '预约组队', line: '选好时间，提前集合队友', choose: onSchedule },
  ];
  return (
    <TeamDialog title="今天，怎么一起玩？" description="现在开黑，或先和同学约好时间。" onClose={onClose}>
      <div className="grid grid-cols-2 gap-4">
        {choices.map(({ Icon, name, line, choose }) => (
          <button
            key={name}
            type="button"
            onClick={choose}
            className="group rounded-m border border-transparent bg-page p-5 text-left transition-colors hover:border-accent/60"
          >
            <span className="mb-4 grid size-11 place-items-center rounded-m bg-accent-soft text-accent">
              <Icon className="size-6" />
            </span>
            <span className="flex items-center justify-between text-lead font-semibold">
              {name}
              <ArrowRightIcon className="size-4 text-faint transition group-hover:translate-x-0.5 group-hover:text-accent" />
            </span>
            <span className="mt-1 block text-note text-muted">{line}</span>
          </button>
        ))}
      </div>
    </TeamDialog>
  );
}
