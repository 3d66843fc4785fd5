/*
 * Shows whether the user's real name is verified and, if not, offers a form that sends name and ID
 * number for a check. A request that is answered can still mean a mismatch, so there are three
 * outcomes: a failure, a mismatch that is also shown in the form, and a success that clears and
 * closes it. A local flag marks the success at once, before the user data has been read again.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { ShieldCheckIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { textOf } from '../../kit/record.ts';
import { answerOf } from '../../service/client.ts';
import { postApiUserIdCardCheck } from '../../service/operations/user.ts';
import { useUserActions } from '../../service/session/current-user.ts';
import { toast } from '../../service/window/toast-store.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { AccountRow, LabeledInput, PanelForm, type PanelState } from './account-row.tsx';
import { type IdCardForm, requireValid, validateIdCardForm } from './account-validators.ts';

const EMPTY: IdCardForm = { name: '', idcard: '' };

/** Name and number stay in this row's state: a mutation would keep them in the query cache. */
export function RealNameRow({ verified, panel }: { verified: boolean; panel: PanelState }) {
  const { invalidateUser } = useUserActions();
  const [form, setForm] = useState(EMPTY);
  // The reason of the last mismatch. It stays in the form until cancel, success or another
  // mismatch replaces it; typing does not remove it.
  const [mismatch, setMismatch] = useState('');
  // Bridges the time until the refreshed user arrives through verified. It is not set back while
  // the row stays mounted.
  const [justVerified, setJustVerified] = useState(false);
  const finish = () => {
    setForm(EMPTY);
    setMismatch('');
    panel.close();
  };

  const [checkRealName, busy] = useBusy(() =>
    withToast({ failed: '实名认证失败' }, async () => {
      requireValid(validateIdCardForm(form));
      // The number needs no trimming here: its field already trims it and turns a final "x" into
      // "X" at input.
      const body = { name: form.name.trim(), idcard: form.idcard };
      const result = await answerOf(postApiUserIdCardCheck({ body })).finally(() => void invalidateUser());
      // Only an explicit true counts as a match. A missing result or a missing field is treated as
      // a mismatch, with the default text if no description came along.
      if (result?.consistent !== true) {
        const reason = textOf(result?.desc) || '姓名和身份证号不一致';
        setMismatch(reason);
        // Returning before finish keeps the panel open with what was typed, so that it can be
        // corrected.
        return toast('error', reason);
      }
      setJustVerified(true);
      finish();
      toast('success', '实名认证通过');
    }),
  );

  // Once this is true the row has no action, and without an action AccountRow shows neither button
  // nor panel.
  const done = verified || justVerified;
  return (
    <AccountRow
      title="实名认证"
      icon={<ShieldCheckIcon />}
      value={done ? '已实名' : '暂未实名'}
      highlighted={done}
      action={done ? undefined : '去认证'}
      panel={panel}
    >
      <PanelForm onSubmit={checkRealName} onCancel={finish} submitText={busy ? '认证中' : '提交认证'} busy={busy}>
        <LabeledInput
          autoFocus
          label="真实姓名"
          placeholder="请输入真实姓名"
          value={form.name}
          onChange={(name) => setForm({ ...form, name })}
        />
        <LabeledInput
          label="身份证号"
          placeholder="请输入身份证号"
          value={form.idcard}
          onChange={(text) => setForm({ ...form, idcard: text.trim().toUpperCase() })}
        />
        <MessageLine>{mismatch}</MessageLine>
      </PanelForm>
    </AccountRow>
  );
}
