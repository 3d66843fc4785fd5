import type { ReactNode } from 'react';

export interface LedgerLine {
  id: string;
  content: string;
  amount: string;
  time: string;
  spent?: boolean;
}

/** A table with a sticky header. `children` render below the rows, for the states without any. */
export function LedgerTable({ lines, children }: { lines: readonly LedgerLine[]; children?: ReactNode }) {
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
          {lines.map(({ id, content, amount, time, spent }) => (
            <tr key={id} className="h-10 *:truncate *:px-5">
              <td title={content}>{content}</td>
              <td className={`font-medium ${spent ? 'text-danger-text' : 'text-accent'}`}>{amount}</td>
              <td className="text-muted">{time}</td>
            </tr>
          ))}
        </tbody>
      </table>
      {children && <div className="m-auto text-muted">{children}</div>}
    </div>
  );
}
