/*
 * Answers the pages' requests to read and change the autostart and tray settings. A change is
 * applied first and everything is then read back, so the answer shows what took effect. At startup
 * the migration runs before the first read, so the file mirrors its result.
 */
import { IpcChannels, type SystemChanges } from '../../../bridge/channels.ts';
import type { SystemSettings } from '../../../bridge/payloads.ts';
import { answer } from '../ipc.ts';
import { lifecycle } from '../shell.ts';
import {
  deleteLegacyAutoStartTask,
  isLoginItemEnabled,
  migrateAutoStart,
  removeLegacyRunEntries,
  setLoginItem,
} from './autostart.ts';
import { type SettingsFile, settingsFile } from './settings-file.ts';

/**
 * Opened at first use and then shared, because each `SettingsFile` holds its own copy of the
 * values.
 */
let opened: SettingsFile | undefined;
const file = (): SettingsFile => {
  opened ??= settingsFile('system-settings');
  return opened;
};

/** The system is the source of truth for autostart; the file only mirrors it. */
export function getSystemSettings(): SystemSettings {
  const autoStart = isLoginItemEnabled();
  // Written only on a difference, since every `set` rewrites the file.
  if (file().get('autoStart') !== autoStart) file().set('autoStart', autoStart);
  return { autoStart, minimizeToTray: file().get('minimizeToTray') === true };
}

async function applySystemSettings({ autoStart, minimizeToTray }: SystemChanges): Promise<SystemSettings> {
  if (typeof autoStart === 'boolean') {
    // This may remove the current entry too, so it has to come before `setLoginItem`.
    removeLegacyRunEntries();
    await deleteLegacyAutoStartTask();
    setLoginItem(autoStart);
  }
  if (typeof minimizeToTray === 'boolean') file().set('minimizeToTray', minimizeToTray);
  return getSystemSettings();
}

export function registerSystemSettings(): void {
  answer(IpcChannels.system.GET, getSystemSettings);
  answer(IpcChannels.system.SET, (_event, change) => applySystemSettings(change));
  lifecycle.once('ready', async () => {
    await migrateAutoStart();
    getSystemSettings();
  });
}
