/*
 * Runs a redemption from the typed code to the granted hours. A submission is cleaned up and saved
 * as a draft, then either sent or, without a token, replaced by a redirect to the login page. The
 * draft lives in session storage, so the form can start with it after the login, and it is removed
 * once the hours are granted. Success also refreshes the remaining time and the user's data, while
 * a failure becomes the form's error text.
 */
import { useMutation } from '@tanstack/react-query';
import { useState } from 'react';
import { attempt } from '../../kit/attempt.ts';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { isRecord, textOf } from '../../kit/record.ts';
import { useRouter } from '../../kit/router.ts';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import { getApiAcceleratorRemainQueryKey } from '../../service/operations/accelerator.ts';
import { postApiActivityCdkRedeem } from '../../service/operations/activity.ts';
import { getApiUserInfoQueryKey } from '../../service/operations/user.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { sendOnce } from '../../service/send-once.ts';
import { hasToken } from '../../service/session/tokens.ts';
import { useFormError } from '../../service/window/use-late-failure.ts';

/** Keeps the last submitted code across a redirect to the login page. */
const DRAFT_KEY = 'zovo_cdk_draft';

/** Returns the hours that were granted. */
async function redeem(code: string): Promise<string> {
  const answer = await sendOnce({
    async send() {
      const granted = await answerOf(postApiActivityCdkRedeem({ body: { code } }));
      // An answer that isn't a record doesn't confirm a grant, so it counts as a failure and not
      // as a success without hours.
      if (!isRecord(granted)) throw new Error();
      return granted;
    },
    refresh: refreshTime,
    unclear: '兑换结果未确认，时长可能已到账，请先查看剩余加速时长；如未到账，请使用相同兑换码重试',
  });
  // Reached only after a confirmed grant. After a failure the draft stays, so the same code can be
  // tried again.
  attempt(() => sessionStorage.removeItem(DRAFT_KEY));
  return textOf(answer.granted_hours);
}

const refreshTime = () => refreshQueries(getApiAcceleratorRemainQueryKey(), getApiUserInfoQueryKey());

export type Redemption = ReturnType<typeof useRedemption>;

/** The state of the activation code form, shared by the dialog and the page. */
export function useRedemption(open = true) {
  const router = useRouter();
  const savedCode = () => attempt(() => sessionStorage.getItem(DRAFT_KEY)) ?? '';
  const [code, setCode] = useState(savedCode);
  const { error, setError, fail } = useFormError(open);
  const [grantedHours, setGrantedHours] = useState<string>();

  const { mutateAsync } = useMutation({
    mutationFn: redeem,
    meta: { silent: true },
    onSuccess(hours) {
      setGrantedHours(hours);
      setCode('');
      void refreshTime();
    },
    onError(failure) {
      // A failure with a status gets the text for a definite refusal; without one the outcome is
      // unknown, and the text suggests the same code again. `Object` keeps the read from throwing
      // when the failure is null or undefined.
      const unknown = Object(failure).status
        ? '兑换失败，请稍后重试；如已扣码，请凭兑换码联系客服核对'
        : '兑换结果未确认，请稍后使用相同兑换码重试';
      // The token is checked again here because it can disappear while the request runs. The login
      // message then takes precedence over the failure's own text.
      fail(hasToken() ? getErrorMessage(failure, unknown) : '登录已过期，请重新登录后兑换。');
    },
  });

  const [submit, pending] = useBusy(async () => {
    // For example, ` abcd-efgh ` is sent as `ABCD-EFGH`. A blank entry sets the error and stops
    // before anything is stored or sent.
    const sent = code.trim().toUpperCase();
    setError(sent ? '' : '请先输入活动兑换码');
    if (!sent) return;
    attempt(() => sessionStorage.setItem(DRAFT_KEY, sent));
    // Awaited so that the form stays pending until the request ends. The catch can be empty
    // because `onError` has already shown the failure.
    if (hasToken()) await mutateAsync(sent).catch(() => {});
    else await router.push(`/login?redirect=${encodeURIComponent(router.get().path || '/accelerator')}`);
  });

  return {
    code,
    error,
    grantedHours,
    signedIn: hasToken(),
    pending,
    submit,
    type(text: string) {
      setCode(text.toUpperCase());
      setError('');
    },
    /** Resets the form, prefilled with the last code that failed. */
    restart() {
      setCode(savedCode());
      setError('');
      setGrantedHours(undefined);
    },
  };
}
