/*
 * Shows the filled-in application for a last check before it is submitted. The parent owns the
 * forms, the voice recording, the confirmation and the submission state; the one piece of state
 * kept here is whether the agreement dialog is open. Ticking the checkbox opens that dialog
 * instead of confirming, and the dialog's confirmation is what reports `true` to the parent. The
 * parent's `confirmed` then ticks the box and enables the submit button.
 */
import { useState } from 'react';
import { Checkbox } from '../../kit/controls/checkbox.tsx';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { onDemand } from '../../kit/on-demand.tsx';
import { serviceOptions } from '../../service/companion/game-profiles.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import { Facts } from '../parts/facts.tsx';
import type { OnboardingForms } from './application.ts';
import { OnboardingButton, OnboardingField, StepBody, TextButton } from './step-parts.tsx';
import type { VoiceIntro } from './voice-intro/voice-intro-file.ts';

/**
 * The dialog's module is reached through a dynamic import, so it isn't a static dependency of this
 * step; the loader hands over its named export.
 */
const OnboardingAgreementDialog = onDemand(
  async () => (await import('./agreement/onboarding-agreement-dialog.tsx')).OnboardingAgreementDialog,
);

interface ReviewStepProps {
  state: OnboardingForms;
  voice: VoiceIntro;
  /**
   * Controlled by the parent: the checkbox shows this value, so a tick that merely opened the
   * dialog leaves the box unticked.
   */
  confirmed: boolean;
  submitting: boolean;
  error: string;
  onConfirm: (confirmed: boolean) => void;
  onEditGame: (id: string) => void;
  onBack: () => void;
  onSubmit: () => void;
}

/**
 * The rest pattern collects the four callbacks in `on`, which keeps `on.onConfirm` distinct from
 * the local `confirm`.
 */
export function ReviewStep({ state, voice, confirmed, submitting, error, ...on }: ReviewStepProps) {
  const [readsAgreement, setReadsAgreement] = useState(false);
  // Passed to the dialog as its confirmation. Closing the dialog another way runs just the second
  // step, so `confirmed` keeps its previous value. Unticking the box skips the dialog and reports
  // `false` at once.
  const confirm = () => {
    on.onConfirm(true);
    setReadsAgreement(false);
  };
  return (
    <StepBody
      pinned={
        <>
          <div className="flex items-center justify-between gap-3">
            <Checkbox
              label="确认资料真实并同意提交审核"
              checked={confirmed}
              onChange={(ticked) => (ticked ? setReadsAgreement(true) : on.onConfirm(false))}
            >
              我已确认以上资料真实有效，并同意提交平台审核。
            </Checkbox>
            <TextButton onClick={() => setReadsAgreement(true)}>阅读协议与确认说明</TextButton>
          </div>
          <MessageLine>{error}</MessageLine>
        </>
      }
      footer={
        <>
          <OnboardingButton secondary disabled={submitting} onClick={on.onBack}>
            返回修改
          </OnboardingButton>
          <OnboardingButton disabled={!confirmed} busy={submitting} onClick={on.onSubmit}>
            {submitting ? '提交中…' : '提交入驻申请'}
          </OnboardingButton>
        </>
      }
    >
      {state.games.map((id) => {
        // The lookup can yield nothing for a listed id; such a game is left out of the review
        // instead of failing on `form.game`.
        const form = state.forms.get(id);
        return (
          form && (
            <OnboardingField key={id} title={form.game} hint="独立服务配置">
              <div className="grid grid-cols-2 gap-5 rounded-m bg-raised p-4">
                <Facts
                  rows={[
                    ['主玩段位', form.rank],
                    ['服务方向', serviceOptions(form.service_type).join(' / ')],
                    ['游戏区服', form.region.trim() || '未填写'],
                    ['接单时间', form.availability || '未填写'],
                    ['参考单价', `¥${form.priceText} / 小时`],
                  ]}
                />
                <div className="flex flex-col items-end justify-between gap-2 border-l border-line pl-5">
                  <p className="w-full text-note wrap-anywhere whitespace-pre-line">{form.description}</p>
                  <TextButton disabled={submitting} onClick={() => on.onEditGame(id)}>
                    修改这款游戏的资料
                  </TextButton>
                </div>
              </div>
            </OnboardingField>
          )
        );
      })}
      {voice.voice_intro_key && (
        <OnboardingField title="语音介绍" hint={`${voice.voice_intro_duration ?? 0}秒`}>
          {/* biome-ignore lint/a11y/useMediaCaption: the user's own recording has no captions. */}
          <audio controls aria-label="试听申请语音介绍" src={cdnUrl(voice.voice_intro_key)} className="h-10 w-full" />
        </OnboardingField>
      )}
      {readsAgreement && <OnboardingAgreementDialog onConfirm={confirm} onClose={() => setReadsAgreement(false)} />}
    </StepBody>
  );
}
