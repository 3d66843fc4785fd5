import { MessageLine } from '../../kit/display/message-line.tsx';
import { useNow } from '../../kit/hooks/use-now.ts';
import { useIsOpen } from '../../kit/layers/opening.tsx';
import { type CompanionOrder, orderPaymentRemaining } from '../../service/companion/companion-order.ts';
import { toast } from '../../service/window/toast-store.ts';

/** For the result of a booking: `show`, or a toast if the screen that booked is gone by then. */
export function useNewOrder(show: (order: CompanionOrder) => void): (order: CompanionOrder) => void {
  const isShown = useIsOpen(true);
  return (order) => (isShown() ? show(order) : toast('success', '订单已生成，请在下单后10分钟内到“我的订单”支付'));
}

interface LateOrderProps {
  /** An order that showed up only after its booking was reported as unclear. */
  order: CompanionOrder | undefined;
  onPay: (order: CompanionOrder) => void;
}

/** Offers the payment instead of opening it: the user may be typing by now. */
export function LateOrder({ order, onPay }: LateOrderProps) {
  const now = useNow(order && 1000);
  const isPayable = order && orderPaymentRemaining(order, now) !== 0;
  return (
    <MessageLine tone="success" retryText="去付款" onRetry={() => order && onPay(order)} className="w-full">
      {isPayable && '订单已生成，请在下单后10分钟内支付'}
    </MessageLine>
  );
}
