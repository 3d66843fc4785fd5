import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { singleFlight } from '../../kit/flow.ts';
import { isText } from '../../kit/record.ts';
import { companionError, companionPost } from '../../service/companion/companion.ts';
import type { CompanionOrder } from '../../service/companion/companion-order.ts';

const RENEW_MS = 300_000;
const CHECK_MS = 3000;

async function requestAlipayQr(orderId: number): Promise<string> {
  const answer = await companionPost<{ pay_url?: string } | null>(
    `/api/orders/${orderId}/pay`,
    undefined,
    '支付宝收银台暂不可用，请稍后重试。',
  );
  if (!isText(answer?.pay_url)) throw new Error('支付宝收银台地址为空，请稍后重试');
  return answer.pay_url;
}

interface PaymentOptions {
  /** Alipay is chosen, no quote is pending and there is time left. */
  payable: boolean;
  /** Called with an empty string when a request starts, and with the error when it fails. */
  onFeedback: (text: string) => void;
  /** Called after each payment status check. */
  onChecked: () => Promise<unknown>;
}

/**
 * While the order is payable: requests its payment URL, renews it, and polls the payment status. A URL is valid for one
 * amount only. Remount for each order.
 */
export function usePaymentAddress({ id, real_pay: amount }: CompanionOrder, { payable, ...options }: PaymentOptions) {
  const [held, setHeld] = useState<{ amount?: number; url: string }>();
  const [failed, setFailed] = useState(false);
  const [request] = useState(() => singleFlight((_amount?: number) => requestAlipayQr(id)));
  const onFeedback = useEffectEvent(options.onFeedback);
  const onChecked = useEffectEvent(options.onChecked);
  if (held && held.amount !== amount) setHeld(undefined);
  const address = held?.url;

  useEffect(() => {
    if (!payable || address) return;
    let stale = false;
    onFeedback('');
    request(amount).then(
      (url) => stale || setHeld({ amount, url }),
      (error) => {
        if (stale) return;
        setFailed(true);
        onFeedback(companionError(error));
      },
    );
    return () => {
      stale = true;
      setFailed(false);
    };
  }, [payable, address, amount, request]);

  const checking = useRef(false);
  useEffect(() => {
    if (!payable || !address) return;
    const check = async () => {
      if (checking.current) return;
      checking.current = true;
      try {
        await companionPost(`/api/orders/${id}/payment/status`);
        await onChecked();
      } catch {
        // The next check tries again.
      }
      checking.current = false;
    };
    const checks = setInterval(check, CHECK_MS);
    const renewal = setTimeout(() => setHeld(undefined), RENEW_MS);
    return () => {
      clearInterval(checks);
      clearTimeout(renewal);
    };
  }, [payable, address, id]);

  return { address, requesting: payable && !address && !failed };
}
