/** The two steps that fill in each game's form. */
import { useState } from 'react';
import { Field } from '../../kit/controls/field.tsx';
import { Select } from '../../kit/controls/select.tsx';
import { CheckIcon } from '../../kit/display/icons.ts';
import { serviceOptions } from '../../service/companion/game-profiles.ts';
import { editForm, listedForms } from '../parts/game-forms.ts';
import { PRICE_INPUT } from '../parts/yuan.ts';
import {
  isFilled,
  isPriced,
  type OnboardingForms,
  type OnboardingGameForm,
  toggleGame,
  toggleService,
} from './application.ts';
import { CopySampleButton, IntroEditorDialog, IntroField, ONBOARDING_INTRO_SAMPLE } from './intro-editor.tsx';
import { ServiceGamePicker } from './service-game-picker.tsx';
import { GameTabs, OnboardingButton, OnboardingField, StepBody, TextButton } from './step-parts.tsx';
import { CompanionVoiceIntroField } from './voice-intro/companion-voice-intro-field.tsx';
import type { VoiceIntro } from './voice-intro/voice-intro-file.ts';

/**
 * The titles are data as well as labels: they are looked up and toggled in `service_type`, so a
 * reworded title changes what is submitted and no longer matches services that were chosen under
 * the old one.
 */
const ONBOARDING_SERVICE_CHOICES = [
  { title: '陪玩上分', subtitle: '轻松开黑 · 语音陪伴' },
  { title: '技术教学', subtitle: '思路讲解 · 提升效率' },
];

/**
 * The displayed text is also the stored value. The first one is the default in
 * `createDefaultGameProfile`, so the two must be changed together for the select to show a new
 * form's choice.
 */
const ONBOARDING_AVAILABILITY_OPTIONS = ['工作日晚间', '周末全天', '每天 20:00 后', '时间不固定'].map((value) => ({
  value,
  label: value,
}));

/**
 * `state` covers all chosen games, while `form` is just the one on display. The steps read their
 * field values from `form` but apply edits to `state`.
 */
interface GameStepProps {
  state: OnboardingForms;
  /** The form of the game being edited. */
  form: OnboardingGameForm;
  /**
   * Receives the complete next state, not just the change.
   */
  onChange: (state: OnboardingForms) => void;
  onNext: () => void;
}

/**
 * The voice introduction belongs to the applicant rather than to a game, so it travels beside the
 * state of the forms.
 */
interface ProfileStepProps extends GameStepProps {
  voice: VoiceIntro;
  onVoiceChange: (voice: VoiceIntro) => void;
}

/**
 * Fields show and edit one game at a time, but the next button looks at all of them. The inputs
 * live in the parent, so they survive when this step is unmounted.
 */
export function ProfileStep({ state, form, onChange, onNext, voice, onVoiceChange }: ProfileStepProps) {
  // Reported by the voice field. It blocks the next button because moving on would unmount that
  // field while it is still at work.
  const [voiceBusy, setVoiceBusy] = useState(false);
  // The editor is mounted only while this is true, so each opening starts a new draft from the
  // current description.
  const [editsIntro, setEditsIntro] = useState(false);
  // Covers the games that aren't on display too: with 英雄联盟 filled in and a second game still
  // blank, the button stays disabled until the second has a rank and description as well.
  const filled = listedForms(state).every(isFilled);
  // Shared by the inline field and the editor dialog, so both write the description of the game
  // being edited.
  const describe = (description: string) => onChange(editForm(state, { description }));
  return (
    <StepBody
      footer={
        <>
          {filled ? '各游戏资料会展示在对应的服务详情中。' : '请分别填写每款游戏的段位和介绍。'}
          <OnboardingButton disabled={voiceBusy || !filled} onClick={onNext}>
            {voiceBusy ? '语音上传中…' : '下一步：服务设置'}
          </OnboardingButton>
        </>
      }
    >
      <OnboardingField title="擅长游戏" required hint="至少选择一款，分别填写资料">
        <ServiceGamePicker selected={state.games} onToggle={(id) => onChange(toggleGame(state, id))} />
      </OnboardingField>
      <GameTabs state={state} marksUnfilled onChoose={(edited) => onChange({ ...state, edited })}>
        正在编辑{form.game}，切换游戏会保留已填写的内容。
      </GameTabs>
      <OnboardingField title="主玩段位" required>
        <Field
          aria-label="主玩段位"
          placeholder="例如：璀璨钻石 I / 无畏契约神话"
          maxLength={50}
          value={form.rank}
          onChange={(rank) => onChange(editForm(state, { rank }))}
        />
      </OnboardingField>
      <OnboardingField title="个人介绍" required hint="展示在陪玩资料卡中">
        <IntroField
          aria-label="个人介绍"
          placeholder="介绍你的游戏风格、擅长位置和陪玩特点"
          value={form.description}
          onChange={describe}
        />
        <div className="-mt-7 -ml-2 flex w-fit">
          <TextButton onClick={() => setEditsIntro(true)}>查看填写示例 / 编辑介绍</TextButton>
          <CopySampleButton text={ONBOARDING_INTRO_SAMPLE} />
        </div>
      </OnboardingField>
      <OnboardingField title="语音介绍" hint="让用户听到你的声音">
        <CompanionVoiceIntroField value={voice} onChange={onVoiceChange} onBusyChange={setVoiceBusy} />
      </OnboardingField>
      {editsIntro && (
        <IntroEditorDialog description={form.description} onSave={describe} onClose={() => setEditsIntro(false)} />
      )}
    </StepBody>
  );
}

