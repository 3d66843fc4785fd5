// The small window above the tray icon, shown while the pointer is over the icon or the window itself.
import { type BrowserWindow, type Rectangle, screen } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import type { TrayNotificationPayload } from '../../../bridge/payloads.ts';
import { sendTo } from '../ipc.ts';
import { keepWindow, shell } from '../shell.ts';
import { createPageWindow, loadPage } from '../windows/page-window.ts';
import { contains, popupHeight, positionTrayPopup } from './popup-place.ts';

const POLL_MS = 50;
const HIDE_AFTER_MS = 150;

interface TrayPopup {
  readonly hovering: boolean;
  /** Without a payload the pop-up is hidden. */
  update(payload: TrayNotificationPayload | undefined): void;
  /** Call when the pointer enters the icon. */
  hover(): void;
  close(): void;
}

/** `onLeft` is called when the hover ends. */
export function createTrayPopup(iconBounds: () => Rectangle | undefined, onLeft: () => void): TrayPopup {
  let payload: TrayNotificationPayload | undefined;
  let drawn = false;
  /** Polls the pointer during a hover. */
  let poll: NodeJS.Timeout | undefined;

  const place = (content: TrayNotificationPayload): Rectangle => {
    const icon = iconBounds();
    const { workArea } = icon ? screen.getDisplayMatching(icon) : screen.getPrimaryDisplay();
    return positionTrayPopup(popupHeight(content), workArea, icon);
  };

  function create(content: TrayNotificationPayload): void {
    const popup = keepWindow(
      'TrayNotificationPopup',
      createPageWindow({
        ...place(content),
        transparent: true,
        resizable: false,
        movable: false,
        alwaysOnTop: true,
        skipTaskbar: true,
      }),
    );
    drawn = false;
    popup.once('ready-to-show', () => {
      drawn = true;
      if (poll) reveal(popup);
    });
    popup.once('closed', endHover);
    loadPage(popup, `tray-notification?data=${encodeURIComponent(JSON.stringify(content))}`).catch((error) => {
      console.error('[main] 托盘通知窗口加载失败:', error);
    });
  }

  function reveal(popup: BrowserWindow): void {
    if (!payload) return;
    popup.setBounds(place(payload));
    popup.setAlwaysOnTop(true, 'pop-up-menu');
    popup.showInactive();
    popup.moveTop();
  }

  function endHover(): void {
    clearInterval(poll);
    poll = undefined;
  }

  function hide(): void {
    const wasHovered = poll !== undefined;
    endHover();
    shell.windows.TrayNotificationPopup?.hide();
    if (wasHovered) onLeft();
  }

  function watchTrayPopupHover(popup: BrowserWindow): void {
    endHover();
    let seen = Date.now();
    poll = setInterval(() => {
      const pointer = screen.getCursorScreenPoint();
      const icon = iconBounds();
      if (contains(popup.getBounds(), pointer) || (icon && contains(icon, pointer))) seen = Date.now();
      else if (Date.now() - seen >= HIDE_AFTER_MS) hide();
    }, POLL_MS);
  }

  return {
    get hovering() {
      return poll !== undefined;
    },
    update(next) {
      payload = next;
      const popup = shell.windows.TrayNotificationPopup;
      if (!next) hide();
      else if (!popup) create(next);
      else {
        popup.setBounds(place(next));
        sendTo(popup, IpcChannels.tray.UPDATE, next);
      }
    },
    hover() {
      const popup = shell.windows.TrayNotificationPopup;
      if (!popup || !payload) return;
      watchTrayPopupHover(popup);
      if (drawn) reveal(popup);
    },
    close: () => shell.windows.TrayNotificationPopup?.destroy(),
  };
}
