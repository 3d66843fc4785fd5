import type { ButtonHTMLAttributes, ReactNode } from 'react';
import { classes } from '../classes.ts';

interface RowProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  icon?: ReactNode;
  /** Shown at the right end: a count, a badge. */
  end?: ReactNode;
  /** Marks the selected row. */
  on?: boolean;
  /** Marks a row with unread content. */
  hot?: boolean;
}

/** An entry of a side list: `<Row icon={<HashIcon />} on end="3 / 5" onClick={open}>闲聊大厅</Row>` */
export function Row({ icon, end, on, hot, className, children, ...button }: RowProps) {
  return (
    <button
      type="button"
      {...button}
      aria-current={on || undefined}
      className={classes(
        `flex h-8.5 w-full items-center gap-2 rounded-s px-2.5 text-left transition-colors aria-current:bg-accent-soft aria-current:text-text [:where(&)>svg]:size-4.25 aria-current:[&>svg]:text-accent not-aria-[current]:enabled:hover:bg-hover/60 not-aria-[current]:enabled:hover:text-text ${hot ? 'font-medium text-text' : 'text-muted'}`,
        className,
      )}
    >
      {icon}
      <span className="min-w-0 grow truncate">{children}</span>
      {end !== undefined && <span className="shrink-0 text-hint font-normal text-faint tabular-nums">{end}</span>}
    </button>
  );
}
