/*
 * Shows who invited the user and, when nobody has, lets them bind an invite code. `InviterBox`
 * works from the `status` it is given, and `BindForm` takes the place of the prompt once its
 * button is pressed. The form checks the code's length, sends it through `sendOnce` with the
 * referral status query as the record to check, and then refreshes that same query. Closing the
 * form only switches `binding` back.
 */
import { useMutation } from '@tanstack/react-query';
import { type FormEvent, useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { answerOf } from '../../service/client.ts';
import {
  getApiReferralStatusOptions,
  postApiReferralRedeem,
  type ReferralStatus,
} from '../../service/operations/referral.ts';
import { UserAvatar } from '../../service/people/user-avatar.tsx';
import { refreshQueries } from '../../service/query-client.ts';
import { sendOnce, toastFailure } from '../../service/send-once.ts';
import { toast } from '../../service/window/toast-store.ts';
import { InfoBox } from './info-box.tsx';

/** Shows the user's inviter, or a field for an invite code if there is none. */
export function InviterBox({ status, loading }: { status: ReferralStatus; loading: boolean }) {
  // Consulted only when there is neither a name nor `has_redeemed`, so a status that reports an
  // inviter replaces the form even while this is still true.
  const [binding, setBinding] = useState(false);
  const { is_official, has_redeemed, inviter_nickname, inviter_avatar, inviter_user_id } = status;
  // An official invitation wins over a nickname. With an empty nickname and `has_redeemed` true,
  // the box falls through to 已绑定.
  const name = is_official ? '官方邀请' : inviter_nickname;
  return (
    <InfoBox title="邀请我的人">
      {loading ? (
        <span className="text-muted">加载中...</span>
      ) : name ? (
        <>
          {inviter_avatar && !is_official && (
            <UserAvatar userId={inviter_user_id} avatar={inviter_avatar} showFrame={false} className="size-7" />
          )}
          <span className="truncate">{name}</span>
        </>
      ) : has_redeemed ? (
        '已绑定'
      ) : binding ? (
        <BindForm onClose={() => setBinding(false)} />
      ) : (
        <>
          <span className="grow text-muted">无邀请人</span>
          <Button size="s" onClick={() => setBinding(true)}>
            绑定
          </Button>
        </>
      )}
    </InfoBox>
  );
}

function BindForm({ onClose }: { onClose: () => void }) {
  const [text, setText] = useState('');
  const record = getApiReferralStatusOptions();
  const { mutateAsync } = useMutation({
    meta: { silent: true },
    mutationFn: (invite_code: string) =>
      sendOnce({
        send: () => answerOf(postApiReferralRedeem({ body: { invite_code } })),
        record,
        // Only an explicit `true` counts as bound; a status without data does not.
        isDone: ({ data }) => data?.has_redeemed === true,
        unclear: '未能确认绑定结果，邀请码可能已绑定，请先查看“邀请我的人”',
      }),
    // Given to `useMutation` rather than to the call, these callbacks run even if the form has
    // been unmounted by then.
    onError: (failure) => toastFailure(failure),
    // Also after a refusal: the user may have an inviter already.
    onSettled: () => void refreshQueries(record.queryKey),
    onSuccess() {
      onClose();
      toast('success', '邀请码绑定成功');
    },
  });
  // The mutation's own `isPending` comes a moment late, and would let a second Enter through.
  const [redeem, isPending] = useBusy((code: string) => mutateAsync(code).catch(() => {}));
  const submit = (event: FormEvent) => {
    event.preventDefault();
    // The field shows capitals through CSS only, so the value is upper-cased here.
    const code = text.trim().toUpperCase();
    // Counted after trimming: ` ab12c` fills the six places of the field but leaves five
    // characters and is refused.
    if (code.length !== 6) toast('error', '请输入6位邀请码');
    else redeem(code);
  };
  return (
    <form onSubmit={submit} className="flex grow items-center gap-2">
      <input
        // biome-ignore lint/a11y/noAutofocus: the field replaces the button that was just pressed.
        autoFocus
        aria-label="邀请码"
        placeholder="输入邀请码"
        maxLength={6}
        value={text}
        // Upper-cased by CSS only: changing the value would disturb IME composition.
        onChange={(event) => setText(event.target.value)}
        className="h-7 w-0 grow rounded-s bg-window px-2 text-note uppercase outline outline-line focus:outline-accent"
      />
      <Button type="submit" size="s" look="primary" disabled={isPending} className="px-2.5">
        {isPending ? '绑定中' : '确认'}
      </Button>
      <Button size="s" look="ghost" disabled={isPending} onClick={onClose} className="-mx-1 px-1">
        取消
      </Button>
    </form>
  );
}
