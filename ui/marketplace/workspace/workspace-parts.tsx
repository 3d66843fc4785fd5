/** Components shared by the workspace's tabs. */
import type { ReactNode } from 'react';
import { classes } from '../../kit/classes.ts';
import { Pager, pageCount } from '../../kit/controls/pager.tsx';

/**
 * WorkspacePager divides a total by this to get its page count, so a list placed with that pager
 * must be fetched or cut in steps of the same size; otherwise the last pages come up empty or rows
 * stay out of reach.
 */
export const WORKSPACE_PAGE_SIZE = 10;

/**
 * The page is held by the caller; onChange only asks for another one. The third grid column stays
 * empty and balances the count on the left, so the pager sits in the middle.
 */
export function WorkspacePager({
  page,
  total,
  onChange,
}: {
  page: number;
  total: number;
  onChange(page: number): void;
}) {
  return (
    <div className="grid grid-cols-[1fr_auto_1fr] items-center text-note text-muted">
      <span>共 {total} 条</span>
      <Pager bare label="分页" page={page} pages={pageCount(total, WORKSPACE_PAGE_SIZE)} onChange={onChange} />
    </div>
  );
}

/**
 * Labels double as React keys, so they must differ within one call. A missing or empty hint adds
 * no line.
 */
export function Figures({ figures }: { figures: [label: string, value: ReactNode, hint?: string][] }) {
  return (
    <dl className="grid grid-cols-4 gap-3">
      {figures.map(([label, value, hint]) => (
        <div key={label} className="rounded-m bg-raised px-5 py-4">
          <dt className="text-note text-muted">{label}</dt>
          <dd className="mt-1 truncate text-hero font-semibold tabular-nums">{value}</dd>
          {hint && <dd className="mt-1 text-hint text-faint">{hint}</dd>}
        </div>
      ))}
    </dl>
  );
}

interface SectionProps {
  title: string;
  /** Shown beside the title. */
  aside?: ReactNode;
  /** On a card of its own. */
  card?: boolean;
  className?: string;
  children: ReactNode;
}

/**
 * The card form also sets CSS containment, which cuts off whatever reaches beyond the card's edge.
 */
export function Section({ title, aside, card, className, children }: SectionProps) {
  return (
    <section
      className={classes(
        `grid grid-cols-1 content-start gap-3 ${card ? 'rounded-m bg-raised p-5 contain-content' : ''}`,
        className,
      )}
    >
      <header className="flex items-baseline gap-3">
        <h3 className="shrink-0 text-lead font-semibold">{title}</h3>
        {aside && <p className="text-note text-muted tabular-nums">{aside}</p>}
      </header>
      {children}
    </section>
  );
}
