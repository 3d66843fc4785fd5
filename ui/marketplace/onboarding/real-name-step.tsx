/*
 * Collects the real name and ID number and sends them when the button is pressed; the wizard moves
 * on only if the check succeeds. `submitRealNameCheck` both validates the input and words the
 * failures, and `useAction` brings its message to the line below the fields. The button therefore
 * stays enabled for incomplete input, which is answered with a message.
 */
import { useState } from 'react';
import { Field } from '../../kit/controls/field.tsx';
import { ShieldCheckIcon } from '../../kit/display/icons.ts';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { refreshQueries } from '../../service/query-client.ts';
import { useUserActions } from '../../service/session/current-user.ts';
import { useAction } from '../parts/action.tsx';
import { identityQuery, limitIdNumber, submitRealNameCheck } from './real-name-check.ts';
import { OnboardingButton, OnboardingField, StepBody } from './step-parts.tsx';

/** Name and number are kept only in this step's state, and discarded on unmount. */
export function RealNameStep({ onPassed }: { onPassed: () => void }) {
  const [name, setName] = useState('');
  // Holds at most 18 digits or X, because each change passes through `limitIdNumber`: a pasted
  // '1101 01' becomes '110101'.
  const [idNumber, setIdNumber] = useState('');
  const check = useAction();
  const { invalidateUser } = useUserActions();
  const submit = async () => {
    // Throws unless name and number match, so nothing below runs after a failed check.
    await submitRealNameCheck(name, idNumber);
    // Neither refresh is awaited, so the user needn't wait for them. The refetched identity may
    // itself advance the wizard, which is why the parent's `onPassed` moves to at least step 2
    // instead of adding one.
    void refreshQueries(identityQuery.queryKey);
    void invalidateUser();
    onPassed();
  };
  return (
    <StepBody
      footer={
        <>
          认证通过后，下一步填写基础资料。
          <OnboardingButton busy={check.busy} onClick={() => check.run(submit)}>
            {check.busy ? '认证中…' : '开始实名认证'}
          </OnboardingButton>
        </>
      }
    >
      <div className="flex items-center gap-4 rounded-m bg-accent/8 p-4">
        <ShieldCheckIcon className="size-8 text-accent" />
        <p className="text-note text-muted">
          <b className="block text-body font-semibold text-text">实名认证是接单的基础条件</b>
          认证信息仅用于身份核验，不会公开展示。
        </p>
      </div>
      <OnboardingField title="身份信息" required hint="请与身份证信息保持一致">
        <Field
          label="真实姓名"
          placeholder="请输入身份证上的姓名"
          autoComplete="name"
          value={name}
          onChange={setName}
        />
        <Field
          label="身份证号码"
          placeholder="请输入18位身份证号码"
          inputMode="numeric"
          autoComplete="off"
          spellCheck={false}
          value={idNumber}
          onChange={(text) => setIdNumber(limitIdNumber(text))}
          className="mt-2"
        />
      </OnboardingField>
      <p className="text-hint text-faint">请确认填写的信息真实有效。认证通过后，才能继续设置陪玩服务资料。</p>
      <MessageLine>{check.error}</MessageLine>
    </StepBody>
  );
}
