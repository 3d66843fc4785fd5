/*
 * Edits how a game is launched, either through a Steam address or through a program path. All
 * changes go into a local draft, which reaches the caller through `onSave` only when the form is
 * submitted. The mode decides which option's controls are enabled, and picking a file fills in the
 * path.
 */
import { type ReactNode, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { Field } from '../../kit/controls/field.tsx';
import { Radio } from '../../kit/controls/radio.tsx';
import { FormDialog } from '../../kit/layers/form-dialog.tsx';
import { resetOnOpen } from '../../kit/layers/opening.tsx';
import { desktop } from '../../service/desktop.ts';
import type { GameLaunchSettings } from './launch-settings.ts';

interface GameLaunchSettingsModalProps {
  open: boolean;
  onClose: () => void;
  settings: GameLaunchSettings;
  onSave: (settings: GameLaunchSettings) => void;
}

/**
 * Both options use the same radio name, which makes them one group.
 */
function LaunchModeOption(props: { label: string; checked: boolean; onSelect: () => void; children: ReactNode }) {
  return (
    <div>
      <Radio name="launch-mode" checked={props.checked} onSelect={props.onSelect}>
        {props.label}
      </Radio>
      <div className="mt-1.5 flex gap-2 pl-6">{props.children}</div>
    </div>
  );
}

export const GameLaunchSettingsModal = resetOnOpen(function GameLaunchSettingsModal({
  open,
  onClose,
  settings,
  onSave,
}: GameLaunchSettingsModalProps) {
  // A copy, so closing without saving leaves the caller's settings as they were. `useState` reads
  // `settings` only on mount, so a later change of the prop doesn't overwrite the draft.
  const [draft, setDraft] = useState(settings);
  // Merges into the latest draft and not the rendered one. `pick` depends on this: it resumes
  // after the file dialog, when the `draft` it closed over may be out of date. Switching the mode
  // keeps the other option's text, which is saved along with the rest.
  const change = (changes: Partial<GameLaunchSettings>) => setDraft((now) => ({ ...now, ...changes }));
  const steam = draft.mode === 'steam';

  const pick = async () => {
    // A missing scanner gives undefined and a rejected pick gives null. Both leave the draft
    // unchanged, including its mode.
    const customPath = await desktop.gameScanner?.pickExecutable().catch(() => null);
    if (customPath) change({ mode: 'custom', customPath });
  };
  const save = () => {
    onSave(draft);
    onClose();
  };

  return (
    <FormDialog open={open} onClose={onClose} title="游戏启动设置" submitText="保存" onSubmit={save}>
      <LaunchModeOption label="Steam 平台" checked={steam} onSelect={() => change({ mode: 'steam' })}>
        <Field
          aria-label="Steam 启动地址"
          placeholder="steam://rungameid/{appid}"
          value={draft.steamUrl}
          onChange={(steamUrl) => change({ steamUrl })}
          disabled={!steam}
          spellCheck={false}
          className="grow"
        />
      </LaunchModeOption>
      <LaunchModeOption label="自定义路径" checked={!steam} onSelect={() => change({ mode: 'custom' })}>
        <Field
          aria-label="程序路径"
          placeholder="请选择自定义路径"
          value={draft.customPath}
          onChange={(customPath) => change({ customPath })}
          disabled={steam}
          spellCheck={false}
          className="grow"
        />
        <Button disabled={steam} onClick={pick} className="h-10">
          手动选择
        </Button>
      </LaunchModeOption>
    </FormDialog>
  );
});