/**
 * Edits the service, price, hours and region of one game. The next button needs a service and a
 * valid price for every listed game; hours and region may stay blank, since neither `isPriced` nor
 * `profileOf` checks them. Rank and description were required by the step before.
 */
export function ServiceStep({ state, form, onChange, onNext, onBack }: GameStepProps & { onBack: () => void }) {
  // Merges a few fields into the form of the edited game, leaving its other fields as they are.
  const edit = (change: Partial<OnboardingGameForm>) => onChange(editForm(state, change));
  return (
    <StepBody
      footer={
        <>
          <OnboardingButton secondary onClick={onBack}>
            返回上一步
          </OnboardingButton>
          <OnboardingButton disabled={!listedForms(state).every(isPriced)} onClick={onNext}>
            预览并提交
          </OnboardingButton>
        </>
      }
    >
      <GameTabs state={state} onChoose={(edited) => onChange({ ...state, edited })}>
        正在设置{form.game}的服务和价格，各游戏独立保存。
      </GameTabs>
      <OnboardingField title="服务方向" required hint="至少选择一项">
        <div className="grid grid-cols-2 gap-4">
          {ONBOARDING_SERVICE_CHOICES.map(({ title, subtitle }) => (
            <button
              key={title}
              type="button"
              aria-pressed={serviceOptions(form.service_type).includes(title)}
              onClick={() => edit({ service_type: toggleService(form.service_type, title) })}
              className="group flex items-center justify-between rounded-m border border-transparent bg-raised p-4 text-left transition-colors hover:bg-hover aria-pressed:border-accent aria-pressed:bg-accent-soft"
            >
              <span className="text-note text-muted">
                <b className="block text-body font-semibold text-text">{title}</b>
                {subtitle}
              </span>
              <CheckIcon strokeWidth={2.5} className="invisible text-accent group-aria-pressed:visible" />
            </button>
          ))}
        </div>
      </OnboardingField>
      <div className="grid grid-cols-2 gap-4">
        <OnboardingField title="参考单价" required hint="按小时计费">
          <Field
            {...PRICE_INPUT}
            aria-label="参考单价"
            start={<span className="text-muted">¥</span>}
            end={<span className="shrink-0 text-note text-muted">/ 小时</span>}
            value={form.priceText}
            onChange={(priceText) => edit({ priceText })}
          />
        </OnboardingField>
        <OnboardingField title="常用接单时间">
          <AvailabilityPicker value={form.availability} onChange={(availability) => edit({ availability })} />
        </OnboardingField>
      </div>
      <OnboardingField title="游戏区服">
        <Field
          aria-label="游戏区服"
          placeholder="例如：电信一区 / 全区服"
          maxLength={100}
          value={form.region}
          onChange={(region) => edit({ region })}
        />
      </OnboardingField>
    </StepBody>
  );
}

/**
 * The props are spread into the select, so it is controlled by the form's `availability`. The
 * class adds a tick after the chosen option; the part behind the slash is the CSS alternative text
 * that screen readers use in place of the tick.
 */
function AvailabilityPicker(picker: { value: string; onChange: (value: string) => void }) {
  return (
    <Select
      {...picker}
      label="常用接单时间"
      listLabel="接单时间选项"
      options={ONBOARDING_AVAILABILITY_OPTIONS}
      selectedOptionClassName="text-accent after:content-['✓'_/_'']"
    />
  );
}
