import { type ReactNode, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { ChevronDownIcon, ChevronUpIcon, MinusIcon, PlusIcon, ShieldCheckIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { type Action, ActionButton } from '../parts/action.tsx';
import { type Booking, MOST_UNITS } from './booking.ts';
import { yuanText } from './person-marks.tsx';

interface BookingBarProps {
  booking: Booking;
  accepting: boolean;
  action: Action;
  notice: ReactNode;
  onQuantityChange: (quantity: number) => void;
  onBook: () => Promise<void>;
}

export function BookingBar({ booking, accepting, action, notice, onQuantityChange, onBook }: BookingBarProps) {
  const [couponsOpen, setCouponsOpen] = useState(false);
  const { quantity, unit } = booking;
  const total = yuanText(booking.totalCents / 100);
  return (
    <div className="grid grid-cols-1 gap-3">
      <MessageLine>{action.error}</MessageLine>
      {notice}
      <MessageLine tone="info">{couponsOpen && '当前没有适用于该服务的优惠券'}</MessageLine>
      <div className="flex items-center gap-2 text-note">
        <span className="mr-1 text-muted">下单数量</span>
        <IconButton
          label="减少服务数量"
          look="filled"
          size="s"
          tip={false}
          disabled={quantity <= 1 || action.busy}
          onClick={() => onQuantityChange(quantity - 1)}
        >
          <MinusIcon />
        </IconButton>
        <output
          aria-live="polite"
          aria-label={`${quantity}${unit}`}
          className="w-6 text-center text-body font-semibold"
        >
          {quantity}
        </output>
        <IconButton
          label="增加服务数量"
          look="filled"
          size="s"
          tip={false}
          disabled={quantity >= MOST_UNITS || action.busy}
          onClick={() => onQuantityChange(quantity + 1)}
        >
          <PlusIcon />
        </IconButton>
        <span aria-hidden="true" className="text-muted">
          {unit}
        </span>
        <Button
          look="ghost"
          size="s"
          aria-expanded={couponsOpen}
          onClick={() => setCouponsOpen(!couponsOpen)}
          className="-mr-2 ml-auto px-2 font-normal"
        >
          <span className="mr-1 text-text">优惠券</span>
          暂无可用优惠券
          {couponsOpen ? <ChevronDownIcon /> : <ChevronUpIcon />}
        </Button>
      </div>
      <div className="flex items-center gap-4">
        <output aria-label={`合计${total}元`} className="whitespace-nowrap text-muted">
          <b className="mr-1 text-hero font-bold text-accent tabular-nums">{total}</b>元
        </output>
        <p className="ml-auto grid justify-items-end text-hint text-muted">
          <span className="flex items-center gap-1 text-text">
            <ShieldCheckIcon className="size-3.5 text-success" />
            服务保障
          </span>
          全程服务有记录 · 支持问题反馈
        </p>
        <ActionButton
          look="primary"
          size="l"
          action={action}
          busyText="正在提交…"
          disabled={!booking.bookable}
          onRun={onBook}
          className="w-40"
        >
          {booking.service === undefined ? '暂无法下单' : accepting ? '立即找TA玩' : '暂不接单'}
        </ActionButton>
      </div>
    </div>
  );
}
