// The window over a game that shows who speaks. It stands ready while the overlay is switched on, lets the mouse
// through unless it is being placed, and hears of changes only: a repeated update costs nothing.
import { isDeepStrictEqual } from 'node:util';
import { type BrowserWindow, type Rectangle, screen } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import type { VoiceOverlayData } from '../../../bridge/payloads.ts';
import { isFrom, listen, sendTo } from '../ipc.ts';
import { keepWindow, lifecycle, shell } from '../shell.ts';
import { settingsFile } from '../system/settings-file.ts';
import { sameBounds } from '../windows/geometry.ts';
import { createPageWindow, loadPage } from '../windows/page-window.ts';
import {
  computeVoiceOverlayBounds,
  MAX_HEIGHT,
  MIN_HEIGHT,
  snapToRight,
  WIDTH,
  withOwnWidth,
} from './overlay-bounds.ts';

const LAYOUT_VERSION = 3;

export function registerVoiceOverlay(): void {
  const file = settingsFile('voice-overlay');
  let enabled = file.get('enabled') !== false;
  let data: VoiceOverlayData | undefined;
  let pageReady = false;
  /** What the page was told since it listens. */
  let shown: VoiceOverlayData | undefined;

  const areaOf = (bounds: Rectangle) => screen.getDisplayMatching(bounds).workArea;

  function boundsOfNew(): Rectangle {
    const main = shell.windows.MainWindow;
    const area = main ? areaOf(main.getBounds()) : screen.getPrimaryDisplay().workArea;
    const isOlder = file.get('compactLayoutVersion') !== LAYOUT_VERSION;
    if (isOlder) file.set('compactLayoutVersion', LAYOUT_VERSION);
    return computeVoiceOverlayBounds(area, Object(file.get('bounds')), isOlder);
  }

  function createVoiceOverlayWindow(): void {
    if (shell.windows.VoiceOverlayWindow) return;
    pageReady = false;
    const window = keepWindow(
      'VoiceOverlayWindow',
      createPageWindow({
        ...boundsOfNew(),
        minWidth: WIDTH,
        maxWidth: WIDTH,
        minHeight: MIN_HEIGHT,
        maxHeight: MAX_HEIGHT,
        transparent: true,
        resizable: false,
        movable: false,
        minimizable: false,
        maximizable: false,
        fullscreenable: false,
        focusable: false,
        skipTaskbar: true,
        hasShadow: false,
        // An animated avatar would have the game's picture composed anew with each of its frames.
        webPreferences: { imageAnimationPolicy: 'noAnimation' },
      }),
    );
    window.setVisibleOnAllWorkspaces(true, { visibleOnFullScreen: true });
    letMouseThrough(window, true);
    putOnTop(window);

    const save = () => file.set('bounds', window.getBounds());
    window.on('always-on-top-changed', (_event, isOnTop) => {
      if (!isOnTop) reassert();
    });
    window.on('moved', () => {
      const bounds = window.getBounds();
      const snapped = snapToRight(bounds, areaOf(bounds));
      if (!sameBounds(snapped, bounds)) window.setBounds(snapped);
      save();
    });
    window.on('resized', save);
    // What is sent by now may come too early for the page, which asks for it again once it listens.
    window.webContents.on('did-finish-load', () => {
      pageReady = true;
      syncVoiceOverlay();
    });
    window.webContents.on('render-process-gone', () => {
      window.destroy();
      follow();
    });
    loadPage(window, 'voice-overlay').catch((error) => console.error('[main] 语音覆盖窗口加载失败:', error));
  }

  const isWanted = () => enabled && !shell.quitting;
  const isConnected = () => isWanted() && data?.connected === true;

  const isSeen = () =>
    isConnected() && pageReady && data?.members.some(({ isSpeaking }) => isSpeaking || data?.mode === 'all') === true;

  function syncVoiceOverlay(): void {
    const window = shell.windows.VoiceOverlayWindow;
    if (!window || !data) return;
    const { editMode } = data;
    const bounds = window.getBounds();
    if (!editMode && bounds.width !== WIDTH) window.setBounds(withOwnWidth(bounds, areaOf(bounds)));
    if (!isSeen()) {
      window.hide();
      return;
    }
    const wasEdited = window.isFocusable();
    if (wasEdited !== editMode) {
      window.setFocusable(editMode);
      // A window that takes the focus comes into the taskbar by itself.
      window.setSkipTaskbar(true);
      window.setMovable(editMode);
      window.setResizable(editMode);
      letMouseThrough(window, !editMode);
    }
    if (!isDeepStrictEqual(data, shown)) sendTo(window, IpcChannels.voiceOverlay.DATA, data);
    shown = data;
    if (!window.isVisible() || (wasEdited && !editMode)) reassert();
  }

  /** Games, locked screens and displays that come and go put other windows above it. */
  function reassert(): void {
    const window = shell.windows.VoiceOverlayWindow;
    if (!window || !isSeen()) return;
    putOnTop(window);
    window.showInactive();
  }

  /** Has a window when there is somebody to show. */
  function follow(): void {
    if (isConnected()) createVoiceOverlayWindow();
    syncVoiceOverlay();
  }

  const destroy = () => shell.windows.VoiceOverlayWindow?.destroy();

  const { SET_ENABLED, UPDATE, READY } = IpcChannels.voiceOverlay;
  listen(SET_ENABLED, (_event, on) => {
    enabled = on;
    // Said every two seconds.
    if (file.get('enabled') !== on) file.set('enabled', on);
    if (isWanted()) createVoiceOverlayWindow();
    syncVoiceOverlay();
  });
  listen(UPDATE, (_event, next) => {
    data = next;
    follow();
  });
  listen(READY, (event) => {
    if (!isFrom('VoiceOverlayWindow', event)) return;
    pageReady = true;
    shown = undefined;
    syncVoiceOverlay();
  });

  lifecycle.on('resume', reassert);
  lifecycle.on('screens-changed', reassert);
  lifecycle.on('main-closed', destroy);
  lifecycle.on('quitting', destroy);
  lifecycle.on('quit-refused', follow);
  lifecycle.on('signed-out', () => {
    enabled = false;
    data = undefined;
    destroy();
  });
}

const putOnTop = (window: BrowserWindow) => window.setAlwaysOnTop(true, 'screen-saver');

/** Presses go to what lies below; the page still sees the pointer move. */
const letMouseThrough = (window: BrowserWindow, through: boolean) =>
  window.setIgnoreMouseEvents(through, { forward: true });
