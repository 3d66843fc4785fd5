// The window over a game that shows who speaks. It stands ready while the overlay is switched on, lets the mouse
// through unless it is being placed, and hears of changes only: a repeated update costs nothing.
import { isDeepStrictEqual } from 'node:util';
import { type BrowserWindow, type Rectangle, screen } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import type { OverlayEdge, VoiceOverlayData } from '../../../bridge/payloads.ts';
import { listen, sendTo } from '../ipc.ts';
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
  withHeight,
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
  /** Never read back from the window: on a scaled display each reading and writing may add a pixel. */
  let height = 0;

  const boundsOf = (window: BrowserWindow): Rectangle => ({ ...window.getBounds(), height });
  const save = (bounds: Rectangle) => file.set('bounds', bounds);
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
    const first = boundsOfNew();
    height = first.height;
    const window = keepWindow(
      'VoiceOverlayWindow',
      createPageWindow({
        ...first,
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
    window.setIgnoreMouseEvents(true);
    putOnTop(window);

    window.on('always-on-top-changed', (_event, isOnTop) => {
      if (!isOnTop) reassert();
    });
    window.on('moved', () => {
      const bounds = boundsOf(window);
      const snapped = snapToRight(bounds, areaOf(bounds));
      if (!sameBounds(snapped, bounds)) window.setBounds(snapped);
      save(snapped);
    });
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

  const shouldShowVoiceOverlay = () =>
    isConnected() && pageReady && data?.members.some(({ isSpeaking }) => isSpeaking || data?.mode === 'all') === true;

  function syncVoiceOverlay(): void {
    const window = shell.windows.VoiceOverlayWindow;
    if (!window || !data) return;
    const { editMode } = data;
    const bounds = boundsOf(window);
    if (!editMode && bounds.width !== WIDTH) window.setBounds(withOwnWidth(bounds, areaOf(bounds)));
    if (!shouldShowVoiceOverlay()) {
      if (window.isVisible()) hide(window);
      return;
    }
    const wasEdited = window.isFocusable();
    if (wasEdited !== editMode) {
      window.setFocusable(editMode);
      // A window that takes the focus comes into the taskbar by itself.
      window.setSkipTaskbar(true);
      window.setMovable(editMode);
      letMouseThrough(window);
    }
    if (!isDeepStrictEqual(data, shown)) sendTo(window, IpcChannels.voiceOverlay.DATA, data);
    shown = data;
    if (!window.isVisible() || (wasEdited && !editMode)) reassert();
  }

  /** Games, locked screens and displays that come and go put other windows above it. */
  function reassert(): void {
    const window = shell.windows.VoiceOverlayWindow;
    if (!window || !shouldShowVoiceOverlay()) return;
    putOnTop(window);
    letMouseThrough(window);
    window.showInactive();
  }

  /** Has a window when there is somebody to show. */
  function follow(): void {
    if (isConnected()) createVoiceOverlayWindow();
    syncVoiceOverlay();
  }

  /** The system gives a transparent window no border to drag, so its page has grips. */
  function resize(edge: OverlayEdge, wanted: number, done: boolean): void {
    const window = shell.windows.VoiceOverlayWindow;
    if (!window || !data?.editMode) return;
    const bounds = boundsOf(window);
    const next = { ...withHeight(bounds, edge, wanted, areaOf(bounds)), width: WIDTH };
    height = next.height;
    window.setBounds(next);
    if (done) save(next);
  }

  function pageListens(): void {
    pageReady = true;
    shown = undefined;
    syncVoiceOverlay();
  }

  const destroy = () => shell.windows.VoiceOverlayWindow?.destroy();

  const { SET_ENABLED, UPDATE, READY, RESIZE } = IpcChannels.voiceOverlay;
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
  listen(READY, pageListens, { from: 'VoiceOverlayWindow' });
  listen(RESIZE, (_event, ...drag) => resize(...drag), { from: 'VoiceOverlayWindow' });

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

/** Unless it is being placed, presses go to what lies below; the page still sees the pointer move. */
function letMouseThrough(window: BrowserWindow): void {
  const through = !window.isFocusable();
  window.setIgnoreMouseEvents(through, { forward: through });
}

/** Forwarding hooks every mouse event of the computer, so it ends with the showing. */
function hide(window: BrowserWindow): void {
  window.hide();
  window.setIgnoreMouseEvents(true, { forward: false });
}
