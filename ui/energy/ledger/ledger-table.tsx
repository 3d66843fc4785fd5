/*
 * Shows one page of energy changes as a table that scrolls inside its own box. The query and its
 * rows arrive together from `useLedgerPage`, already labelled, filtered and formatted, so only the
 * sign and colour of an amount are decided here. When no row is shown, the space under the header
 * holds a loading state, a retry button or an empty state, chosen from the state of the query.
 */
import { Button } from '../../kit/controls/button.tsx';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { formatSignedAmount } from './ledger.ts';
import type { useLedgerPage } from './use-ledger-page.ts';

/** A page of the ledger below a sticky header; pass its number as the `key`, so that each page starts at its top. */
export function LedgerTable({ query, rows }: ReturnType<typeof useLedgerPage>) {
  const { isPending, isError, refetch } = query;
  // A failed refetch can leave older data in the query. Its rows are dropped, since the retry
  // button appears only when `shown` is empty.
  const shown = isError ? [] : rows;
  return (
    <div className="flex min-h-0 grow flex-col overflow-y-auto rounded-m bg-panel">
      <table className="w-full table-fixed text-left text-note tabular-nums">
        <thead className="sticky top-0 bg-raised text-muted">
          <tr className="h-9 *:px-5 *:font-normal">
            <th>内容</th>
            <th className="w-44">金额</th>
            <th className="w-48">时间</th>
          </tr>
        </thead>
        <tbody className="divide-y divide-line">
          {shown.map(({ id, label, amount, time }) => (
            <tr key={id} className="h-10 *:truncate *:px-5">
              <td title={label}>{label}</td>
              <td className={`font-medium ${amount < 0 ? 'text-danger-text' : 'text-accent'}`}>
                {formatSignedAmount(amount)}能量
              </td>
              <td className="text-muted">{time}</td>
            </tr>
          ))}
        </tbody>
      </table>
      {shown.length === 0 && (
        <div className="m-auto text-muted">
          {isPending ? (
            <LoadingState className="p-5" />
          ) : isError ? (
            <Button look="ghost" onClick={() => refetch()}>
              加载失败，点击重试
            </Button>
          ) : (
            <EmptyState title="暂无能量明细" />
          )}
        </div>
      )}
    </div>
  );
}
