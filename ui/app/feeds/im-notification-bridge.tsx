import { useEffect } from 'react';
import { imSession, useIM } from '../../messaging/session/im.ts';
import { desktop } from '../../service/desktop.ts';
import { loadChannelContexts } from './channel-contexts.ts';
import { startNotificationFeed } from './notification-feed.ts';

/** Keeps the chat connected, and forwards new messages and counts to the tray and the title bar. Renders nothing. */
export function IMNotificationBridge() {
  useIM();
  useEffect(() => startNotificationFeed({ session: imSession, tray: desktop.notification, loadChannelContexts }), []);
  return null;
}
