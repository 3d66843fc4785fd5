/*
 * Shows whether a WeChat account is bound and lets the user unbind it with a code sent to the
 * current phone. The row offers no way to bind one, so its button and panel exist only while bound
 * is true. Submitting checks the code, sends it with the unbinding request, has the user read
 * again whatever the outcome, and on success clears and closes the form.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { ChatsIcon } from '../../kit/display/icons.ts';
import { answerOf } from '../../service/client.ts';
import { deleteApiUserWechat } from '../../service/operations/user.ts';
import { useUserActions } from '../../service/session/current-user.ts';
import { toast } from '../../service/window/toast-store.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { AccountRow, CodeInput, PanelForm, type PanelState } from './account-row.tsx';
import { requireValid, validateUnbindCode } from './account-validators.ts';
import type { VerificationCodes } from './use-verification-codes.ts';

interface WeChatRowProps {
  /** Undefined while unknown. */
  bound?: boolean;
  /**
   * Only for display: the parent passes a text such as "未绑定" when the user has no phone.
   */
  phone: string;
  codes: VerificationCodes;
  panel: PanelState;
}

export function WeChatRow({ bound, phone, codes, panel }: WeChatRowProps) {
  const { invalidateUser } = useUserActions();
  const [code, setCode] = useState('');
  // Cancel and success both drop the code; closing with the row's button keeps it.
  const finish = () => {
    setCode('');
    panel.close();
  };

  const [unbindWechat, busy] = useBusy(() =>
    withToast({ failed: '解绑微信失败' }, async () => {
      requireValid(validateUnbindCode(code));
      // A rejection skips the steps below, so the code stays in the field. The refresh runs in
      // either case and is not waited for.
      await answerOf(deleteApiUserWechat({ body: { code } })).finally(() => void invalidateUser());
      finish();
      toast('success', '微信已解绑');
    }),
  );

  // An unknown state would read as not bound here, so the row tests for undefined first and shows
  // that it is loading.
  const state = bound ? '已绑定' : '未绑定';
  return (
    <AccountRow
      title="微信账号"
      icon={<ChatsIcon className="text-success" />}
      value={bound === undefined ? '加载中' : state}
      highlighted={bound}
      action={bound ? '解绑' : undefined}
      panel={panel}
    >
      <PanelForm onSubmit={unbindWechat} onCancel={finish} submitText={busy ? '提交中' : '确认解绑'} busy={busy}>
        <p className="text-note text-muted">验证码将发送至当前手机号 {phone}</p>
        <CodeInput
          autoFocus
          label="验证码"
          placeholder="6 位验证码"
          value={code}
          onChange={setCode}
          codes={codes}
          target="wechat"
          onSend={() => codes.sendCurrentPhoneCode('wechat')}
        />
      </PanelForm>
    </AccountRow>
  );
}
