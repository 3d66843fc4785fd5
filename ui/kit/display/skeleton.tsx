import { classes } from '../classes.ts';

/** A loading placeholder of the content's size: `<Skeleton className="h-3 w-40" />` */
export function Skeleton({ round = false, className = 'h-3' }: { round?: boolean; className?: string }) {
  return (
    <div
      aria-hidden="true"
      className={classes(
        `animate-shimmer ${round ? 'rounded-full' : 'rounded-s'} bg-linear-to-r from-raised via-hover to-raised bg-size-[200%_100%]`,
        className,
      )}
    />
  );
}
