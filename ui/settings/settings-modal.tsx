/*
 * Shows the settings window: navigation with the tabs and a logout entry, and the page of the
 * chosen tab. The open window keeps the choice in its state and passes it to `CurrentTab`, which
 * renders the matching page and the bar for unsaved changes. A tab with a form reports through
 * `onDirtyChange` whether it has changes and puts its save and reset functions into two refs,
 * which the bar's buttons call.
 */
import { useRef, useState } from 'react';
import { Row } from '../kit/controls/row.tsx';
import { UnsavedChangesBar } from '../kit/controls/unsaved-changes-bar.tsx';
import { ExitIcon, GearIcon } from '../kit/display/icons.ts';
import { ConfirmDialog } from '../kit/layers/confirm-dialog.tsx';
import { SettingsFrame } from '../kit/layers/settings-frame.tsx';
import { logoutCurrentSession } from '../service/session/logout.ts';
import { AccountTab } from './account/account-tab.tsx';
import { ChangelogTab } from './changelog-tab.tsx';
import { GamesTab } from './games/games-tab.tsx';
import { HelpTab } from './help/help-tab.tsx';
import { NotificationsTab } from './notifications-tab.tsx';
import { OverlayTab } from './overlay-tab.tsx';
import { SettingsPage } from './parts/settings-page.tsx';
import { PrivacyTab } from './privacy/privacy-tab.tsx';
import { ProfileTab } from './profile/profile-tab.tsx';
import { SETTINGS_TABS, type SettingsTabKey } from './settings-tabs.ts';
import { SystemTab } from './system-tab.tsx';
import { VoiceTab } from './voice/voice-tab.tsx';

export interface SettingsModalProps {
  open: boolean;
  onClose: () => void;
  defaultTab?: SettingsTabKey;
  /** "fraud" opens the fraud guide of the help tab. */
  helpFocus?: string;
  /** Blocks clicks on the title bar while the settings are open. */
  coversTitleBar?: boolean;
}

/**
 * Mounts the window only while it is open, so each opening starts with `defaultTab`, without the
 * tab choice or the logout question of the last visit.
 */
export function SettingsModal({ open, ...settings }: SettingsModalProps) {
  return open ? <OpenSettings {...settings} /> : null;
}

function OpenSettings({
  onClose,
  defaultTab = 'profile',
  helpFocus,
  coversTitleBar,
}: Omit<SettingsModalProps, 'open'>) {
  // `openedAt` is the `defaultTab` for which the choice was made; a click changes `tab` and keeps
  // `openedAt`.
  const [{ tab, openedAt }, setChoice] = useState({ tab: defaultTab, openedAt: defaultTab });
  // Follows a `defaultTab` that changes while the window is open: opened at 'profile' with 'voice'
  // chosen since, a change to 'help' shows help. Setting state during render makes React render
  // again at once, and the condition is false by then, so it doesn't loop.
  if (openedAt !== defaultTab) setChoice({ tab: defaultTab, openedAt: defaultTab });
  const [askingLogout, setAskingLogout] = useState(false);

  const nav = (
    <>
      {SETTINGS_TABS.map((entry) =>
        entry.type === 'separator' ? (
          <hr key={entry.key} className="mx-2.5 my-2 border-line" />
        ) : (
          <Row
            key={entry.key}
            icon={<entry.Icon className="size-4.5" />}
            on={entry.key === tab}
            onClick={() => setChoice({ tab: entry.key, openedAt })}
            className="shrink-0"
          >
            {entry.label}
          </Row>
        ),
      )}
      <Row
        icon={<ExitIcon className="-mx-px size-5" />}
        onClick={() => setAskingLogout(true)}
        className="shrink-0 text-danger-text not-aria-[current]:enabled:hover:text-danger-text"
      >
        退出登录
      </Row>
      <ConfirmDialog
        open={askingLogout}
        onClose={() => setAskingLogout(false)}
        onConfirm={() => {
          // The logout isn't awaited, so the settings close at once, whatever its outcome.
          onClose();
          void logoutCurrentSession();
        }}
        title="退出登录"
        content="确定要退出当前账号吗？"
        confirmText="退出登录"
      />
    </>
  );

  return (
    <SettingsFrame
      open
      onClose={onClose}
      title="设置"
      icon={<GearIcon />}
      closeLabel="关闭设置"
      layout="centred"
      coversTitleBar={coversTitleBar}
      nav={nav}
      tab={tab}
    >
      <CurrentTab key={tab} tab={tab} helpFocus={helpFocus} />
    </SettingsFrame>
  );
}

/** One tab with its unsaved-changes bar; both unmount when another tab is chosen. */
function CurrentTab({ tab, helpFocus }: { tab: SettingsTabKey; helpFocus?: string }) {
  // `OpenSettings` keys this component by tab, so the flag and both refs start afresh for each
  // tab, and the bar can't save a form that is gone.
  const [dirty, onDirtyChange] = useState(false);
  // Stays null for the tabs that get no `form`, such as the account tab; the bar stays hidden for
  // them.
  const saveRef = useRef<() => void>(null);
  const resetRef = useRef<() => void>(null);
  const form = { onDirtyChange, saveRef, resetRef };
  const entry = SETTINGS_TABS.find(({ key }) => key === tab);
  // Narrows the entry to one with a label and an icon, which separators lack.
  if (entry?.type !== 'tab') return null;
  return (
    <>
      <SettingsPage title={entry.label} icon={<entry.Icon />}>
        {tab === 'profile' && <ProfileTab {...form} />}
        {tab === 'account' && <AccountTab />}
        {tab === 'privacy' && <PrivacyTab {...form} />}
        {tab === 'games' && <GamesTab />}
        {tab === 'voice' && <VoiceTab {...form} />}
        {tab === 'overlay' && <OverlayTab {...form} />}
        {tab === 'notifications' && <NotificationsTab {...form} />}
        {tab === 'changelog' && <ChangelogTab />}
        {tab === 'system' && <SystemTab {...form} />}
        {tab === 'help' && <HelpTab focus={helpFocus} />}
      </SettingsPage>
      <UnsavedChangesBar
        visible={dirty}
        onSave={() => saveRef.current?.()}
        onReset={() => resetRef.current?.()}
        className="absolute inset-x-5 bottom-11 min-[900px]:inset-x-7.5"
      />
    </>
  );
}
