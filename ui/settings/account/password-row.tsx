/*
 * Shows whether the account has a password and offers one form that either changes it or sets a
 * first one. The hasPassword flag selects the fields, texts, checks and request together, so the
 * two cases cannot mix. Both paths check the form, wait for the answer and then clear and close
 * the form. After a change the user has to sign in again; after a first password the user data is
 * read again and the session goes on.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { LockIcon } from '../../kit/display/icons.ts';
import { answerOf } from '../../service/client.ts';
import { postApiAuthPasswordSet } from '../../service/operations/auth.ts';
import { putApiUserPassword } from '../../service/operations/user.ts';
import { useUserActions } from '../../service/session/current-user.ts';
import { signOutSaying } from '../../service/session/logout.ts';
import { toast } from '../../service/window/toast-store.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { AccountRow, LabeledInput, PanelForm, type PanelState } from './account-row.tsx';
import {
  type PasswordForm,
  requireValid,
  validateChangePasswordForm,
  validateSetPasswordForm,
} from './account-validators.ts';

const EMPTY: PasswordForm = { oldPassword: '', newPassword: '', confirmPassword: '' };

export function PasswordRow({ hasPassword, panel }: { hasPassword: boolean; panel: PanelState }) {
  const { invalidateUser } = useUserActions();
  const [form, setForm] = useState(EMPTY);
  const field = (name: keyof PasswordForm) => ({
    type: 'password',
    value: form[name],
    // The text is kept exactly as typed, unlike in the phone and code fields: a space may be part
    // of a password, and it counts towards the length.
    onChange: (text: string) => setForm({ ...form, [name]: text }),
  });
  // Serves both cancel and success. Closing the panel with the row's own button does not come
  // through here, which is why the typed text survives that.
  const finish = () => {
    setForm(EMPTY);
    panel.close();
  };

  const changePassword = async () => {
    requireValid(validateChangePasswordForm(form));
    // If this rejects, the lines below are skipped, so the form stays open with its text for
    // another attempt.
    await answerOf(putApiUserPassword({ body: { old_password: form.oldPassword, new_password: form.newPassword } }));
    finish();
    await signOutSaying('密码已修改，请重新登录');
  };
  const setFirstPassword = async () => {
    requireValid(validateSetPasswordForm(form));
    // The finally callback passes a rejection on, so a failure still skips the success steps. It
    // returns nothing to wait for, so the form closes without waiting for the refreshed user.
    await answerOf(postApiAuthPasswordSet({ body: { password: form.newPassword } })).finally(
      () => void invalidateUser(),
    );
    finish();
    toast('success', '密码已设置');
  };
  // The checks run inside withToast, so a message thrown by requireValid takes the same path as a
  // failed request.
  const [savePassword, busy] = useBusy(() =>
    hasPassword
      ? withToast({ failed: '修改密码失败' }, changePassword)
      : withToast({ failed: '设置密码失败' }, setFirstPassword),
  );

  const submitText = hasPassword ? '确认修改' : '确认设置';
  return (
    <AccountRow
      title="密码"
      icon={<LockIcon />}
      value={hasPassword ? '已设置' : '未设置'}
      action={hasPassword ? '修改' : '设置'}
      panel={panel}
    >
      <PanelForm onSubmit={savePassword} onCancel={finish} submitText={busy ? '提交中' : submitText} busy={busy}>
        {hasPassword && <LabeledInput autoFocus label="原密码" placeholder="请输入原密码" {...field('oldPassword')} />}
        <LabeledInput
          autoFocus={!hasPassword}
          label={hasPassword ? '新密码' : '密码'}
          placeholder="至少 6 位"
          {...field('newPassword')}
        />
        <LabeledInput label="确认新密码" placeholder="再次输入" {...field('confirmPassword')} />
      </PanelForm>
    </AccountRow>
  );
}
