/*
 * Renders a small inline label, coloured by tone, that neither wraps nor shrinks in a flex row. An
 * SVG placed directly in it is sized to fit the text.
 */
import type { ReactNode } from 'react';
import { classes } from '../classes.ts';

const tones = {
  accent: 'bg-accent-soft text-accent',
  quiet: 'bg-hover text-muted',
  danger: 'bg-danger/15 text-danger-text',
  warning: 'bg-warning/15 text-warning',
  success: 'bg-success/15 text-success',
};

/** A short label: `<Tag>管理员</Tag>` */
export function Tag({
  tone = 'accent',
  className,
  children,
}: {
  /**
   * A new key in `tones` is accepted here without further changes.
   */
  tone?: keyof typeof tones;
  className?: string;
  children: ReactNode;
}) {
  return (
    <span
      className={classes(
        `inline-flex h-4.5 shrink-0 items-center gap-1 rounded-[4px] px-1.5 text-[11px] font-medium whitespace-nowrap [&>svg]:size-3 ${tones[tone]}`,
        className,
      )}
    >
      {children}
    </span>
  );
}
