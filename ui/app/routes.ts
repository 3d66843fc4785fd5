import type { RouteEntry } from '../kit/router.ts';

const plain = () => import('./plain-page.tsx');
const channels = () => import('../guilds/channel-page.tsx');
const legal = () => import('./legal-page.tsx');

/** The page at "/discover", where the main window begins and ends up when an address leads nowhere. */
export const HOME = '/discover';

/** The drawn parts at one look; no shipped bundle holds them. */
const gallery: RouteEntry[] =
  import.meta.env.DEV || import.meta.env.MODE === 'standins'
    ? [
        { pattern: '/gallery', load: () => import('../kit/gallery.tsx') },
        { pattern: '/gallery/people', load: () => import('./people-gallery.tsx') },
        { pattern: '/gallery/messages', load: () => import('./messages-gallery.tsx') },
        { pattern: '/gallery/composer', load: () => import('./composer-gallery.tsx') },
      ]
    : [];

/** Every page of the client; its code is loaded when it is first opened. */
export const routes: readonly RouteEntry[] = [
  { pattern: '/login', load: () => import('./login/login-page.tsx') },
  { pattern: '/discover', load: plain },
  { pattern: '/home', load: plain },
  { pattern: '/accelerator', load: plain },
  { pattern: '/channels/[guildId]', load: channels },
  { pattern: '/channels/[guildId]/[channelId]', load: channels },
  { pattern: '/order-voice', load: plain },
  { pattern: '/service-order', load: plain },
  { pattern: '/chat', load: () => import('../messaging/conversations/chat-page.tsx') },
  { pattern: '/i/[code]', load: () => import('./invite-page.tsx') },
  { pattern: '/cdk', load: plain },
  { pattern: '/terms', load: legal },
  { pattern: '/privacy', load: legal },
  { pattern: '/tray-notification', load: () => import('./tray-notification/tray-notification-page.tsx') },
  { pattern: '/tray-notification-preview', load: () => import('./tray-notification/preview-page.tsx') },
  { pattern: '/voice-overlay', load: () => import('./voice-overlay/voice-overlay-page.tsx') },
  { pattern: '/updater', load: () => import('./updater/updater-page.tsx') },
  ...gallery,
];
