/*
 * Renders the cashier for an unpaid order: the bill, the choice of method, the QR code and a
 * manual refresh. usePaymentAddress supplies the address and the request state, and
 * CompanionPayment reduces these, the deadline and a pending quote to one key of STATES that
 * selects the texts and the picture. Deadline counts the time down and reports expiry upwards,
 * which closes the address hook and replaces the code. Feedback from the hook and from the refresh
 * button shares one line.
 */
import { QRCodeSVG } from 'qrcode.react';
import { memo, useEffect, useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { ChatsIcon, ClockIcon, LockIcon, ShieldCheckIcon, WalletIcon } from '../../kit/display/icons.ts';
import { Spinner } from '../../kit/display/spinner.tsx';
import { Tag } from '../../kit/display/tag.tsx';
import { useNow } from '../../kit/hooks/use-now.ts';
import { money } from '../../service/companion/companion.ts';
import {
  type CompanionOrder,
  formatOrderAcceptRemaining,
  OrderStatus,
  orderPaymentRemaining,
} from '../../service/companion/companion-order.ts';
import { Facts } from '../parts/facts.tsx';
import { ServiceGameIcon } from '../parts/service-game-icon.tsx';
import { type ReadOrder, usePaymentAddress } from './use-payment-address.ts';

export interface CompanionPaymentProps {
  order: CompanionOrder;
  /** A fetch of the order is taking noticeably long. */
  checking: boolean;
  /**
   * Handed on to usePaymentAddress. The refresh button goes through payment.check() instead of
   * calling this directly.
   */
  onRefresh: ReadOrder;
}

/**
 * The const assertion keeps each value a literal type, which setMethod requires.
 */
const METHODS = [
  { value: 'wechat', label: '微信支付', Icon: ChatsIcon, colour: 'text-success' },
  { value: 'alipay', label: '支付宝', Icon: WalletIcon, colour: 'text-accent' },
] as const;

/** The texts shown instead of the QR code, and the notice below it. */
const STATES = {
  expired: ['付款时间已到', '请刷新订单查看最新状态', '订单是否关闭以最新订单状态为准。'],
  quoted: ['请先确认报价', '确认报价后可继续付款', '订单存在待确认报价，当前无法付款。'],
  code: ['', '支付宝扫码付款'],
  requesting: ['正在生成付款二维码', '二维码生成后会自动显示'],
  unanswered: ['付款码获取失败', '请刷新订单状态重试'],
  closed: ['支付暂未开放', '支付宝支付暂不可用'],
};

/** The cashier of an unpaid order. The customer pays on their phone, so only the order's status reveals the payment. */
export function CompanionPayment({ order, checking, onRefresh }: CompanionPaymentProps) {
  const [method, setMethod] = useState<'wechat' | 'alipay'>('alipay');
  const [feedback, setFeedback] = useState('');
  // Computed during the first render because Deadline reports only in an effect. Otherwise an
  // order that is already too old would start with the payment address open.
  const [expired, setExpired] = useState(() => orderPaymentRemaining(order, Date.now()) === 0);
  const alipay = method === 'alipay';
  // Expiry takes precedence over a quote, since confirming the quote is no use once the time is
  // up.
  const blocked = expired ? 'expired' : order.pending_quote ? 'quoted' : undefined;
  const payment = usePaymentAddress(order, {
    open: alipay && !expired,
    onFeedback: setFeedback,
    onRefresh,
  });
  const { address, requesting, unanswered } = payment;
  // The order is read before anything is requested. A failed read stops here because the order may
  // already be paid, and only a status still at PendingPayment leads on to requestMissing().
  const [refresh, refreshing] = useBusy(async () => {
    setFeedback('');
    const { isError, data } = await payment.check();
    if (isError) return setFeedback('订单状态暂未更新，请稍后重试。');
    if (data?.status !== OrderStatus.PendingPayment) return setFeedback('订单状态已更新。');
    setFeedback('订单仍待支付，请以订单状态为准。');
    payment.requestMissing();
  });

  // The address belongs to Alipay, so choosing WeChat hides the code whatever the hook holds.
  const hasCode = alipay && address;
  // The first match wins. A blocked order never reaches the code state, even with an address at
  // hand: expired plus an address still gives "expired".
  const state = blocked ?? (hasCode ? 'code' : requesting ? 'requesting' : unanswered ? 'unanswered' : 'closed');
  const channelNotice = alipay
    ? '请使用支付宝扫一扫，扫码后在支付宝收银台完成付款。'
    : '微信支付尚未开通，暂不支持付款。';
  // Rows with three texts bring their own notice. Those with two, such as "requesting", leave it
  // undefined and fall back to the notice of the chosen channel.
  const [title, hint, notice = channelNotice] = STATES[state];
  const codeLabel = hasCode ? '支付宝付款二维码' : unanswered ? title : '支付渠道待开通，暂无付款二维码';

  return (
    <section className="grid gap-3">
      <header className="flex items-center justify-between">
        <h3 className="text-title font-semibold">订单支付</h3>
        <Deadline order={order} onExpiredChange={setExpired} />
      </header>
      <div className="grid gap-3 @xl:grid-cols-2">
        <div className="flex min-w-0 flex-col gap-4 rounded-m bg-raised p-5">
          <Bill order={order} />
          <div className="mt-auto border-t border-line pt-4">
            <p className="flex items-baseline justify-between">
              应付金额
              <b className="text-hero font-bold text-accent tabular-nums">¥{money(order.real_pay)}</b>
            </p>
            <p className="text-right text-hint text-muted">请核对订单信息后付款</p>
          </div>
          <fieldset className="grid grid-cols-2 gap-2.5">
            <legend className="mb-2 text-note text-muted">支付方式</legend>
            {METHODS.map(({ value, label, Icon, colour }) => (
              <button
                key={value}
                type="button"
                aria-pressed={value === method}
                onClick={() => {
                  // Pressing the method already chosen keeps the feedback, while a real change
                  // clears it because it concerned the other method.
                  if (value !== method) setFeedback('');
                  setMethod(value);
                }}
                className="flex h-10 items-center gap-2 rounded-s border border-line px-3 transition-colors hover:bg-hover aria-pressed:border-accent aria-pressed:bg-accent-soft"
              >
                <Icon className={colour} />
                {label}
                {value === method && <span className="ml-auto text-accent">✓</span>}
              </button>
            ))}
          </fieldset>
        </div>
        <div className="flex flex-col items-center gap-2 rounded-m bg-raised px-4 pt-5 pb-2 text-center">
          <figure aria-label={state === 'expired' ? '付款时间已到，暂不展示付款码' : codeLabel}>
            <div className="mx-auto grid size-56 place-content-center justify-items-center gap-3 overflow-hidden rounded-m bg-window text-muted">
              {state === 'code' && address ? (
                <PaymentCode address={address} />
              ) : (
                <>
                  {state === 'requesting' ? <Spinner className="size-8" /> : <LockIcon className="size-8" />}
                  <b className="font-semibold text-text">{title}</b>
                </>
              )}
            </div>
            <figcaption className="mt-2.5 font-medium">{hint}</figcaption>
          </figure>
          <p role="status" className="text-hint text-muted">
            {notice}
          </p>
          <Button size="s" busy={refreshing} onClick={() => checking || refresh()} className="mt-1 w-28">
            {checking || refreshing ? '正在查询…' : '刷新订单状态'}
          </Button>
          <p role="status" className="min-h-lh text-hint text-warning">
            {feedback}
          </p>
        </div>
      </div>
      <footer className="flex justify-between text-hint text-muted">
        <span>支付成功后，订单状态将自动更新</span>
        <span>请勿向个人账户转账</span>
      </footer>
    </section>
  );
}

/**
 * Memoised on the address string, so feedback or a changed button doesn't encode the same code
 * again. Fixed dark-on-white colours and a margin of four modules keep it scannable on any theme.
 */
const PaymentCode = memo(({ address }: { address: string }) => (
  <QRCodeSVG aria-hidden value={address} size={224} level="L" marginSize={4} fgColor="#11161e" bgColor="#ffffff" />
));

/** The only part that re-renders every second; its fixed size avoids a layout of the surrounding page. */
function Deadline({ order, onExpiredChange }: { order: CompanionOrder; onExpiredChange: (expired: boolean) => void }) {
  // Exactly zero means expired. Any other empty result shows the general instruction instead of a
  // countdown.
  const remaining = orderPaymentRemaining(order, useNow(1000));
  const expired = remaining === 0;
  // Depends on the flag, not on the remaining time: the parent hears of it on mount and when it
  // flips, and isn't re-rendered every second.
  useEffect(() => onExpiredChange(expired), [expired, onExpiredChange]);
  const ended = expired ? '付款时间已到' : '请在下单后10分钟内支付';
  return (
    <span
      role="timer"
      aria-label="剩余付款时间"
      className={`flex h-6 w-56 items-center justify-end gap-1.5 font-medium tabular-nums contain-strict ${expired ? 'text-danger-text' : 'text-warning'}`}
    >
      <ClockIcon className="size-4" />
      {remaining ? `剩余 ${formatOrderAcceptRemaining(remaining)}` : ended}
    </span>
  );
}

function Bill({ order }: { order: CompanionOrder }) {
  const game = order.game ?? '';
  // A missing discount counts as zero and is shown without the minus sign and the success colour.
  const discount = order.discount_amount ?? 0;
  return (
    <section aria-label="订单信息" className="grid grid-cols-1 gap-3">
      <div className="flex items-center gap-2.5">
        <ServiceGameIcon game={game} named={false} className="size-8" />
        <h4 className="truncate text-lead font-semibold">{game}</h4>
        <Tag className="max-w-32 overflow-hidden">{order.service_type}</Tag>
      </div>
      <Facts
        className="gap-y-1"
        rows={[
          ['服务时长', `${order.duration ?? '—'} 小时`],
          ['订单编号', order.order_no],
          ['订单金额', `¥${money(order.total_amount)}`],
          [
            '优惠减免',
            <span key="discount" className={discount > 0 ? 'text-success' : ''}>
              {discount > 0 && '−'}¥{money(discount)}
            </span>,
          ],
        ]}
      />
      <p className="flex items-center gap-1.5 text-hint text-muted">
        <ShieldCheckIcon className="size-4 text-success" />
        <span className="text-text">平台订单保障</span>
        订单留痕 · 服务可追溯
      </p>
    </section>
  );
}
