/*
 * Changes the phone number in two steps: first the code sent to the current phone, then the new
 * number and its own code. The first step checks only the form of the code; nothing is submitted
 * until the second, which sends the number and both codes in one request. One form state spans
 * both steps, so going back loses no input. The countdowns come from the parent through codes and
 * therefore go on when the step changes or the panel closes.
 */
import { useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { PhoneIcon } from '../../kit/display/icons.ts';
import { answerOf } from '../../service/client.ts';
import { putApiUserPhone } from '../../service/operations/user.ts';
import { useUserActions } from '../../service/session/current-user.ts';
import { toast } from '../../service/window/toast-store.ts';
import { withToast } from '../../service/window/with-toast.ts';
import { AccountRow, CodeInput, LabeledInput, PanelForm, type PanelState } from './account-row.tsx';
import {
  type ChangePhoneForm,
  requireValid,
  validateChangePhoneForm,
  validateCurrentPhoneCodeStep,
} from './account-validators.ts';
import type { VerificationCodes } from './use-verification-codes.ts';

const EMPTY: ChangePhoneForm = { newPhone: '', currentPhoneCode: '', newPhoneCode: '' };

export function PhoneRow({ phone, codes, panel }: { phone: string; codes: VerificationCodes; panel: PanelState }) {
  const { invalidateUser } = useUserActions();
  const [form, setForm] = useState(EMPTY);
  // Kept apart from the form, so that the step can start over while the typed text stays.
  const [step, setStep] = useState<1 | 2>(1);
  const field = (name: keyof ChangePhoneForm) => ({
    value: form[name],
    // Trimming at input means that the checks and the request see the same text, without spaces
    // from pasting.
    onChange: (text: string) => setForm({ ...form, [name]: text.trim() }),
  });
  // Every opening of the panel comes through here and so begins at step 1. The text from before is
  // still there, so a code that was already typed need not be typed again.
  const toggle = () => {
    setStep(1);
    panel.toggle();
  };
  // The step is not reset here, because the next opening does that.
  const finish = () => {
    setForm(EMPTY);
    panel.close();
  };

  // Runs outside withToast, so it shows the message itself instead of throwing it through
  // requireValid.
  const next = () => {
    const message = validateCurrentPhoneCodeStep(form.currentPhoneCode);
    if (message) toast('error', message);
    else setStep(2);
  };
  const [changePhone, busy] = useBusy(() =>
    withToast({ failed: '修改手机号失败' }, async () => {
      // Checks the current code again along with the rest, since the whole form goes out together.
      requireValid(validateChangePhoneForm(form));
      const body = {
        new_phone: form.newPhone,
        current_phone_code: form.currentPhoneCode,
        new_phone_code: form.newPhoneCode,
      };
      // The user is read again whether the request succeeds or fails, and the success steps do not
      // wait for that. A rejection is passed on and leaves the form filled.
      await answerOf(putApiUserPhone({ body })).finally(() => void invalidateUser());
      finish();
      toast('success', '手机号已修改');
    }),
  );

  // Shared by both forms. For the step that is not current the attribute is false, which the
  // styles for "step" do not match.
  const steps = (
    <ol className="flex items-center gap-3 text-note text-muted *:aria-[current=step]:font-medium *:aria-[current=step]:text-accent">
      <li aria-current={step === 1 && 'step'}>1 当前验证</li>
      <li aria-hidden="true" className="h-px w-10 bg-faint/50" />
      <li aria-current={step === 2 && 'step'}>2 新手机号</li>
    </ol>
  );
  // The row gets the local toggle in place of the panel's own. The two forms below have different
  // keys, so React mounts a new form at each step instead of reusing the old fields, and autoFocus
  // takes effect again.
  return (
    <AccountRow title="手机号" icon={<PhoneIcon />} value={phone} action="修改" panel={{ ...panel, toggle }}>
      {step === 1 ? (
        <PanelForm key="current" onSubmit={next} onCancel={finish} submitText="下一步">
          {steps}
          <CodeInput
            autoFocus
            label="当前手机号验证码"
            placeholder="当前手机号验证码"
            {...field('currentPhoneCode')}
            codes={codes}
            target="phone"
            onSend={() => codes.sendCurrentPhoneCode('phone')}
          />
        </PanelForm>
      ) : (
        <PanelForm
          key="new"
          onSubmit={changePhone}
          onCancel={finish}
          onBack={() => setStep(1)}
          submitText={busy ? '提交中' : '确认修改'}
          busy={busy}
        >
          {steps}
          <LabeledInput
            autoFocus
            label="新手机号"
            placeholder="请输入新手机号"
            inputMode="tel"
            {...field('newPhone')}
          />
          <CodeInput
            label="新手机号验证码"
            placeholder="新手机号验证码"
            {...field('newPhoneCode')}
            codes={codes}
            target="newPhone"
            onSend={() => codes.sendNewPhoneCode(form.newPhone)}
          />
        </PanelForm>
      )}
    </AccountRow>
  );
}
