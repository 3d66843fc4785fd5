// The main process's shared state: its windows, its flags, and the lifecycle events that its modules listen to.
import { EventEmitter } from 'node:events';
import { join } from 'node:path';
import { app, type BrowserWindow } from 'electron';
import type { HandedTokens } from '../../bridge/payloads.ts';
import { defaultSettings } from '../../bridge/settings.ts';
import { runTool } from './system/run-tool.ts';

export type WindowKind =
  | 'StartupSplash'
  | 'LoginWindow'
  | 'MainWindow'
  | 'UpdaterWindow'
  | 'ChatWindow'
  | 'TrayNotificationPopup'
  | 'VoiceOverlayWindow'
  | 'WebActivityWindow';

export const shell = {
  isWindows: false,
  isMac: false,
  /** Runs `reg`, `schtasks` and similar tools; tests replace it. */
  runTool,
  settings: defaultSettings,
  /** At most one of each kind; closed windows are removed. */
  windows: {} as Partial<Record<WindowKind, BrowserWindow>>,
  /** Handed over at login, until the main window's page takes them. */
  pendingTokens: null as HandedTokens | null,
  /** A quit has begun: nothing may bring the voice overlay back. */
  quitting: false,
  /** The main window closes without confirmation, and the next quit isn't intercepted. */
  allowClose: false,
  /** The installer has started: the quit proceeds without signing out. */
  installerLaunched: false,
  /** An update is under way: the main and the login window stay hidden. */
  updating: false,
  crashHandled: false,
};

interface LifecycleEvents {
  /** Electron is ready; no window exists yet. */
  ready: [];
  /** The login or the main window was created, and is loading its page. */
  'front-window': [];
  /** The main window's page has rendered its first screen, and its listeners are registered. */
  'main-started': [];
  'main-focused': [];
  'main-closed': [];
  'signed-out': [];
  /** One of our own pages followed a `zovo://` link. */
  'deep-link': [link: string];
  /** The application is about to quit. */
  quitting: [];
  /** The quit was cancelled. */
  'quit-refused': [];
  suspend: [];
  resume: [];
  /** Displays were added, removed or changed, or the user returned to them. */
  'screens-changed': [];
}

/** Lifecycle events, so that the start-up and quit code needn't know the modules that depend on it. */
export const lifecycle = new EventEmitter<LifecycleEvents>();

/** The built files: pages, preload script, images. */
export const builtFile = (...path: string[]): string => join(app.getAppPath(), 'dist', ...path);

export function keepWindow(kind: WindowKind, window: BrowserWindow): BrowserWindow {
  shell.windows[kind] = window;
  window.once('closed', () => {
    if (shell.windows[kind] === window) delete shell.windows[kind];
  });
  return window;
}
