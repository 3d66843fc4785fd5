import { classes } from '../../kit/classes.ts';
import { ChevronDownIcon } from '../../kit/display/icons.ts';
import { Tag } from '../../kit/display/tag.tsx';
import { ORDER_STATUSES, orderStatusLabel } from '../../service/companion/companion-order.ts';

/** By status. */
const TONES = ['warning', 'warning', 'accent', 'accent', 'warning', 'success'] as const;

export function OrderStatusTag({ status }: { status: number }) {
  return <Tag tone={TONES[status] ?? 'quiet'}>{orderStatusLabel(status)}</Tag>;
}

interface CompanionOrderStatusSelectProps {
  /** A status code as a string; empty for all. */
  value: string;
  onChange: (value: string) => void;
  className?: string;
}

export function CompanionOrderStatusSelect({ value, onChange, className }: CompanionOrderStatusSelectProps) {
  return (
    <span className={classes('relative', className)}>
      <select
        aria-label="筛选订单状态"
        value={value}
        onChange={(event) => onChange(event.target.value)}
        className="h-8 w-full cursor-pointer appearance-none rounded-s border border-line bg-window pr-8 pl-3 text-note hover:border-faint"
      >
        <option value="">全部订单</option>
        {ORDER_STATUSES.map((label, status) => (
          <option key={label} value={status}>
            {label}
          </option>
        ))}
      </select>
      <ChevronDownIcon className="pointer-events-none absolute inset-y-0 right-2.5 my-auto size-4 text-faint" />
    </span>
  );
}
