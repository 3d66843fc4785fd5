import { Button } from '../../kit/controls/button.tsx';
import { asNumber } from '../../kit/record.ts';

/** At least one. */
export const pageCount = (total: number | undefined, pageSize: number): number =>
  Math.max(1, Math.ceil((asNumber(total) ?? 0) / pageSize));

export interface PagerProps {
  label: string;
  page: number;
  pages: number;
  onChange: (page: number) => void;
  disabled?: boolean;
  /** Stands before the page number: `共 21 条 · `. */
  lead?: string;
  /** Follows the page number: ` · 共 21 单`. */
  summary?: string;
  /** `1 / 2` in place of `第 1 / 2 页`. */
  bare?: boolean;
}

export function Pager({ label, page, pages, onChange, disabled, lead, summary, bare }: PagerProps) {
  return (
    <nav aria-label={label} className="flex items-center justify-center gap-4 text-note text-muted tabular-nums">
      <Button size="s" disabled={disabled || page <= 1} onClick={() => onChange(page - 1)}>
        上一页
      </Button>
      <span>
        {lead}
        {bare ? `${page} / ${pages}` : `第 ${page} / ${pages} 页`}
        {summary}
      </span>
      <Button size="s" disabled={disabled || page >= pages} onClick={() => onChange(page + 1)}>
        下一页
      </Button>
    </nav>
  );
}
