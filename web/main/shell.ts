// What the whole desktop process knows: its windows, its flags, and the lifecycle events that its modules wait for.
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
  /** `reg`, `schtasks` and their like; tests answer in their place. */
  runTool,
  settings: defaultSettings,
  /** At most one of each kind; a closed one is gone from here. */
  windows: {} as Partial<Record<WindowKind, BrowserWindow>>,
  /** Handed over at login, until the main window's page takes them. */
  pendingTokens: null as HandedTokens | null,
  /** A quit has begun: nothing may bring the voice overlay back. */
  quitting: false,
  /** The main window closes without asking, and the next quit runs through. */
  allowClose: false,
  /** The installer takes over: the quit runs through without signing out. */
  installerLaunched: false,
  /** An update is under way: the main and the login window stay hidden. */
  updating: false,
  crashHandled: false,
};

export interface LifecycleEvents {
  /** The platform is ready; no window exists yet. */
  ready: [];
  /** The login or the main window was created, and loads its page. */
  'front-window': [];
  /** Its page has drawn the first screen, and listens. */
  'main-started': [];
  'main-focused': [];
  'main-closed': [];
  'signed-out': [];
  /** One of our own pages followed a `zovo://` link. */
  'deep-link': [link: string];
  /** The application is about to quit. */
  quitting: [];
  /** It doesn't quit after all. */
  'quit-refused': [];
  suspend: [];
  resume: [];
  /** Screens came, went or changed, or the user is back in front of them. */
  'screens-changed': [];
}

/** Modules that come and go with the application's life listen here, so that this life needn't know them. */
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
