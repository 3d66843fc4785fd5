/*
 * Centres an icon, a title and optional extras for a place with nothing to show. The icon is sized
 * by a direct-child selector, so it must be a bare `svg`, not one inside a wrapper.
 */
import type { ReactNode } from 'react';
import { classes } from '../classes.ts';
import { InboxIcon } from './icons.ts';

interface EmptyStateProps {
  /**
   * Leaving it out gives the inbox; null gives no icon.
   */
  icon?: ReactNode;
  title: ReactNode;
  hint?: ReactNode;
  /** An optional action: one small button. */
  children?: ReactNode;
  className?: string;
}

/** `<EmptyState title="还没有消息"><Button size="s">去打个招呼</Button></EmptyState>` */
export function EmptyState({ icon = <InboxIcon />, title, hint, children, className }: EmptyStateProps) {
  return (
    <div
      className={classes(
        'flex flex-col items-center justify-center p-5 text-center text-muted [&>svg]:mb-2 [&>svg]:size-8 [&>svg]:text-faint',
        className,
      )}
    >
      {icon}
      <p>{title}</p>
      {hint && <p className="mt-0.5 text-hint text-faint">{hint}</p>}
      {children && <div className="mt-3">{children}</div>}
    </div>
  );
}
