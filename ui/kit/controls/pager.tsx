import { asNumber } from '../record.ts';
import { Button } from './button.tsx';

/** At least one. */
export const pageCount = (total: number | undefined, pageSize: number): number =>
  Math.max(1, Math.ceil((asNumber(total) ?? 0) / pageSize));

interface PagerProps {
  label: string;
  page: number;
  /** Omit when the total is unknown: only the page number is shown, and `hasNext` enables the next page. */
  pages?: number;
  hasNext?: boolean;
  onChange: (page: number) => void;
  disabled?: boolean;
  /** Shown before the page number: `共 21 条 · `. */
  lead?: string;
  /** Follows the page number: ` · 共 21 单`. */
  summary?: string;
  /** `1 / 2` in place of `第 1 / 2 页`. */
  bare?: boolean;
}

export function Pager({ label, page, pages, hasNext, onChange, disabled, lead, summary, bare }: PagerProps) {
  const position = pages === undefined ? page : bare ? `${page} / ${pages}` : `第 ${page} / ${pages} 页`;
  const isLast = pages === undefined ? !hasNext : page >= pages;
  return (
    <nav aria-label={label} className="flex items-center justify-center gap-4 text-note text-muted tabular-nums">
      <Button size="s" disabled={disabled || page <= 1} onClick={() => onChange(page - 1)}>
        上一页
      </Button>
      <span>
        {lead}
        {position}
        {summary}
      </span>
      <Button size="s" disabled={disabled || isLast} onClick={() => onChange(page + 1)}>
        下一页
      </Button>
    </nav>
  );
}
