/** What distant parts of one page tell each other. */
import { useEffect, useEffectEvent } from 'react';
import type { CompanionPresenceState } from '../companion/companion.ts';
import type { GuildNotificationSettings } from '../guild/guild-notifications.ts';
import type { VoiceOverlayPrefs } from '../preferences/voice-overlay-prefs.ts';

interface WindowEvents {
  /** Unread messages in all. */
  'im:unread-count-updated': number;
  /** Friend requests that wait for an answer. */
  'im:friend-request-count-updated': number;
  /** The messaging cloud: 1 connecting, 2 connected, 3 disconnected. */
  'im:net-state-change': number;
  /** A direct chat with that user is wanted, on a page without a chat window. */
  'chat:open-with-user': string;
  /** Where the direct chat of these two began has been set. */
  'chat:direct-message-origin-updated': { viewerUserId: string; targetUserId: string };
  /** A guild's settings have been saved. */
  'guild-notification-settings-updated': GuildNotificationSettings;
  'zovo:voice-overlay-prefs-changed': VoiceOverlayPrefs;
  /** A daily task's reward has been claimed, by the button with this centre. */
  'zovo:energy-claimed': { reward: number; startX: number; startY: number };
  /** The service has taken a companion's new presence. */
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
