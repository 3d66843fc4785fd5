/*
 * Shows the result page of a cancelled order: a heading, the caller's notice, a summary with the
 * reason and the amount, and the buttons that remain useful. It holds no state, and everything
 * comes from the order and the caller.
 */
import type { ReactNode } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { CloseIcon } from '../../kit/display/icons.ts';
import { money } from '../../service/companion/companion.ts';
import { type CompanionOrder, orderCancelReasonLabel } from '../../service/companion/companion-order.ts';
import { ContactCounterpartButton } from './order-buttons.tsx';
import { OrderSummary } from './order-summary.tsx';

/**
 * A reason without a label becomes "未填写", and an empty note is dropped together with its
 * separator. With no label and the note "改期", the result is "未填写 · 改期".
 */
export const cancelReasonText = ({ cancel_reason, cancel_note }: CompanionOrder): string =>
  [orderCancelReasonLabel(cancel_reason) || '未填写', cancel_note].filter(Boolean).join(' · ');

interface CancelledOrderProps {
  order: CompanionOrder;
  notice: ReactNode;
  /**
   * Without this callback the back button is left out, and the contact button stands alone in the
   * footer.
   */
  onBack?: () => void;
}

export function CancelledOrder({ order, notice, onBack }: CancelledOrderProps) {
  return (
    <section
      aria-label="已取消的订单"
      data-order-result="cancelled"
      className="mx-auto grid max-w-130 grid-cols-1 gap-5 py-4"
    >
      <header className="grid justify-items-center">
        <span className="mb-3 grid size-14 place-items-center rounded-full bg-hover text-muted">
          <CloseIcon className="size-7" />
        </span>
        <h3 className="text-title font-semibold">订单已取消</h3>
        <p className="text-note text-muted">本次服务预约已结束</p>
      </header>
      {notice}
      <OrderSummary
        order={order}
        fact={['取消原因', cancelReasonText(order)]}
        aside={<b className="text-title font-semibold tabular-nums">¥{money(order.real_pay)}</b>}
      />
      <footer className="flex items-start justify-center gap-2.5">
        {onBack && (
          <Button ignoreDoubleClick onClick={onBack}>
            返回订单列表
          </Button>
        )}
        <ContactCounterpartButton orderId={order.id} />
      </footer>
    </section>
  );
}
