/*
 * Collects an application to open a school's community and sends it, putting student verification
 * in between when needed. A valid form is either sent at once or parked in `pending`, which swaps
 * the form for the verification dialog. When that reports a result, `sendPending` sends the parked
 * application or explains that the review must finish first. The form's state lives in this
 * component and not in the form's markup, so the entered text survives the swap.
 */
import { type SubmitEvent, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Checkbox } from '../../kit/controls/checkbox.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { Labelled } from '../../kit/controls/labelled.tsx';
import { Radio } from '../../kit/controls/radio.tsx';
import { Select, type SelectProps } from '../../kit/controls/select.tsx';
import { TextArea } from '../../kit/controls/text-area.tsx';
import { useStable } from '../../kit/hooks/use-stable.ts';
import type { UniversityApplication } from '../../service/operations/universities.ts';
import type { UniversityCheckResult } from '../../service/operations/user.ts';
import { toast } from '../../service/window/toast-store.ts';
import { PROVINCE_CITIES } from './province-cities.ts';
import { isUniversityCheckPassed } from './standing.ts';
import { StudentVerificationDialog } from './student-verification-dialog.tsx';
import {
  type ApplicationForm,
  LONGEST_REASON,
  readApplication,
  STUDENT_TYPES,
  submitUniversityApplication,
} from './university-application.ts';
import { UniversityDialogShell } from './university-dialog-shell.tsx';

interface UniversityApplicationDialogProps {
  /**
   * Fills the name field when the dialog mounts; later changes of the prop don't overwrite what
   * the user typed.
   */
  initialSchoolName: string;
  realNameVerified: boolean;
  /** Whether the user is a verified student; if not, verification comes before submitting. */
  verified: boolean;
  /**
   * Called on cancelling and also after a successful submission.
   */
  onClose: () => void;
}

