// The system tray icon and, on Windows, its notifications while the main window isn't in front.
import { IpcChannels } from '../../../bridge/channels.ts';
import type { TrayCard } from '../../../bridge/payloads.ts';
import { listen } from '../ipc.ts';
import { lifecycle, shell } from '../shell.ts';
import { openChatWindow } from '../windows/chat-window.ts';
import { navigateMainWindow } from '../windows/navigation.ts';
import { addNotice, payloadOf } from './tray-cards.ts';
import { createTray } from './tray-icon.ts';
import { createTrayPopup } from './tray-popup.ts';

export function registerTray(): void {
  lifecycle.once('ready', () => {
    let cards: TrayCard[] = [];
    let friendRequests = 0;
    /** The number of unread direct messages. */
    let unread = 0;
    const icon = createTray({ click: rest, pointerEnter: hover });
    let restLater = false;
    const popup = createTrayPopup(icon.bounds, () => restLater && rest());

    function tell(nextCards: TrayCard[], nextRequests = friendRequests): void {
      cards = nextCards;
      friendRequests = nextRequests;
      popup.update(cards.length > 0 || friendRequests > 0 ? payloadOf(cards, friendRequests) : undefined);
    }

    /** The pop-up may have been closed while its cards stayed. */
    function hover(): void {
      if (!shell.windows.TrayNotificationPopup) tell(cards);
      popup.hover();
    }

    function reset(): void {
      unread = 0;
      icon.flash(false);
      tell([], 0);
      popup.close();
    }

    /** Called when the user returns to the main window, which shows channel messages itself. */
    function rest(): void {
      // A click on the icon or a card also gets here; keep the other cards available until the pointer leaves.
      restLater = popup.hovering;
      if (restLater) return;
      icon.flash(false);
      cards = cards.filter(({ targetType }) => targetType !== 'channel');
      popup.close();
    }

    function forgetFriendRequests(): void {
      tell(cards, 0);
      if (unread === 0) icon.flash(false);
    }

    if (!shell.isWindows) return;
    const { notification, tray } = IpcChannels;
    listen(notification.NEW_MESSAGE, (_event, notice) => tell(addNotice(cards, notice)));
    listen(notification.FRIEND_REQUEST, () => {
      tell(cards, friendRequests + 1);
      icon.flash(true);
    });
    listen(notification.FRIEND_REQUESTS_HANDLED, forgetFriendRequests);
    listen(notification.UNREAD_COUNT, (_event, count) => {
      unread = count;
      if (unread > 0 || friendRequests > 0) {
        icon.flash(true);
        return;
      }
      // The count covers direct messages only, but is also sent after each channel message.
      const ofChannels = cards.filter(({ targetType }) => targetType === 'channel');
      if (ofChannels.length === 0) return reset();
      icon.flash(false);
      tell(ofChannels);
    });

    // Resend: updates sent while the page was loading were dropped.
    listen(tray.READY, () => tell(cards));
    listen(tray.CARD_CLICK, (_event, key) => {
      const card = cards.find((one) => one.key === key);
      if (!card) return;
      tell(cards.filter((one) => one !== card));
      if (card.targetUrl) navigateMainWindow(card.targetUrl, 'tray:card-click');
      else if (card.targetType !== 'channel' && card.userID) openChatWindow(card.userID);
    });
    listen(tray.FRIEND_REQUEST_CLICK, () => {
      forgetFriendRequests();
      openChatWindow();
    });
    listen(tray.DISMISS_ALL, reset);
    lifecycle.on('main-focused', rest);
    lifecycle.on('signed-out', reset);
  });
}
