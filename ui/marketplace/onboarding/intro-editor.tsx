/** The personal introduction: its field, a sample to copy, and the larger editor. */
import { useState } from 'react';
import { copyTextToClipboard } from '../../kit/clipboard.ts';
import { Button } from '../../kit/controls/button.tsx';
import { CountedTextArea, type TextAreaProps } from '../../kit/controls/text-area.tsx';
import { useFlash } from '../../kit/hooks/use-flash.ts';
import { OnboardingDialog } from './onboarding-dialog.tsx';
import { TextButton } from './step-parts.tsx';

/**
 * In characters. `IntroField` uses it both for the counter and as the input's maximum, so the
 * inline field and the dialog accept the same length.
 */
const LONGEST = 120;
const STATUS_MS = 2500;

/**
 * The line breaks are kept when copied, and show in the dialog because its paragraph is set to
 * `whitespace-pre-line`.
 */
export const ONBOARDING_INTRO_SAMPLE = [
  '主玩游戏：英雄联盟，擅长辅助与双排。',
  '服务类型：陪玩上分、技术教学。',
  '在线时段：工作日晚间。',
  '个人特色：沟通耐心，注重团队配合。',
].join('\n');

export function IntroField(area: TextAreaProps) {
  // Both limits follow the spread, so a caller's props can't override them.
  return <CountedTextArea {...area} limit={LONGEST} maxLength={LONGEST} />;
}

export function CopySampleButton({ text }: { text: string }) {
  // Has three states: undefined shows no message, true reports success, and false asks the user to
  // copy by hand.
  const [copied, setCopied] = useFlash<boolean>(STATUS_MS);
  return (
    <span className="flex items-center gap-1">
      <TextButton onClick={() => void copyTextToClipboard(text).then(setCopied)}>复制示例</TextButton>
      <span role="status" className={`text-hint ${copied ? 'text-success' : 'text-danger-text'}`}>
        {copied !== undefined && (copied ? '已复制' : '复制失败，请手动复制')}
      </span>
    </span>
  );
}

interface IntroEditorDialogProps {
  description: string;
  onSave: (description: string) => void;
  onClose: () => void;
}

/**
 * Works on a draft: the form changes only on saving, and cancelling or closing discards the text.
 */
export function IntroEditorDialog({ description, onSave, onClose }: IntroEditorDialogProps) {
  // The prop is read only at mounting, so a later change to it doesn't overwrite the draft.
  const [text, setText] = useState(description);
  const save = () => {
    // The button is disabled for blank text, so a blank draft isn't saved. Outer spaces are kept
    // here and trimmed by `profileOf`.
    onSave(text);
    onClose();
  };
  return (
    <OnboardingDialog
      title="填写个人介绍 / 申请理由"
      subtitle="介绍你的擅长游戏、服务方式和个人特点，也可以参考下方示例组织内容。"
      onClose={onClose}
      footer={
        <>
          <Button onClick={onClose}>取消</Button>
          <Button look="primary" disabled={!text.trim()} onClick={save}>
            保存介绍
          </Button>
        </>
      }
    >
      <IntroField
        label="个人介绍 / 申请理由"
        placeholder="用简洁、真实的介绍，让用户了解你"
        rows={5}
        value={text}
        onChange={setText}
      />
      <div className="flex items-center gap-2 text-note text-muted">
        填写示例
        <CopySampleButton text={ONBOARDING_INTRO_SAMPLE} />
      </div>
      <p className="mt-1.5 rounded-s bg-page p-3 text-note whitespace-pre-line text-muted select-text">
        {ONBOARDING_INTRO_SAMPLE}
      </p>
      <p className="mt-3 text-hint text-faint">保存后同步到原「个人介绍」字段，供资料展示和入驻审核使用。</p>
    </OnboardingDialog>
  );
}
