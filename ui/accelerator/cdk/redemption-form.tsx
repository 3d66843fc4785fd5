/*
 * Draws the two views of a redemption: the code form and the confirmation of the granted hours.
 * Neither keeps the code or the result itself; the form reads them from the `Redemption` it is
 * given and reports typing and submitting back to it. The page and the dialog choose which view to
 * show.
 */
import { useEffect, useRef } from 'react';
import { ignoreHeldEnter } from '../../kit/controls/behaviour/held-enter.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { CheckCircleIcon } from '../../kit/display/icons.ts';
import type { Redemption } from './use-redemption.ts';

export function RedemptionForm({ redemption, placeholder }: { redemption: Redemption; placeholder: string }) {
  // `signedIn` only changes the button's text here. The submit handler is the same in both cases,
  // and `redemption` decides whether to send the code or go to the login page.
  const { code, error, pending, signedIn } = redemption;
  const field = useRef<HTMLInputElement>(null);
  // A disabled field loses focus: restore it so that the user can correct the code.
  useEffect(() => {
    // This also runs on mount, so the form opens with the field focused.
    if (!pending) field.current?.focus();
  }, [pending]);
  return (
    <form
      className="grid gap-5"
      // The field regains the focus after a failure.
      onKeyDown={ignoreHeldEnter}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and load the document again.
        event.preventDefault();
        redemption.submit();
      }}
    >
      <Field
        ref={field}
        label="活动兑换码"
        placeholder={placeholder}
        value={code}
        onChange={redemption.type}
        error={error}
        disabled={pending}
        maxLength={64}
        autoComplete="off"
        autoCapitalize="characters"
        spellCheck={false}
      />
      <Button look="primary" size="l" type="submit" disabled={pending || !code.trim()}>
        {pending ? '正在兑换…' : signedIn ? '确认兑换' : '登录并继续兑换'}
      </Button>
    </form>
  );
}

/**
 * `autoFocus` gives the keyboard a place to go, because the form that held the focus is no longer
 * there when this view appears.
 */
export function RedemptionSuccess({ hours, onDone }: { hours: string; onDone: () => void }) {
  return (
    <div role="status" className="grid justify-items-center text-center">
      <CheckCircleIcon className="size-11 text-success" />
      <h2 className="mt-2 text-title font-semibold">兑换成功</h2>
      <p className="mt-2 text-muted">
        <span className="mr-1.5 text-[44px] leading-none font-semibold text-accent">{hours}</span>小时已到账
      </p>
      <p className="mt-3 text-note text-muted">奖励已发放至当前 ZOVO 账号。</p>
      <Button look="primary" size="l" autoFocus ignoreDoubleClick onClick={onDone} className="mt-6 w-full">
        完成
      </Button>
    </div>
  );
}
