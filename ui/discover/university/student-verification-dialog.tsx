/*
 * Leads the user through student verification in one dialog: an optional confirmation, the
 * real-name check and the student-record check. `step` picks both the frame and the content, and
 * each step's callback moves it on. The user data is refreshed after either check, so the page
 * behind the dialog picks up the new standing.
 */
import { useState } from 'react';
import { Picture } from '../../kit/display/picture.tsx';
import type { UniversityCheckResult } from '../../service/operations/user.ts';
import { useUserActions } from '../../service/session/current-user.ts';
import { toast } from '../../service/window/toast-store.ts';
import { isUniversityCheckPassed } from './standing.ts';
import type { University } from './university.ts';
import { UniversityDialogShell } from './university-dialog-shell.tsx';
import { CHSI_LOGO, ChsiStep, ConfirmStep, REAL_NAME_LOGO, RealNameStep } from './verification-steps.tsx';

export type VerificationStep = 'confirm' | 'real-name' | 'chsi';

interface StudentVerificationDialogProps {
  /** The university that the user wants to join. */
  university?: University;
  /**
   * Read once, when the dialog mounts. A later change of this prop doesn't move the user to
   * another step.
   */
  initialStep: VerificationStep;
  /**
   * Matters for the confirmation step alone, where it decides whether the real-name step is
   * skipped.
   */
  realNameVerified: boolean;
  onClose: () => void;
  /** Called after the student-record check, passed or not; if omitted, the dialog closes. */
  onVerified?: (result: UniversityCheckResult | null) => Promise<void>;
}

const formFrame = (title: string, logo: string) => ({
  title,
  icon: <Picture src={logo} className="size-7 object-contain" />,
  width: 420,
  height: 500,
});

/**
 * Indexed by `step`, so it needs an entry for each `VerificationStep`. The two forms share one
 * size, which keeps the dialog from jumping between them.
 */
const FRAMES = {
  confirm: { title: '加入高校社区', width: 790 },
  'real-name': formFrame('第一步：腾讯云实名认证', REAL_NAME_LOGO),
  chsi: formFrame('第二步：学信网验证', CHSI_LOGO),
};

/** Closing the dialog doesn't cancel a running check: its result still takes effect. */
export function StudentVerificationDialog({
  university,
  initialStep,
  realNameVerified,
  onClose,
  onVerified,
}: StudentVerificationDialogProps) {
  const [step, setStep] = useState(initialStep);
  const { invalidateUser } = useUserActions();

  // The refresh comes first: if it rejects, the dialog stays on the real-name step.
  const afterRealName = async () => {
    await invalidateUser();
    setStep('chsi');
  };
  // A result that didn't pass still ends the dialog's work, with a message that it awaits review.
  // `onVerified` takes over the closing, so a caller that passes it must remove the dialog itself.
  const afterStudentRecord = async (result: UniversityCheckResult | null) => {
    await invalidateUser();
    toast('success', isUniversityCheckPassed(result) ? '高校身份认证完成' : '高校认证已提交，请等待审核');
    if (onVerified) await onVerified(result);
    else onClose();
  };

  return (
    <UniversityDialogShell {...FRAMES[step]} onClose={onClose}>
      {step === 'confirm' && (
        <ConfirmStep
          school={university?.name}
          onCancel={onClose}
          onStart={() => setStep(realNameVerified ? 'chsi' : 'real-name')}
        />
      )}
      {step === 'real-name' && <RealNameStep onConsistent={afterRealName} />}
      {step === 'chsi' && <ChsiStep initialSchool={university?.name} onAnswered={afterStudentRecord} />}
    </UniversityDialogShell>
  );
}
