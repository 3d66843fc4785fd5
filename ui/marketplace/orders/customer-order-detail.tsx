import { type ReactNode, useState } from 'react';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { money } from '../../service/companion/companion.ts';
import {
  type CompanionOrder,
  type OrderQuote,
  OrderStatus,
  orderCancelReasonLabel,
  takesEvidence,
} from '../../service/companion/companion-order.ts';
import { createRepeatOrder } from '../../service/companion/order-requests.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { type Action, ActionButton } from '../parts/action.tsx';
import { localDateTime } from '../parts/local-time.ts';
import { cancelReasonText } from './cancelled-order.tsx';
import { CompanionOrderTimeline } from './companion-order-timeline.tsx';
import { CompanionPayment, type CompanionPaymentProps } from './companion-payment.tsx';
import { LateOrder, useNewOrder } from './late-order.tsx';
import { cancelCompanionOrder, type OrderStep, sendOrderStep, useOrderAction } from './order-actions.ts';
import { ContactCounterpartButton, EnterOrderVoiceButton } from './order-buttons.tsx';
import { OrderCancelForm } from './order-cancel-form.tsx';
import { CompanionOrderCountdown } from './order-countdowns.tsx';
import { OrderEvidenceSection } from './order-evidence-section.tsx';
import { OrderReview } from './order-review.tsx';
import { OrderHeading, OrderSummary } from './order-summary.tsx';

const { PendingPayment, PendingAccept, Accepted, InService, PendingConfirm, Completed, Refunded } = OrderStatus;

const progressText = ({ status, start_time }: CompanionOrder) =>
  ({
    [PendingAccept]: '付款成功，等待陪玩接单。3 分钟未接单将自动取消并原路退款。',
    [Accepted]: '陪玩已接单，等待开始服务。',
    [InService]: `服务进行中。开始时间：${start_time ? localDateTime(start_time) : '待同步'}`,
    [PendingConfirm]: '陪玩已结束服务。确认服务完成后，平台将结算本单。',
    [Refunded]: '已提交原路退款，到账时间以支付渠道为准。',
  })[status];

/** Sticky, or the evidence would push the confirmation out of view. The shadow covers the scroll area's padding. */
const KEPT_IN_VIEW = 'sticky bottom-0 -my-3 bg-page py-3 shadow-[0_24px_0_var(--color-page)]';

interface CustomerOrderDetailProps extends CompanionPaymentProps {
  /** The notice that the displayed order is stale. */
  notice: ReactNode;
  onRepeated: (order: CompanionOrder) => void;
}

