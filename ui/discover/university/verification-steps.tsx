/** The three steps of the student verification. Input is kept only in their state, and discarded on unmount. */
import { type ReactNode, type SubmitEvent, useState } from 'react';
import { useBusy } from '../../kit/controls/behaviour/busy.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { Picture } from '../../kit/display/picture.tsx';
import { trimmedText } from '../../kit/record.ts';
import { answerOf, getErrorMessage } from '../../service/client.ts';
import {
  postApiUserIdCardCheck,
  postApiUserUniversityCheck,
  type UniversityCheckResult,
} from '../../service/operations/user.ts';
import { useUserActions } from '../../service/session/current-user.ts';
import { ID_CARD_PATTERN } from '../../service/session/id-card.ts';
import { settings } from '../../service/settings.ts';
import { openHttpLink } from '../../service/window/links.ts';
import { useFormError } from '../../service/window/use-late-failure.ts';

export const REAL_NAME_LOGO = '/images/university/tencent-cloud-logo.png';
export const CHSI_LOGO = '/images/university/chsi-logo.webp';

/**
 * Shown both on the card of the first step and below its form, so the wording has to fit both
 * places.
 */
const REAL_NAME_NOTE = '实名认证仅用于确认真实身份，不会在高校社区公开展示。';

/**
 * The position gives the number on the card, and the first entry is highlighted as the one to
 * start with. The order must therefore match that of the steps.
 */
const STEPS = [
  { logo: REAL_NAME_LOGO, title: '步骤一：腾讯云实名认证', text: REAL_NAME_NOTE },
  { logo: CHSI_LOGO, title: '步骤二：学信网在线验证', text: '填写学信网信息用于确认你的高校身份。' },
];

/**
 * Without a school the heading is the general one and the accented part stays empty.
 */
export function ConfirmStep({ school, onCancel, onStart }: { school?: string; onCancel(): void; onStart(): void }) {
  return (
    <>
      <h3 className="text-center text-title font-semibold wrap-anywhere">
        {school ? '你正在申请加入：' : '学生身份认证'}
        <span className="text-accent">{school}</span>
      </h3>
      <p className="mt-1 text-center text-muted">完成实名认证和学信网验证后即可加入。</p>
      <ol className="mt-6 grid grid-cols-2 gap-4">
        {STEPS.map(({ logo, title, text }, place) => (
          <li key={title} className="relative grid justify-items-center rounded-m bg-page px-5 pt-8 pb-7 text-center">
            <span
              className={`absolute top-3.5 left-3.5 grid size-6 place-items-center rounded-full text-note font-bold ${place === 0 ? 'bg-accent text-on-accent' : 'bg-hover text-muted'}`}
            >
              {place + 1}
            </span>
            <Picture src={logo} className="size-14 object-contain" />
            <p className="mt-4 text-lead font-semibold">{title}</p>
            <p className="mt-1 text-hint text-faint">{text}</p>
          </li>
        ))}
      </ol>
      <div className="mt-7 flex justify-center gap-3">
        <Button size="l" onClick={onCancel} className="w-40">
          取消
        </Button>
        <Button size="l" look="primary" onClick={onStart} className="w-40">
          去认证
        </Button>
      </div>
    </>
  );
}

/**
 * Asks the service whether the name and the ID number belong together, and calls `onConsistent`
 * only if they do. `CheckForm` handles faults, the busy state and errors.
 */
export function RealNameStep({ onConsistent }: { onConsistent: () => Promise<void> }) {
  const [name, setName] = useState('');
  const [idcard, setIdcard] = useState('');
  // The same trimmed values are validated and sent, so blanks around pasted text neither fail the
  // pattern nor reach the service.
  const body = { name: name.trim(), idcard: idcard.trim() };
  return (
    <CheckForm
      fault={(!body.name && '请输入真实姓名') || (!ID_CARD_PATTERN.test(body.idcard) && '请输入正确的身份证号')}
      check={async () => {
        const result = await answerOf(postApiUserIdCardCheck({ body }));
        // Only a literal `true` passes, so a missing result counts as a mismatch too. The
        // service's own description is preferred as the message.
        if (result?.consistent !== true) throw new Error(trimmedText(result?.desc) || '姓名和身份证号不一致');
        // Awaited, so the form stays busy until the caller has finished, and an error thrown there
        // is shown in the form as well.
        await onConsistent();
      }}
      failure="实名认证失败，请稍后再试"
      action="确认认证"
      note={REAL_NAME_NOTE}
    >
      <Field
        label="真实姓名"
        placeholder="请输入真实姓名"
        autoComplete="name"
        autoFocus
        value={name}
        onChange={setName}
      />
      <Field label="身份证号" placeholder="请输入身份证号" autoComplete="off" value={idcard} onChange={setIdcard} />
    </CheckForm>
  );
}

