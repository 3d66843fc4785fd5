// The tray pop-up's position and height, in screen coordinates.
import type { Rectangle } from 'electron';
import type { TrayNotificationPayload } from '../../../bridge/payloads.ts';
import { clamp } from '../windows/geometry.ts';

const WIDTH = 280;
const GAP = 5;
// Must match the heights in the pop-up's page.
const [HEADER, ROW, FOOTER] = [42, 60, 38];

export const popupHeight = ({ cards, friendRequestUnread }: TrayNotificationPayload): number =>
  HEADER + ROW * (cards.length + (friendRequestUnread > 0 ? 1 : 0)) + FOOTER;

export const contains = ({ x, y, width, height }: Rectangle, point: Electron.Point): boolean =>
  point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;

/** Beside the icon, on whichever side of the screen the taskbar is; without an icon in the corner of the work area. */
export function positionTrayPopup(height: number, area: Rectangle, icon?: Rectangle): Rectangle {
  const [left, top] = [area.x + GAP, area.y + GAP];
  const right = area.x + area.width - WIDTH - GAP;
  const bottom = area.y + area.height - height - GAP;
  let [x, y] = [right, bottom];
  if (icon) {
    const centre = { x: icon.x + icon.width / 2, y: icon.y + icon.height / 2 };
    x = centre.x - WIDTH / 2;
    if (contains(area, centre)) {
      const above = icon.y - height - GAP;
      y = above >= top ? above : icon.y + icon.height + GAP;
    } else if (centre.y <= area.y) {
      y = top;
    } else if (centre.y < area.y + area.height) {
      x = centre.x <= area.x ? left : right;
      y = centre.y - height / 2;
    }
  }
  return { x: Math.round(clamp(x, left, right)), y: Math.round(clamp(y, top, bottom)), width: WIDTH, height };
}
