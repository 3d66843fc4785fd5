/** Typed window events between unrelated components of one page. */
import { useEffect, useEffectEvent } from 'react';
import type { CompanionPresenceState } from '../companion/companion.ts';
import type { GuildNotificationSettings } from '../guild/guild-notifications.ts';
import type { VoiceOverlayPrefs } from '../preferences/voice-overlay-prefs.ts';

interface WindowEvents {
  /** This window has removed the stored tokens. Other windows get a `storage` event. */
  'session:ended': undefined;
  /** The total number of unread messages. */
  'im:unread-count-updated': number;
  /** The number of pending friend requests. */
  'im:friend-request-count-updated': number;
  /** The chat connection: 1 connecting, 2 connected, 3 disconnected. */
  'im:net-state-change': number;
  /** Requests a direct chat with that user, where there is no chat window. */
  'chat:open-with-user': string;
  /** The origin of the direct chat between these two users was set. */
  'chat:direct-message-origin-updated': { viewerUserId: string; targetUserId: string };
  /** A guild's settings have been saved. */
  'guild-notification-settings-updated': GuildNotificationSettings;
  'zovo:voice-overlay-prefs-changed': VoiceOverlayPrefs;
  /** A daily task's reward was claimed; the coordinates are the centre of the pressed button. */
  'zovo:energy-claimed': { reward: number; startX: number; startY: number };
  /** The service accepted a companion's new presence. */
  'companion-presence-intent': { state?: CompanionPresenceState; online?: boolean };
}

type CustomEvents = { [Name in keyof WindowEvents]: CustomEvent<WindowEvents[Name] | undefined> };

declare global {
  interface WindowEventMap extends CustomEvents {}
}

export function tellWindow<Name extends keyof WindowEvents>(name: Name, detail: WindowEvents[Name]): void {
  dispatchEvent(new CustomEvent(name, { detail }));
}

/** `useWindowEvent('im:unread-count-updated', (unread = 0) => setUnread(unread));` */
export function useWindowEvent<Name extends keyof WindowEvents>(
  name: Name,
  listener: (detail: WindowEvents[Name] | undefined) => void,
): void {
  const heard = useEffectEvent((event: Event) => listener((event as CustomEvents[Name]).detail));
  useEffect(() => {
    addEventListener(name, heard);
    return () => removeEventListener(name, heard);
  }, [name]);
}
