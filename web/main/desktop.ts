import { app, Menu } from 'electron';
import { registerAccelerator } from './acceleration/accelerator.ts';
import { registerActivityMonitor } from './activity/activity-monitor.ts';
import { registerAudioCapture } from './audio-capture/audio-capture.ts';
import { registerGameScanner } from './games/game-scanner.ts';
import { registerQuitting } from './quitting.ts';
import { registerSession } from './session.ts';
import { lifecycle, shell } from './shell.ts';
import { registerExternalLinks } from './system/external-links.ts';
import { registerFiles } from './system/files.ts';
import { registerPower } from './system/power.ts';
import { registerScreenSources } from './system/screen-sources.ts';
import { registerShortcuts } from './system/shortcuts.ts';
import { registerSystemSettings } from './system/system-settings.ts';
import { registerTray } from './tray/tray.ts';
import { registerUpdater } from './updater/updater.ts';
import { registerVoiceOverlay } from './voice-overlay/voice-overlay.ts';
import { registerChat } from './windows/chat-window.ts';
import { createLoginWindow } from './windows/login-window.ts';
import { registerStartup } from './windows/main-window.ts';
import { registerActivation, registerNavigation } from './windows/navigation.ts';
import { readInstalledSettings, registerPageScheme, servePages } from './windows/page-scheme.ts';
import { WINDOW_ICON } from './windows/page-window.ts';
import { registerPermissions } from './windows/permissions.ts';
import { registerPictureTypes } from './windows/picture-types.ts';
import { createSplash } from './windows/splash.ts';
import { registerWebActivity } from './windows/web-activity.ts';
import { registerWindowControls } from './windows/window-controls.ts';

export interface Platform {
  isWindows: boolean;
  isMac: boolean;
  runTool?: typeof shell.runTool;
}

/** Each module registers its IPC handlers and lifecycle listeners; `ready` reaches them in this order. */
const modules = [
  registerPermissions,
  registerPictureTypes,
  registerActivation,
  registerStartup,
  registerSession,
  registerQuitting,
  registerNavigation,
  registerWindowControls,
  registerChat,
  registerActivityMonitor,
  registerAccelerator,
  registerGameScanner,
  registerPower,
  registerSystemSettings,
  registerTray,
  registerVoiceOverlay,
  registerUpdater,
  registerShortcuts,
  registerExternalLinks,
  registerWebActivity,
  registerFiles,
  registerScreenSources,
  registerAudioCapture,
];

export function startDesktopShell(platform: Platform): void {
  Object.assign(shell, platform);
  // Else Chromium wakes the timers of a hidden page once a minute, too late for the 20 s heartbeats of a companion who
  // waits in the tray. A hidden page still doesn't draw. Only works before Electron is ready.
  app.commandLine.appendSwitch('disable-features', 'IntensiveWakeUpThrottling');
  if (shell.isWindows) {
    // The id that the installer gives its shortcuts (electron-builder.json): with another one, a pinned Zovo and its
    // windows get two taskbar buttons.
    app.setAppUserModelId('com.zovo.client');
    void setConsoleToUtf8();
  }
  registerPageScheme();

  if (!app.requestSingleInstanceLock()) {
    app.quit();
    return;
  }
  shell.settings = readInstalledSettings();
  for (const register of modules) register();
  void app.whenReady().then(openFirstWindows);
}

function openFirstWindows(): void {
  servePages();
  lifecycle.emit('ready');
  if (shell.isMac) {
    try {
      app.dock?.setIcon(WINDOW_ICON);
    } catch (error) {
      console.error('[main] Dock 图标设置失败:', error);
    }
  }
  // The default menu's shortcuts could reload a page during a call; macOS needs it for copy and paste.
  if (app.isPackaged && !shell.isMac) Menu.setApplicationMenu(null);
  app.setAsDefaultProtocolClient('zovo');
  createSplash();
  createLoginWindow();
}

async function setConsoleToUtf8(): Promise<void> {
  try {
    const { default: koffi } = await import('koffi');
    const kernel = koffi.load('kernel32.dll');
    for (const name of ['SetConsoleOutputCP', 'SetConsoleCP']) kernel.func(name, 'bool', ['uint'])(65001);
  } catch {
    // A failure only garbles non-ASCII console output.
  }
}
