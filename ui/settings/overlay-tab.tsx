/*
 * Edits the preferences of the voice overlay: whether it is on, which members it displays and
 * whether it can be moved and resized. The baseline follows the preference store, the controls
 * change only the form, and saving writes the store first and then informs the desktop overlay.
 */
import { useEffect, useState } from 'react';
import { Radio } from '../kit/controls/radio.tsx';
import { SwitchRow } from '../kit/controls/switch-row.tsx';
import { debug } from '../kit/debug.ts';
import { InfoIcon } from '../kit/display/icons.ts';
import { desktop } from '../service/desktop.ts';
import {
  getVoiceOverlayPrefs,
  saveVoiceOverlayPrefs,
  subscribeVoiceOverlayPrefs,
} from '../service/preferences/voice-overlay-prefs.ts';
import { Section } from './parts/section.tsx';
import { type SettingsTabProps, useTabForm } from './use-tab-form.ts';

/**
 * The const assertion keeps each mode a literal type instead of a plain string, so it can be
 * passed to edit as it is.
 */
const MODES = [
  { mode: 'all', title: '显示所有成员', hint: '始终显示房内成员，说话者高亮' },
  { mode: 'speaking', title: '仅显示说话者', hint: '没有人说话时自动隐藏覆盖层' },
] as const;

export function OverlayTab(tab: SettingsTabProps) {
  // The getter itself is passed, not its result, so React calls it for the first render only;
  // later values come from the subscription below.
  const [baseline, setBaseline] = useState(getVoiceOverlayPrefs);
  // Preferences changed elsewhere while the tab is open become the new baseline. The
  // subscription's return value serves as the effect's cleanup.
  useEffect(() => subscribeVoiceOverlayPrefs(setBaseline), []);
  const { form, edit } = useTabForm(tab, {
    name: 'overlay',
    baseline,
    save(prefs) {
      try {
        // Storing comes first: if it throws, the overlay is not told about preferences that were
        // never stored.
        saveVoiceOverlayPrefs(prefs);
      } catch (error) {
        debug(error);
        // Reports the failure to useTabForm as a result, since the error has been caught and
        // logged here.
        return false;
      }
      // Tell the overlay directly: the chat window has no overlay feed to forward the change.
      desktop.voiceOverlay?.setEnabled(prefs.enabled);
      return true;
    },
  });
  return (
    <>
      <Section>
        <SwitchRow
          title="开启屏幕覆盖"
          description="进入语音房后，在屏幕侧边显示房内成员；有人说话时会高亮头像和昵称。"
          checked={form.enabled}
          onChange={(enabled) => edit({ enabled })}
        />
      </Section>
      <Section title="显示成员">
        <div role="radiogroup" aria-label="显示成员" className="grid grid-cols-2 gap-3 py-2">
          {MODES.map(({ mode, title, hint }) => (
            <Radio key={mode} name="overlay-mode" checked={form.mode === mode} onSelect={() => edit({ mode })} card>
              <span>
                <span className="block font-medium">{title}</span>
                <span className="block text-note text-muted">{hint}</span>
              </span>
            </Radio>
          ))}
        </div>
      </Section>
      <Section>
        <SwitchRow
          title="可编辑模式"
          description="开启后可拖动覆盖窗改变位置，也可以拖拽窗口边缘调整大小。调整完成后建议关闭，避免影响游戏操作。"
          checked={form.editMode}
          onChange={(editMode) => edit({ editMode })}
        />
        <p className="mt-4 flex gap-2 rounded-m bg-panel px-4 py-3 text-note text-muted">
          <InfoIcon className="mt-0.5 size-4" />
          建议游戏使用无边框全屏或窗口化模式。独占全屏游戏、以管理员身份运行的游戏，可能无法显示普通权限的覆盖窗口。
        </p>
      </Section>
    </>
  );
}