export function UniversityApplicationDialog({
  initialSchoolName,
  realNameVerified,
  verified,
  onClose,
}: UniversityApplicationDialogProps) {
  // `student_type` is left out, so no radio button is checked at first and validation can tell
  // that nothing was chosen.
  const [form, setForm] = useState<ApplicationForm>({
    school_name: initialSchoolName,
    province: '',
    city: '',
    contact: '',
    reason: '',
    accepted: false,
  });
  // Merges into the latest state and not into the `form` of this render, so two changes made
  // before the next render both survive.
  const change = (changed: Partial<ApplicationForm>) => setForm((now) => ({ ...now, ...changed }));
  const [busy, setBusy] = useState(false);
  /** While an application waits for the verification, the verification dialog replaces the form. */
  const [pending, setPending] = useState<UniversityApplication>();

  // `submitUniversityApplication` turns a failed request into an outcome instead of throwing, so
  // `busy` is reset after a failure too. The outcome is returned because `submit` must react to
  // 'real-name-required'.
  const send = async (application: UniversityApplication) => {
    setBusy(true);
    const outcome = await submitUniversityApplication(application);
    setBusy(false);
    if (outcome === 'submitted') onClose();
    return outcome;
  };

  // Stable, so that a check which goes on after the verification was closed finds nothing to send.
  const sendPending = useStable(async (result: UniversityCheckResult | null) => {
    // `pending` is empty once the user has closed the verification, and `busy` stops a second
    // result from sending the same application twice.
    if (!pending || busy) return;
    // The outcome isn't examined here: success has already closed the dialog, and a failed request
    // has already shown its message.
    if (isUniversityCheckPassed(result)) await send(pending);
    else toast('info', '高校认证已提交，请等待后台审核通过后再申请建校');
    // Brings the form back, still filled in, if the dialog is still open. It has to follow the
    // `await`, so that the verification dialog stays until the request ends.
    setPending(undefined);
  });

  // An unverified user's application isn't sent yet; it goes straight to `pending`. A verified
  // user's is sent first and becomes `pending` only if the server answers that the real name is
  // required. After 'failed' the form simply stays, ready for another try.
  const submit = async (event: SubmitEvent) => {
    event.preventDefault();
    // Pressing Enter in a field submits the form as well, so a running request is checked for here
    // and not left to the button alone.
    if (busy) return;
    const application = readApplication(form);
    // A string is a validation message, an object is the application; `readApplication` has no
    // other results.
    if (typeof application === 'string') toast('error', application);
    else if (!verified || (await send(application)) === 'real-name-required') setPending(application);
  };

  // This return must stay below the hooks, because React needs the same hooks to run on each
  // render. Closing the verification drops the parked application and shows the form again.
  if (pending) {
    return (
      <StudentVerificationDialog
        initialStep={realNameVerified ? 'chsi' : 'real-name'}
        realNameVerified={realNameVerified}
        onClose={() => setPending(undefined)}
        onVerified={sendPending}
      />
    );
  }

  // Choosing a province also selects its first city, so a city of the previous province can't
  // remain. The city list is disabled until there is a province.
  return (
    <UniversityDialogShell title="申请创建高校社区" width={791} height={688} onClose={onClose}>
      <form onSubmit={submit} className="flex grow flex-col">
        <h3 className="text-center text-title font-semibold">你正在申请创建高校社区</h3>
        <div className="mt-6 grid grid-cols-2 gap-x-6 gap-y-5">
          <Field
            label="学校名称"
            placeholder="请输入完整学校全称"
            autoFocus
            value={form.school_name}
            onChange={(school_name) => change({ school_name })}
          />
          <Labelled label="所在省份 / 城市">
            {(control) => (
              <div className="grid grid-cols-2 gap-2">
                <RegionSelect
                  {...control}
                  label="省份"
                  placeholder="省"
                  names={Object.keys(PROVINCE_CITIES)}
                  value={form.province}
                  onChange={(province) => change({ province, city: PROVINCE_CITIES[province]?.[0] ?? '' })}
                />
                <RegionSelect
                  label="城市"
                  placeholder="市"
                  names={PROVINCE_CITIES[form.province] ?? []}
                  disabled={!form.province}
                  value={form.city}
                  onChange={(city) => change({ city })}
                />
              </div>
            )}
          </Labelled>
          <Field
            label="联系方式"
            placeholder="请输入你本人的联系方式"
            value={form.contact}
            onChange={(contact) => change({ contact })}
          />
          <fieldset>
            <legend className="mb-1.5 text-note text-muted">在校身份</legend>
            <div className="flex h-10 items-center justify-between">
              {STUDENT_TYPES.map((label, student_type) => (
                <Radio
                  key={label}
                  name="student_type"
                  required
                  checked={form.student_type === student_type}
                  onSelect={() => change({ student_type })}
                >
                  {label}
                </Radio>
              ))}
            </div>
          </fieldset>
        </div>
        <p className="mt-3 text-hint text-faint">*高校认证通过后，平台会使用已审核的学信网资料提交建校申请。</p>
        <TextArea
          label="*申请理由"
          aside={`${form.reason.length}/${LONGEST_REASON}`}
          placeholder="请说明你的申请优势，例如：校内电竞社团负责人、拥有本校游戏玩家社群、经常组织校园游戏赛事、可长期运营本校社区等（不少于 20 字，最多 300 字）"
          rows={7}
          maxLength={LONGEST_REASON}
          value={form.reason}
          onChange={(reason) => change({ reason })}
          className="my-5"
        />
        <div className="mt-auto flex justify-end gap-2.5">
          <Button disabled={busy} onClick={onClose}>
            取消
          </Button>
          <Button type="submit" look="primary" busy={busy}>
            {busy ? '提交中...' : '提交申请'}
          </Button>
        </div>
        <Checkbox checked={form.accepted} onChange={(accepted) => change({ accepted })} className="mt-3 self-end">
          <span>
            我已阅读并同意<span className="text-accent">《校园社区创建管理规范》</span>
          </span>
        </Checkbox>
      </form>
    </UniversityDialogShell>
  );
}

/**
 * Builds a select from plain names, where each name is both the stored value and the visible
 * label. The list's accessible label comes from the select's own: "省份" gives "省份选项".
 */
function RegionSelect({ names, ...select }: Omit<SelectProps, 'options'> & { names: readonly string[] }) {
  const options = names.map((name) => ({ value: name, label: name }));
  return <Select {...select} options={options} listLabel={`${select.label}选项`} maxHeight={220} />;
}
