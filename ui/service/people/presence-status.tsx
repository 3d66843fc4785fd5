import { PRESENCE_STATUSES, type PresenceStatus } from './presence.ts';

const drawings: Record<PresenceStatus, React.ReactNode> = {
  online: <circle cx="10" cy="10" r="6.6" fill="#6ce691" />,
  invisible: <path d="M16.2 12.2A6.6 6.6 0 1 1 8.3 3.6a5.3 5.3 0 0 0 7.9 8.6z" fill="#ffcf60" />,
  away: (
    <>
      <circle cx="10" cy="10" r="6.6" fill="#ed4e54" />
      <path d="M8.3 7.3v5.4m3.4-5.4v5.4" stroke="#fff" strokeWidth="1.6" strokeLinecap="round" />
    </>
  ),
};

interface StatusIconProps {
  /** Any other status is drawn like "away". */
  status: string;
  size?: number;
  /** Omits the space around the mark. */
  compact?: boolean;
}

export function PresenceStatusIcon({ status, size = 20, compact = false }: StatusIconProps) {
  return (
    <svg width={size} height={size} viewBox={compact ? '3.4 3.4 13.2 13.2' : '0 0 20 20'} aria-hidden="true">
      {drawings[status as PresenceStatus] ?? drawings.away}
    </svg>
  );
}

interface StatusBadgeProps extends StatusIconProps {
  /** Overrides the size and position, which default to those for a small avatar. */
  className?: string;
}

/** At the lower right corner of an avatar; the avatar's box is `relative`. */
export function PresenceStatusBadge({ status, size = 10, compact, className = 'size-3.25' }: StatusBadgeProps) {
  const label = PRESENCE_STATUSES[status as PresenceStatus];
  return (
    <span
      role="img"
      aria-label={label}
      title={label}
      className={`absolute -right-0.5 -bottom-0.5 grid place-items-center rounded-full bg-rail ring-2 ring-rail ${className}`}
    >
      <PresenceStatusIcon status={status} size={size} compact={compact} />
    </span>
  );
}
