/*
 * Edits autostart and the tray behaviour through the desktop bridge. Autostart is an ordinary form
 * field that waits for a save, while the tray switch is sent at once if the bridge exists. Both
 * take the bridge's answer as the new `stored`, which is the baseline of the form.
 */
import { useEffect, useState } from 'react';
import type { SystemSettings } from '../../bridge/payloads.ts';
import { SwitchRow } from '../kit/controls/switch-row.tsx';
import { debug } from '../kit/debug.ts';
import { desktop } from '../service/desktop.ts';
import { CLOSE_BEHAVIOR } from '../service/preferences/close-behavior.ts';
import { withToast } from '../service/window/with-toast.ts';
import { Section } from './parts/section.tsx';
import { type SettingsTabProps, useTabForm } from './use-tab-form.ts';

const { system } = desktop;
/**
 * Baseline until the first read answers. A save sends only the changes, so these placeholder
 * values don't overwrite real settings.
 */
const UNANSWERED: SystemSettings = { autoStart: false, minimizeToTray: false };
const SAVE_FAILED = '保存失败';

/** The desktop process's errors are in English and meaningless to the user. */
const failToSave = (cause: unknown) => Promise.reject(new Error(SAVE_FAILED, { cause }));

export function SystemTab(tab: SettingsTabProps) {
  const [stored, setStored] = useState<SystemSettings>();
  const [pendingTray, setPendingTray] = useState<boolean>();
  useEffect(() => {
    // Don't overwrite the response to a save, which is newer than this initial read.
    system?.get().then((answer) => setStored((known) => known ?? answer), debug);
  }, []);

  const { form, edit } = useTabForm(tab, {
    name: 'system',
    baseline: stored ?? UNANSWERED,
    async save(_, changes) {
      if (!system) return false;
      setStored(await system.set(changes).catch(failToSave));
      return true;
    },
  });

  const switchTray = async (minimizeToTray: boolean) => {
    if (!system) return edit({ minimizeToTray });
    // Shows the requested position while the bridge works, since `stored` changes only with the
    // answer.
    setPendingTray(minimizeToTray);
    await withToast({ failed: SAVE_FAILED }, async () => {
      const answer = await system.set({ minimizeToTray }).catch(failToSave);
      setStored(answer);
      // Follows the answer, not the requested value, so the stored preference matches what the
      // switch shows.
      if (answer.minimizeToTray) localStorage.setItem(CLOSE_BEHAVIOR, 'tray');
      else localStorage.removeItem(CLOSE_BEHAVIOR);
    });
    setPendingTray(undefined);
  };

  return (
    <Section title="通用">
      <SwitchRow title="开机自动启动" checked={form.autoStart} onChange={(autoStart) => edit({ autoStart })} />
      <SwitchRow title="关闭时最小化到托盘" checked={pendingTray ?? form.minimizeToTray} onChange={switchTray} />
    </Section>
  );
}
