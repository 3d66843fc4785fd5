/*
 * Lets a companion propose a new duration and price for an order that hasn't been paid. A query
 * supplies the order, and `standingOf` decides between a notice, when the price is locked or a
 * quote is already waiting, and the form. The form checks its input and posts the quote through
 * `sendOnce`, which gets the same order query to look for the quote on the order. `onDone` closes
 * the editor, either from a button or after a successful send.
 */
import { useQuery } from '@tanstack/react-query';
import { type ReactNode, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { LoadingState } from '../../kit/display/loading-state.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { companionError, companionPost, money } from '../../service/companion/companion.ts';
import { type CompanionOrder, OrderStatus } from '../../service/companion/companion-order.ts';
import { sendOnce } from '../../service/send-once.ts';
import { orderQuery } from '../orders/order-queries.ts';
import { ActionButton, useAction } from '../parts/action.tsx';
import { PRICE_INPUT, quoteCents } from '../parts/yuan.ts';

/**
 * The error text in `send` names this limit in words, so keep them in step.
 */
const LONGEST_HOURS = 8;

/**
 * Shared by the component and by `sendOnce`, so that both mean the same query.
 */
const quotedOrder = (id: number) => orderQuery(id, 'coach', 'coach-order-quote');

/** Proposes another price for an unpaid order. It watches the order, whose price is locked once its payment begins. */
export function QuickQuoteEditor({ orderId, onDone }: { orderId: number; onDone: () => void }) {
  const query = useQuery(quotedOrder(orderId));
  const order = query.data;
  // Wraps a message with a close button, as the form's own cancel button isn't visible in these
  // cases.
  const notice = (text: ReactNode) => (
    <div className="flex items-center gap-3 text-note">
      <div className="min-w-0 grow wrap-anywhere">{text}</div>
      <Button size="s" onClick={onDone}>
        关闭
      </Button>
    </div>
  );
  // Falsy both before the order has loaded and when a quote can be made, which is why the form's
  // condition also asks for `order`.
  const standing = order && standingOf(order);
  return (
    <div className="rounded-s bg-page p-4">
      {query.isPending && <LoadingState className="h-30">正在读取报价状态…</LoadingState>}
      {query.isError
        ? notice(<MessageLine onRetry={query.refetch}>{companionError(query.error)}</MessageLine>)
        : standing && notice(standing)}
      {/* Hidden rather than unmounted after a failed fetch, to keep typed input. */}
      {order && !standing && (
        <QuoteForm
          key={`${order.duration}:${order.total_amount}`}
          order={order}
          hidden={query.isError}
          onDone={onDone}
        />
      )}
    </div>
  );
}

/** The reason why no price can be quoted; undefined if one can. */
function standingOf({ status, payment_started_at, pending_quote: quote }: CompanionOrder): ReactNode {
  // Either sign is enough to lock the price: an order may still be pending payment although its
  // payment has started. This is tested before the pending quote, so a locked order never shows as
  // waiting for confirmation.
  if (status !== OrderStatus.PendingPayment || payment_started_at)
    return '订单已发起支付或状态已变化，当前金额已锁定。';
  // Without a pending quote this yields the empty value itself, which the caller takes as leave to
  // show the form.
  return (
    quote && (
      <>
        <b className="text-body font-semibold">等待用户确认报价</b>
        <p className="text-muted">
          {quote.duration} 小时 · 原价 ¥{money(quote.total_amount)} · 用户实付 ¥{money(quote.real_pay)}
        </p>
        {quote.note && <p className="text-muted">{quote.note}</p>}
      </>
    )
  );
}

/**
 * The parent's `key` holds the order's duration and total, so a change in either mounts a new form
 * with the new values and discards what was typed. Other updates to the order keep the input.
 */
function QuoteForm({ order, hidden, onDone }: { order: CompanionOrder; hidden: boolean; onDone: () => void }) {
  // Kept as text so that the field can be empty or half typed; `send` converts it. An order
  // without a duration starts at 1.
  const [hours, setHours] = useState(String(order.duration ?? 1));
  const [price, setPrice] = useState(money(order.total_amount));
  const [note, setNote] = useState('');
  const action = useAction();
  const send = async () => {
    const [duration, total_amount] = [Number(hours), quoteCents(price)];
    // An empty hours field becomes 0 and fails the lower bound, 2.5 fails the integer test, and 9
    // exceeds the limit. `!total_amount` refuses both a missing amount and zero.
    if (!total_amount || !Number.isInteger(duration) || duration < 1 || duration > LONGEST_HOURS) {
      throw new Error('请输入1至8小时和0.01至10000元，金额最多两位小数');
    }
    await sendOnce({
      send: () => companionPost(`/api/orders/${order.id}/quote`, { duration, total_amount, note: note.trim() }),
      record: quotedOrder(order.id),
      // The quote counts as sent when the order's pending one has the same duration and total. The
      // note isn't compared.
      isDone: ({ pending_quote: quote }) => quote?.duration === duration && quote.total_amount === total_amount,
      unclear: '未能确认结果，报价可能已发送，请先查看订单报价',
    });
    // Reached only if `sendOnce` resolves; after an error the form stays open with its input.
    onDone();
  };
  return (
    <div hidden={hidden} className="grid grid-cols-1 gap-3">
      <p className="text-note text-muted">
        <b className="mr-3 text-body font-semibold text-text">快捷报价</b>
        用户确认后生效，保留本单原有折扣比例。
      </p>
      <div className="grid grid-cols-[140px_180px_1fr] items-end gap-3">
        <Field label="时长（小时）" type="number" min={1} max={LONGEST_HOURS} value={hours} onChange={setHours} />
        <Field label="订单原价（元）" {...PRICE_INPUT} value={price} onChange={setPrice} />
        <Field
          aria-label="报价说明"
          placeholder="给用户的报价说明（选填）"
          maxLength={200}
          value={note}
          onChange={setNote}
        />
      </div>
      <MessageLine>{action.error}</MessageLine>
      <div className="flex justify-end gap-2.5">
        <Button onClick={onDone}>取消</Button>
        <ActionButton look="primary" action={action} busyText="发送中…" onRun={send}>
          发送报价
        </ActionButton>
      </div>
    </div>
  );
}
