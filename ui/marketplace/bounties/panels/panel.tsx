/** The layout components shared by all bounty views. */
import type { ReactNode, Ref } from 'react';
import { classes } from '../../../kit/classes.ts';
import { MessageLine } from '../../../kit/display/message-line.tsx';

interface PanelProps {
  title: string;
  /** The accessible name, if it differs from the title. */
  label?: string;
  caption?: string;
  /** Shown at the end of the heading's line. */
  control?: ReactNode;
  className?: string;
  children: ReactNode;
}

/** Uses CSS containment, so that typing beside a panel doesn't repaint it. */
export function Panel({ title, label = title, caption, control, className, children }: PanelProps) {
  return (
    <section
      aria-label={label}
      className={classes('grid grid-cols-1 content-start gap-3 rounded-m bg-raised p-4 contain-content', className)}
    >
      <header className="col-span-full flex h-6 items-center gap-2.5">
        <h4 className="text-lead font-semibold">{title}</h4>
        <span className="grow text-hint text-muted tabular-nums">{caption}</span>
        {control}
      </header>
      {children}
    </section>
  );
}

/** The placeholder text for a panel without content. */
export function PanelNote({ children }: { children: ReactNode }) {
  return <p className="py-5 text-center text-note text-muted">{children}</p>;
}

export function Requirements({ rows }: { rows: [name: string, value: string][] }) {
  return (
    <dl className="flex gap-2">
      {rows.map(([name, value]) => (
        <div key={name} className="min-w-20 flex-auto rounded-s bg-page px-3 py-2">
          <dt className="text-hint text-muted">{name}</dt>
          <dd className="text-note font-medium wrap-anywhere">{value || '—'}</dd>
        </div>
      ))}
    </dl>
  );
}

export function Reward({ yuan }: { yuan: string | number }) {
  return (
    <p className="shrink-0 text-right">
      <b className="text-title font-bold tabular-nums">¥{yuan}</b>
      <span className="block text-hint text-muted">任务赏金</span>
    </p>
  );
}

interface BountyFooterProps {
  ref?: Ref<HTMLElement>;
  /** Content that must be visible when the footer's buttons are pressed. */
  lead?: ReactNode;
  error?: string;
  notice?: string;
  hint?: ReactNode;
  children: ReactNode;
}

/** Sticks to the bottom of the dialog's padded body. Its lines grow upwards, so the buttons never move. */
export function BountyFooter({ ref, lead, error, notice, hint, children }: BountyFooterProps) {
  return (
    <footer
      ref={ref}
      className="sticky -bottom-6 z-10 -mx-6 mt-auto -mb-6 grid grid-cols-1 gap-2.5 border-t border-line bg-page px-6 py-3.5"
    >
      {lead}
      <MessageLine>{error}</MessageLine>
      <MessageLine tone="success">{notice}</MessageLine>
      <div className="flex items-center gap-2.5">
        <p className="min-w-0 grow text-note text-muted wrap-anywhere">{hint}</p>
        {children}
      </div>
    </footer>
  );
}
