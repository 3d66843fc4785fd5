// Components shared by a team's card and its detail dialog.
import { formatScheduledTeamDay } from '../../service/guild/scheduled-team.ts';
import type { ScheduledTeamItem, TeamViewer } from './team-item.ts';
import type { TeamOperations } from './team-operations.ts';

export interface TeamViewProps {
  team: ScheduledTeamItem;
  viewer: TeamViewer;
  /** An operation on this team is pending. */
  busy: boolean;
  operations: TeamOperations;
}

/** For example "今天 20:15". */
export function startText({ startsAt }: ScheduledTeamItem, now: number): string {
  const { day, time } = formatScheduledTeamDay(new Date(startsAt), new Date(now));
  return `${day} ${time}`;
}

export const seatsText = ({ members, capacity }: ScheduledTeamItem) => `${members.length} / ${capacity} 人`;

/** A circle with the first character of a name; the class gives its size. */
export const NameMark = ({ name, className }: { name: string; className: string }) => (
  <span
    aria-hidden="true"
    className={`grid shrink-0 place-items-center rounded-full bg-accent-soft font-medium text-accent ${className}`}
  >
    {[...name][0]}
  </span>
);
