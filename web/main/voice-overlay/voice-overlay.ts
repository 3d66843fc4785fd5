// The in-game window that shows who is speaking. It is kept ready while the overlay is enabled, is click-through except
// in edit mode, and receives only changes, so a repeated update costs nothing.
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
  /** The data last sent to the page since it became ready. */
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
        // An animated avatar would make the system recomposite the game on each of its frames.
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
    // Data sent now may arrive before the page listens; the page requests it again when ready.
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
      // A focusable window appears in the taskbar by default.
      window.setSkipTaskbar(true);
      window.setMovable(editMode);
      letMouseThrough(window);
    }
    if (!isDeepStrictEqual(data, shown)) sendTo(window, IpcChannels.voiceOverlay.DATA, data);
    shown = data;
    if (!window.isVisible() || (wasEdited && !editMode)) reassert();
  }

  /** Games, the lock screen and display changes can put other windows above the overlay. */
  function reassert(): void {
    const window = shell.windows.VoiceOverlayWindow;
    if (!window || !shouldShowVoiceOverlay()) return;
    putOnTop(window);
    letMouseThrough(window);
    window.showInactive();
  }

  /** Creates the window when there are members to show. */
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
    // This message repeats every two seconds, so write only on a change.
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

/** Click-through except in edit mode; the page still receives pointer moves. */
function letMouseThrough(window: BrowserWindow): void {
  const through = !window.isFocusable();
  window.setIgnoreMouseEvents(through, { forward: through });
}

/** Forwarding hooks every mouse event of the system, so turn it off while hidden. */
function hide(window: BrowserWindow): void {
  window.hide();
  window.setIgnoreMouseEvents(true, { forward: false });
}
