/*
 * Leads the applicant through identity check, profile, services and review, then shows the outcome
 * in place of the steps. The forms, voice and confirmation are held here, because each step
 * component is unmounted when the user moves on; steps receive them as props and hand back new
 * values through callbacks. On submission the listed forms and the voice go out together, and
 * `submission` supplies the review step with its busy state and error.
 */
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { CheckIcon } from '../../kit/display/icons.ts';
import { Tag } from '../../kit/display/tag.tsx';
import { refreshQueries } from '../../service/query-client.ts';
import { useAction } from '../parts/action.tsx';
import { listedForms } from '../parts/game-forms.ts';
import { createDefaultGameProfile, FIRST_FORMS, type OnboardingForms, submitCoachApplication } from './application.ts';
import { ApplicationOutcome } from './application-outcome.tsx';
import { ProfileStep, ServiceStep } from './game-steps.tsx';
import { ONBOARDING_STEPS, OnboardingRail } from './onboarding-rail.tsx';
import { identityQuery } from './real-name-check.ts';
import { RealNameStep } from './real-name-step.tsx';
import { ReviewStep } from './review-step.tsx';
import type { VoiceIntro } from './voice-intro/voice-intro-file.ts';

interface OnboardingProps {
  onClose: () => void;
}

/** The wizard in which a user applies to become a companion. It starts empty at every opening. */
export function Onboarding({ onClose }: OnboardingProps) {
  const [step, setStep] = useState(1);
  const [state, setState] = useState(FIRST_FORMS);
  const [voice, setVoice] = useState<VoiceIntro>({});
  const [confirmed, setConfirmed] = useState(false);
  const [submitted, setSubmitted] = useState(false);
  const submission = useAction();
  const identity = useQuery(identityQuery);
  // Setting state while rendering is allowed here because it is the component's own state and the
  // condition ends itself: React renders again at once with step 2. A verified user thus passes
  // over the check.
  if (step === 1 && identity.data?.real_name_verified) setStep(2);

  // An error from an earlier submission refers to the old input, so editing the forms clears it.
  const change = (next: OnboardingForms) => {
    setState(next);
    submission.setError('');
  };
  const submit = async () => {
    // A rejection skips the lines below, so the review step stays open with all input intact.
    await submitCoachApplication(listedForms(state), voice);
    setSubmitted(true);
    // The wizard may have been closed while the request ran.
    void refreshQueries(['coach-profile']);
  };

  // Must stay below the hooks, which React requires to run in the same order at every render.
  if (submitted) {
    return (
      <ApplicationOutcome
        tone="success"
        mark={<CheckIcon strokeWidth={2.5} />}
        heading="入驻申请已提交"
        text="资料已进入平台审核，可以在“入驻进度”查看审核结果。"
        facts={[
          ['擅长游戏', `${state.games.length} 款`],
          ['服务方向', '按游戏独立配置'],
          ['参考单价', '各游戏独立定价'],
          ['当前状态', '审核中'],
        ]}
        onClose={onClose}
      />
    );
  }
  const { name, badge, headline } = ONBOARDING_STEPS[step - 1] ?? ONBOARDING_STEPS[0];
  // Looking up a map can give undefined; a default form then keeps the steps renderable.
  const form = state.forms.get(state.edited) ?? createDefaultGameProfile(state.edited);
  // Shared by steps 2 and 3. `onNext` adds to the step of this render, so a second call before the
  // next render doesn't skip a step.
  const games = { state, form, onChange: change, onNext: () => setStep(step + 1) };
  return (
    <div className="flex min-h-0 grow">
      <OnboardingRail step={step} />
      <section aria-label="陪玩入驻资料" className="flex min-w-0 grow flex-col">
        <header className="px-8 pt-5 pb-4">
          <p className="flex items-center gap-2 text-hint text-muted">
            STEP 0{step} · {name}
            <Tag>{badge}</Tag>
          </p>
          <h3 className="mt-1 text-title font-semibold">{headline}</h3>
        </header>
        {/* The identity query may have advanced the wizard while the check ran. */}
        {step === 1 && <RealNameStep onPassed={() => setStep((now) => Math.max(now, 2))} />}
        {step === 2 && <ProfileStep {...games} voice={voice} onVoiceChange={setVoice} />}
        {step === 3 && <ServiceStep {...games} onBack={() => setStep(2)} />}
        {step === 4 && (
          <ReviewStep
            state={state}
            voice={voice}
            confirmed={confirmed}
            submitting={submission.busy}
            error={submission.error}
            onConfirm={setConfirmed}
            onEditGame={(edited) => {
              // Choosing the game first makes step 2 open on its form; React applies both updates
              // in one render.
              setState({ ...state, edited });
              setStep(2);
            }}
            onBack={() => setStep(3)}
            onSubmit={() => submission.run(submit)}
          />
        )}
      </section>
    </div>
  );
}
