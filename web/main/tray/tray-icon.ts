import { Menu, nativeImage, type Rectangle, Tray } from 'electron';
import { quit } from '../quitting.ts';
import { shell } from '../shell.ts';
import { WINDOW_ICON } from '../windows/page-window.ts';
import { updaterInFront, wakeWindow } from '../windows/show.ts';

const BEAT_MS = 500;

interface TrayIcon {
  /** The icon's bounds on the screen; undefined while the system doesn't show it. */
  bounds(): Rectangle | undefined;
  /** Starts or stops flashing; the flashing pauses on hover. */
  flash(on: boolean): void;
}

export function createTray(actions: { click(): void; pointerEnter(): void }): TrayIcon {
  const side = shell.isMac ? 22 : 16;
  const logo = nativeImage.createFromPath(WINDOW_ICON).resize({ width: side, height: side });
  const blank = nativeImage.createEmpty();
  const tray = new Tray(logo);

  const showMainWindow = () => {
    const window = updaterInFront() ?? shell.windows.MainWindow;
    if (window) wakeWindow(window, 'tray');
  };
  tray.setToolTip('ZOVO');
  tray.setContextMenu(
    Menu.buildFromTemplate([
      { label: '显示主窗口', click: showMainWindow },
      { type: 'separator' },
      { label: '退出', click: quit },
    ]),
  );
  tray.on('click', () => {
    showMainWindow();
    if (shell.windows.MainWindow) actions.click();
  });

  let flashing = false;
  let underPointer = false;
  let isBlank = false;
  let beat: NodeJS.Timeout | undefined;
  const show = (nothing: boolean) => {
    isBlank = nothing;
    tray.setImage(nothing ? blank : logo);
  };
  const follow = () => {
    clearInterval(beat);
    if (!flashing || underPointer) return;
    beat = setInterval(() => {
      if (tray.isDestroyed()) clearInterval(beat);
      else show(!isBlank);
    }, BEAT_MS);
  };
  if (shell.isWindows) {
    tray.on('mouse-enter', () => {
      underPointer = true;
      follow();
      actions.pointerEnter();
    });
    tray.on('mouse-leave', () => {
      underPointer = false;
      follow();
    });
  }

  return {
    bounds() {
      const bounds = tray.getBounds();
      return bounds.width > 0 && bounds.height > 0 ? bounds : undefined;
    },
    flash(on) {
      if (on === flashing) return;
      flashing = on;
      follow();
      if (!on && isBlank) show(false);
    },
  };
}
