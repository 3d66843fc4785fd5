import type { ReactNode } from 'react';
import { classes } from '../../kit/classes.ts';

/** Names at the left, values at the right: `<Facts rows={[['订单编号', order.order_no]]} />` */
export function Facts({ rows, className }: { rows: [name: string, value: ReactNode][]; className?: string }) {
  return (
    <dl className={classes('grid grid-cols-[auto_1fr] gap-x-6 gap-y-2 text-note', className)}>
      {rows.map(([name, value]) => (
        <div key={name} className="contents">
          <dt className="text-muted">{name}</dt>
          <dd className="text-right wrap-anywhere tabular-nums select-text">{value}</dd>
        </div>
      ))}
    </dl>
  );
}
