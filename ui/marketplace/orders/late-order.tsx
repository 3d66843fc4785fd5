import { MessageLine } from '../../kit/display/message-line.tsx';
import type { CompanionOrder } from '../../service/companion/companion-order.ts';

interface LateOrderProps {
  /** An order that showed up only after its booking was reported as unclear. */
  order: CompanionOrder | undefined;
  onPay: (order: CompanionOrder) => void;
}

/** Offers the payment instead of opening it: the user may be typing by now. */
export function LateOrder({ order, onPay }: LateOrderProps) {
  return (
    <MessageLine tone="success" retryText="去付款" onRetry={() => order && onPay(order)} className="w-full">
      {order && '订单已生成，请在下单后10分钟内支付'}
    </MessageLine>
  );
}
