/*
 * Provides the parts of the post editor's form around the article: a titled section, the fields of
 * a web post, and the settings for where and when a post shows. The parts keep no form state of
 * their own. They render the draft they are given and report each edit as the changed fields only,
 * which the owner has to merge into the draft before the edit becomes visible. Validation happens
 * elsewhere, in draft.ts.
 */
import type { ReactNode } from 'react';
import { Chips } from '../../../kit/controls/chips.tsx';
import { Field } from '../../../kit/controls/field.tsx';
import { Radio } from '../../../kit/controls/radio.tsx';
import { Switch } from '../../../kit/controls/switch.tsx';
import { Tag } from '../../../kit/display/tag.tsx';
import { useNow } from '../../../kit/hooks/use-now.ts';
import { Tooltip } from '../../../kit/layers/tooltip.tsx';
import { COMMUNITY_POST_DESTINATIONS } from '../post.ts';
import { formatBeijingDateTime, toBeijingDateTime } from '../post-time.ts';
import { CommunityDateTimePicker } from './date-time-picker.tsx';
import type { CommunityPostDraft } from './draft.ts';

export interface DraftFields {
  draft: CommunityPostDraft;
  /**
   * Receives just the edited fields, for example { pinned: true }. Replacing the draft with them
   * would lose the rest.
   */
  onChange: (fields: Partial<CommunityPostDraft>) => void;
}

export function EditorSection({ title, hint, children }: { title: string; hint?: string; children: ReactNode }) {
  return (
    <section className="grid grid-cols-1 gap-3">
      <div className="flex items-baseline gap-3">
        <h3 className="text-lead font-semibold">{title}</h3>
        {hint && <p className="text-hint text-faint">{hint}</p>}
      </div>
      {children}
    </section>
  );
}

/**
 * The const assertion keeps each mode a literal type, so that it can be assigned to the draft's
 * linkOpenMode.
 */
const OPEN_MODES = [
  { mode: 'client', label: '客户端内打开' },
  { mode: 'browser', label: '仅浏览器打开' },
] as const;

/**
 * For a web post, content holds the link instead of HTML. It is stored exactly as typed, so that
 * the cursor and half-typed addresses aren't disturbed; draft.ts trims it on conversion and
 * normalizes it for publishing.
 */
export function WebFields({ draft, onChange }: DraftFields) {
  return (
    <>
      <EditorSection title="活动标题">
        <Field
          aria-label="活动标题"
          placeholder="请输入活动标题"
          maxLength={80}
          value={draft.title}
          onChange={(title) => onChange({ title })}
        />
      </EditorSection>
      <EditorSection title="活动链接">
        <div className="flex gap-8">
          {OPEN_MODES.map(({ mode, label }) => (
            <Radio
              key={mode}
              name="link-open-mode"
              checked={draft.linkOpenMode === mode}
              onSelect={() => onChange({ linkOpenMode: mode })}
            >
              {label}
            </Radio>
          ))}
        </div>
        <Field
          aria-label="活动链接"
          placeholder="请输入活动网页地址，例如 example.com/event"
          spellCheck={false}
          value={draft.content}
          onChange={(content) => onChange({ content })}
        />
      </EditorSection>
    </>
  );
}

/**
 * The negative margin and the equal padding cancel out in the layout, but they extend the area
 * that shows the tooltip beyond the text to the sides of the chip.
 */
const DESTINATION_CHIPS = COMMUNITY_POST_DESTINATIONS.map(({ value, label, description }) => ({
  value,
  label: (
    <Tooltip label={description} side="top">
      <span className="-mx-3.5 px-3.5 leading-7.5">{label}</span>
    </Tooltip>
  ),
}));

/**
 * In milliseconds, the unit of now.
 */
const HOUR = 3_600_000;
const ROW = 'flex min-h-15 items-center justify-between gap-4 px-4';

/** Where and when the post shows. */
export function PublishSettings({ draft, onChange }: DraftFields) {
  // Taken from a hook instead of being read once, so that the bounds move on while the form stays
  // open.
  const now = useNow(10_000);
  // At 10:00 on 1 March in Beijing, the choice runs from 12:00 on 1 March to 10:00 on 8 March. The
  // hint of the time section states the same limits in words, so change both together. Both
  // pickers share these bounds; that the end comes after the publishing time is checked by
  // publishProblem.
  const bounds = { min: formatBeijingDateTime(now + 2 * HOUR), max: formatBeijingDateTime(now + 7 * 24 * HOUR) };
  // The pickers' answers go into the draft unconverted, so publishAt and endAt may hold either a
  // loaded post's format or the picker's. toBeijingDateTime therefore has to accept both, and to
  // keep a picked time as it is.
  return (
    <>
      <EditorSection title="发布设置">
        <div className="divide-y divide-line rounded-m bg-panel">
          <div className={ROW}>
            <span className="flex items-center gap-2">
              发布到
              <Tag tone="quiet">必选</Tag>
            </span>
            <Chips<string>
              label="发布栏目"
              chips={DESTINATION_CHIPS}
              value={draft.destination}
              onChange={(destination) => onChange({ destination })}
            />
          </div>
          <div className={ROW}>
            <span>
              列表置顶
              <span className="block text-hint text-faint">在内容列表置顶展示</span>
            </span>
            <Switch label="切换发布设置" checked={draft.pinned} onChange={(pinned) => onChange({ pinned })} />
          </div>
        </div>
      </EditorSection>
      <EditorSection title="时间设置" hint="可选时间为 当前+2小时~7天内，设置时间以北京时间UTC+8为准">
        <div className="divide-y divide-line rounded-m bg-panel">
          <div className={ROW}>
            发布时间
            <CommunityDateTimePicker
              id="community-publish-at"
              ariaLabel="选择发布时间"
              placeholder="立即发布"
              clearLabel="设为立即发布"
              {...bounds}
              value={toBeijingDateTime(draft.publishAt)}
              onChange={(publishAt) => onChange({ publishAt })}
            />
          </div>
          <div className={ROW}>
            结束时间
            <CommunityDateTimePicker
              id="community-end-at"
              ariaLabel="选择结束时间"
              placeholder="默认永久"
              clearLabel="设为永久"
              {...bounds}
              value={toBeijingDateTime(draft.endAt)}
              onChange={(endAt) => onChange({ endAt })}
            />
          </div>
        </div>
      </EditorSection>
    </>
  );
}