/** The cashier of an order, or its progress, with what the customer can do next. */
export function CustomerOrderDetail({ notice, onRepeated, ...cashier }: CustomerOrderDetailProps) {
  const { order } = cashier;
  const { id, status, pending_quote: quote } = order;
  const cancellable = status === PendingPayment || status === PendingAccept;
  const action = useOrderAction(order, 'user');
  const [cancelled, setCancelled] = useState(false);
  const [late, setLate] = useState<CompanionOrder>();
  const showNew = useNewOrder(onRepeated);
  const showLate = useNewOrder(setLate);

  const readAgain = async () => {
    await refreshQueries(['customer-order', id]);
    void refreshQueries(['customer-orders'], ['service-coaches']);
  };
  const send = async (step: OrderStep) => {
    await sendOrderStep(order, 'user', step);
    await readAgain();
  };
  const confirm: OrderStep = {
    path: 'confirm',
    isDone: (now) => now.status === Completed,
    doubt: '订单可能已确认完成',
  };
  const cancel = async (reason: string, note: string) => {
    await cancelCompanionOrder(order, reason, note);
    await readAgain();
    setCancelled(true);
  };
  const repeat = async () => {
    setLate(undefined);
    showNew(await createRepeatOrder(order, showLate));
    void refreshQueries(['customer-orders']);
  };

  // The cancellation succeeded but the displayed order is stale: hide its QR code so that it can't be paid.
  if (cancelled && notice && cancellable) {
    return (
      <>
        <MessageLine tone="success">订单已取消</MessageLine>
        {notice}
        <OrderSummary order={order} fact={['订单金额', `¥${money(order.total_amount)}`]} />
      </>
    );
  }
  return (
    <>
      {status !== PendingPayment && (
        <>
          <OrderHeading order={order} eyebrow="订单详情" paid="实付金额" />
          <OrderSummary
            order={order}
            fact={['订单金额', `¥${money(order.total_amount)}（优惠 ¥${money(order.discount_amount)}）`]}
          />
        </>
      )}
      {notice}
      {/* Keyed, so that a press never accepts a quote that has just replaced another. */}
      {quote && (
        <Quote
          key={quote.id}
          quote={quote}
          action={action}
          onAnswer={(answer) => send(quoteAnswer(order, quote, answer))}
        />
      )}
      {quote && <MessageLine>{action.error}</MessageLine>}
      {status === PendingPayment ? (
        <CompanionPayment {...cashier} />
      ) : (
        <>
          <CompanionOrderCountdown order={order} />
          <CompanionOrderTimeline order={order} />
        </>
      )}
      {takesEvidence(status) && <OrderEvidenceSection orderId={id} status={status} />}
      <MessageLine tone="info">{progressText(order)}</MessageLine>
      {status === Completed && (
        <OrderReview
          order={order}
          action={action}
          onSubmit={(body) =>
            send({ path: 'review', body, isDone: (now) => Boolean(now.review_score), doubt: '评价可能已提交' })
          }
        />
      )}
      <footer className={`flex flex-wrap items-start gap-2.5 ${status === PendingConfirm ? KEPT_IN_VIEW : ''}`}>
        {!quote && (
          <MessageLine reveal className="w-full">
            {action.error}
          </MessageLine>
        )}
        <LateOrder order={late} onPay={onRepeated} />
        <ContactCounterpartButton orderId={id} />
        {cancellable ? (
          <OrderCancelForm paid={status === PendingAccept} action={action} onCancel={cancel} />
        ) : (
          <div className="ml-auto">
            <EnterOrderVoiceButton orderId={id} status={status} look="primary" />
            {status === PendingConfirm && (
              <ActionButton
                look="primary"
                name="confirm"
                action={action}
                busyText="正在确认…"
                onRun={() => send(confirm)}
              >
                确认服务完成
              </ActionButton>
            )}
            {status === Completed && (
              <ActionButton
                look={order.review_score ? 'primary' : 'plain'}
                name="repeat"
                action={action}
                busyText="正在创建新订单…"
                title="复用本次游戏、服务和时长，按当前服务价格生成新订单，核对后付款。"
                onRun={repeat}
              >
                再次下单
              </ActionButton>
            )}
          </div>
        )}
      </footer>
      {status === Refunded && orderCancelReasonLabel(order.cancel_reason) && (
        <p className="text-note wrap-anywhere text-muted">取消原因：{cancelReasonText(order)}</p>
      )}
    </>
  );
}

const quoteAnswer = (order: CompanionOrder, quote: OrderQuote, answer: 'accept' | 'reject'): OrderStep => ({
  path: `quote/${quote.id}/${answer}`,
  isDone({ pending_quote, duration, total_amount }) {
    const wanted = answer === 'accept' ? quote : order;
    return pending_quote?.id !== quote.id && duration === wanted.duration && total_amount === wanted.total_amount;
  },
  doubt: answer === 'accept' ? '报价可能已接受' : '报价可能已拒绝',
});

interface QuoteProps {
  quote: OrderQuote;
  action: Action;
  onAnswer: (answer: 'accept' | 'reject') => Promise<void>;
}

function Quote({ quote, action, onAnswer }: QuoteProps) {
  return (
    <section className="flex items-center gap-2.5 rounded-m bg-warning/12 px-5 py-4">
      <div className="min-w-0 grow">
        <h4 className="font-semibold text-warning">陪玩提出了快捷报价</h4>
        <p className="tabular-nums">
          {quote.duration} 小时 · 原价 ¥{money(quote.total_amount)} · 实付 ¥{money(quote.real_pay)}
        </p>
        {quote.note && <p className="text-note wrap-anywhere text-muted">{quote.note}</p>}
      </div>
      <ActionButton action={action} onRun={() => onAnswer('reject')}>
        拒绝报价
      </ActionButton>
      <ActionButton look="primary" action={action} onRun={() => onAnswer('accept')}>
        接受报价
      </ActionButton>
    </section>
  );
}
