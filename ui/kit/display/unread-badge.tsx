import { classes } from '../classes.ts';

interface UnreadBadgeProps {
  count: number;
  /** Positions the badge: `absolute -top-1.5 -right-1.5`. */
  className?: string;
  /** Adds a ring that separates the badge from the element below. */
  withShadow?: boolean;
}

export function UnreadBadge({ count, className, withShadow = true }: UnreadBadgeProps) {
  if (!(count > 0)) return null;
  const shown = count > 99 ? '99+' : String(count);
  return (
    <span
      role="status"
      aria-label={`未读消息 ${shown} 条`}
      className={classes(
        `inline-grid h-5 shrink-0 place-items-center rounded-full bg-danger text-hint leading-none font-bold text-white tabular-nums ${count > 99 ? 'min-w-7 px-1' : 'w-5'} ${withShadow ? 'shadow-[0_0_0_2px_#09090a]' : ''}`,
        className,
      )}
    >
      {shown}
    </span>
  );
}