/**
 * Both arguments are strings, so swapping them would go unnoticed by the compiler: the code comes
 * first, then the school.
 */
const submitUniversityCheck = (verification_code: string, school_name: string) =>
  answerOf(postApiUserUniversityCheck({ body: { verification_code, school_name } }));

interface ChsiStepProps {
  initialSchool?: string;
  /**
   * Also called with null. The answer isn't judged here, so the caller decides what it means and
   * where to go next.
   */
  onAnswered: (result: UniversityCheckResult | null) => Promise<void>;
}

/**
 * Sends the code and the school name for the university check. The focus starts in the field that
 * still needs input: the school if none was given, otherwise the code.
 */
export function ChsiStep({ initialSchool = '', onAnswered }: ChsiStepProps) {
  // Only the starting value: a later change of the prop doesn't replace what the user has typed.
  const [school, setSchool] = useState(initialSchool);
  const [code, setCode] = useState('');
  return (
    <CheckForm
      fault={(!code.trim() && '请输入学信网在线验证码或报告编号') || (!school.trim() && '请输入学信网报告中的学校名称')}
      check={async () => onAnswered(await submitUniversityCheck(code.trim(), school.trim()))}
      failure="高校认证提交失败，请稍后再试"
      action="提交验证"
      note="提交后管理员将在学信网核实验证码，审核通过后即可加入高校社区。"
    >
      <p className="rounded-s bg-page px-3 py-2.5 text-note text-muted">
        请先前往
        <a
          href={settings.CHSI_URL}
          onClick={(event) => {
            // Keeps the window from following the link itself, as `openHttpLink` opens it. The
            // `href` keeps the element a real link for keyboard and screen reader users.
            event.preventDefault();
            openHttpLink(settings.CHSI_URL);
          }}
          className="mx-0.5 text-accent underline underline-offset-2"
        >
          学信网在线验证
        </a>
        查看你的《教育部学籍在线验证报告》，将报告中的在线验证码或报告编号填入下方。
      </p>
      <Field
        label="学校名称"
        placeholder="请输入报告中的学校全称"
        autoComplete="organization"
        autoFocus={!initialSchool}
        value={school}
        onChange={setSchool}
      />
      <Field
        label="在线验证码 / 报告编号"
        placeholder="请输入在线验证码或报告编号"
        autoComplete="off"
        autoFocus={Boolean(initialSchool)}
        value={code}
        onChange={setCode}
      />
    </CheckForm>
  );
}

interface CheckFormProps {
  /** The validation error, shown when the form is submitted. */
  fault: string | false;
  /**
   * Reports a failure by rejecting. When it resolves, the form itself does nothing more, so moving
   * on to the next step is up to the check.
   */
  check: () => Promise<void>;
  /** The fallback message for an error that has none. */
  failure: string;
  action: string;
  note: string;
  children: ReactNode;
}

/**
 * The form shared by both checks. A submit first looks at `fault`, and only without one does it
 * run `check`. What a step throws ends up in the alert line above the button.
 */
function CheckForm({ fault, check, failure, action, note, children }: CheckFormProps) {
  const { error, setError, fail } = useFormError();
  const { invalidateUser } = useUserActions();
  const [run, busy] = useBusy(() => {
    // Shows the fault, or clears the error of the previous attempt before a new one starts.
    setError(fault || '');
    // Returns no promise, so an invalid form sends nothing.
    if (fault) return;
    // The rejection is handled here, so the promise given to `useBusy` still resolves after a
    // failed check.
    return check().catch((thrown) => {
      fail(getErrorMessage(thrown, failure));
      // The check may have passed although its answer was lost.
      void invalidateUser();
    });
  });
  const submit = (event: SubmitEvent) => {
    // Without this the browser would submit the form itself and reload the page, which would lose
    // the input.
    event.preventDefault();
    run();
  };
  return (
    <form onSubmit={submit} className="flex grow flex-col">
      <div className="grid gap-3.5">{children}</div>
      <p role="alert" className="mt-2 mb-auto min-h-6 text-note wrap-anywhere text-danger-text">
        {error}
      </p>
      <Button type="submit" size="l" look="primary" busy={busy}>
        {busy ? '认证中...' : action}
      </Button>
      <p className="-mx-4 mt-3 -mb-2 text-center text-hint text-faint">{note}</p>
    </form>
  );
}
