/*
 * Draws the inputs of the bounty form in three panels: the texts, the game and service type, and
 * the schedule with its reward. The form belongs to the parent: each input shows a value from
 * `form` and reports a change as a complete new form. Nothing is validated here, apart from length
 * limits and the removal of non-digits from the reward. `disabled` locks all inputs together.
 */
import type { ReactNode } from 'react';
import { Field } from '../../../kit/controls/field.tsx';
import { Labelled } from '../../../kit/controls/labelled.tsx';
import { Select } from '../../../kit/controls/select.tsx';
import { TextArea } from '../../../kit/controls/text-area.tsx';
import { SERVICE_GAMES } from '../../../service/companion/service-games.ts';
import { ServiceGameIcon } from '../../parts/service-game-icon.tsx';
import { Panel } from '../panels/panel.tsx';
import { type PublishForm, rewardDigits } from './publication.ts';

/**
 * The visible text is also the stored value, so changing an option's wording changes what is
 * submitted.
 */
const optionsOf = (values: string[]) => values.map((value) => ({ value, label: value }));
/**
 * The default form names one of these ranks and one of the times below. Those texts must stay
 * identical, or the default would match no option.
 */
const RANKS = optionsOf(['不限段位', '黄金–铂金', '钻石Ⅳ–钻石Ⅰ', '大师以上']);
const TIMES = optionsOf(['今天 20:00–23:00', '明天 10:00–18:00', '时间另约']);
/**
 * The keys are stored as the form's type, and the default form uses the first. The values are only
 * shown as hints.
 */
const TYPES = { 陪玩上分: '语音开黑 · 轻松组队', 技术教学: '思路讲解 · 提升效率' };

interface PublishFieldsProps {
  form: PublishForm;
  disabled: boolean;
  /**
   * Gets a new object for each change, and the old one is never modified. isSubmitted compares
   * forms by identity, so an edited form no longer counts as the submitted one.
   */
  onChange: (form: PublishForm) => void;
}

export function PublishFields({ form, disabled, onChange }: PublishFieldsProps) {
  // Builds the props that tie an input to one key of the form. `clean` runs on the typed text
  // before it is stored. The reward uses it to keep digits only, at most four: "12.5" becomes
  // "125", and "12345" becomes "1234".
  const field = (name: keyof PublishForm, clean = (typed: string) => typed) => ({
    value: form[name],
    disabled,
    onChange: (value: string) => onChange({ ...form, [name]: clean(value) }),
  });
  // One button of a group in which a single value is pressed, namely the one equal to the form's.
  // The explicit button type keeps a click from submitting a surrounding form. `label` replaces
  // the content as the accessible name; the games pass theirs, while the service types are named
  // by their text and hint.
  const toggle = (name: 'game' | 'type', value: string, content: ReactNode, label?: string) => (
    <button
      key={value}
      type="button"
      aria-label={label}
      aria-pressed={form[name] === value}
      disabled={disabled}
      onClick={() => onChange({ ...form, [name]: value })}
      className="flex h-11 flex-1 items-center justify-center gap-2 rounded-s bg-page text-note whitespace-nowrap transition enabled:hover:bg-hover disabled:opacity-45 aria-pressed:bg-accent-soft aria-pressed:text-accent aria-pressed:inset-ring aria-pressed:inset-ring-accent"
    >
      {content}
    </button>
  );
  // In the selects, the props from `field` come after those from `control`, so the form's value
  // and handler win if both define them.
  return (
    <>
      <Panel title="任务信息" className="grid-cols-2">
        <Field
          label="任务标题"
          aside={`一句话说明你的目标 · ${form.title.length}/30`}
          placeholder="例如：今晚一起冲分"
          maxLength={30}
          {...field('title')}
        />
        <TextArea
          label="任务说明"
          aside={`补充地图、玩法、沟通方式等信息 · ${form.description.length}/160`}
          placeholder="例如：希望沟通顺畅，开局前可以先确认玩法。"
          rows={3}
          maxLength={160}
          {...field('description')}
        />
      </Panel>
      <Panel title="匹配偏好">
        <Toggles label="选择游戏">
          {SERVICE_GAMES.map(({ id, name }) =>
            toggle(
              'game',
              id,
              <>
                <ServiceGameIcon game={id} named={false} className="size-6" />
                {name}
              </>,
              name,
            ),
          )}
        </Toggles>
        <Toggles label="服务类型">
          {Object.entries(TYPES).map(([type, hint]) =>
            toggle(
              'type',
              type,
              <>
                <b className="text-body font-medium">{type}</b>
                <span className="text-muted">{hint}</span>
              </>,
            ),
          )}
        </Toggles>
      </Panel>
      <Panel title="任务安排">
        {/* A field reached by keyboard scrolls out from behind the footer. */}
        <div className="grid grid-cols-[1fr_1fr_220px_140px] gap-3 **:scroll-mb-44">
          <Labelled label="目标段位">
            {(control) => <Select {...control} options={RANKS} {...field('target')} />}
          </Labelled>
          <Labelled label="期望时间">
            {(control) => <Select {...control} options={TIMES} {...field('time')} />}
          </Labelled>
          <Field label="报名截止时间" type="datetime-local" max="9999-12-31T23:59" {...field('deadline')} />
          <Field
            label="赏金金额"
            inputMode="numeric"
            end={<span className="text-muted">元</span>}
            {...field('reward', rewardDigits)}
          />
        </div>
      </Panel>
    </>
  );
}

/**
 * The label is given twice: as the accessible name of the group, and as visible text beside its
 * buttons.
 */
function Toggles({ label, children }: { label: string; children: ReactNode }) {
  return (
    <fieldset aria-label={label} className="flex items-center gap-2">
      <span className="w-16 text-note text-muted">{label}</span>
      {children}
    </fieldset>
  );
}
