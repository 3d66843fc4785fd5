/*
 * Holds the sending mark and the countdowns that the account rows share. A send marks its target,
 * waits for the request, starts that target's countdown once the request has succeeded, and clears
 * the mark. A single ticker lowers the running countdowns together.
 */
import { useEffect, useState } from 'react';
import { answerOf } from '../../service/client.ts';
import { postApiAuthSmsCurrent, postApiAuthSmsSend } from '../../service/operations/auth.ts';
import { toast } from '../../service/window/toast-store.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { requireValid, validateNewPhone } from './account-validators.ts';

export type CodeTarget = 'phone' | 'newPhone' | 'wechat';

const CODE_RESEND_SECONDS = 60;

/** Sends SMS codes, one request at a time, with a one-minute cooldown per target. */
export function useVerificationCodes() {
  const [sending, setSending] = useState<CodeTarget>();
  const [seconds, setSeconds] = useState<Record<CodeTarget, number>>({ phone: 0, newPhone: 0, wechat: 0 });

  // The effect depends on this flag and not on the seconds, so one interval lasts through its own
  // ticks. If "phone" is at 20 when "wechat" starts at 60, the same ticker serves both and stops
  // after both have reached 0.
  const counting = Object.values(seconds).some((left) => left > 0);
  useEffect(() => {
    if (!counting) return;
    // Targets that are already at 0 stay there while another one is still counting.
    const lower = (left: number) => Math.max(0, left - 1);
    const tick = () =>
      setSeconds((now) => ({ phone: lower(now.phone), newPhone: lower(now.newPhone), wechat: lower(now.wechat) }));
    const ticker = setInterval(tick, 1000);
    return () => clearInterval(ticker);
  }, [counting]);

  // The request is passed as a function, so that a check inside it throws within withToast and not
  // before it.
  const send = async (target: CodeTarget, request: () => Parameters<typeof answerOf>[0]) => {
    setSending(target);
    await withToast({ failed: '验证码发送失败' }, async () => {
      await answerOf(request());
      // Comes after the answer, so a failed request starts no cooldown and can be repeated at
      // once.
      setSeconds((now) => ({ ...now, [target]: CODE_RESEND_SECONDS }));
      toast('success', '验证码已发送');
    });
    setSending(undefined);
  };

  return {
    sending,
    seconds,
    // Both targets make the same request; the target just decides which button shows the progress
    // and the countdown.
    sendCurrentPhoneCode: (target: 'phone' | 'wechat') => send(target, () => postApiAuthSmsCurrent()),
    sendNewPhoneCode: (phone: string) =>
      send('newPhone', () => {
        requireValid(validateNewPhone(phone));
        return postApiAuthSmsSend({ body: { phone } });
      }),
  };
}

export type VerificationCodes = ReturnType<typeof useVerificationCodes>;
