/*
 * Maps the client's URL patterns to the loaders of their pages, in the table that the entry bundle
 * passes to the router. Most loaders are wrapped so that the providers' chunk arrives with the
 * page; the login and the small utility pages go without it. The login is imported statically, so
 * whatever it imports adds to the entry bundle. The patterns must match the strings in
 * route-class.ts, where a pattern missing from its sets gets the full shell.
 */
import type { RouteEntry } from '../kit/router.ts';
import { AppProviders } from './lazy-providers.ts';
import LoginPage from './login/login-page.tsx';

/**
 * Taken from RouteEntry, so a wrapped loader still has the type that the table expects.
 */
type Load = RouteEntry['load'];

/** Loads the providers' chunk together with the page. */
const withProviders =
  (load: Load): Load =>
  async () => {
    // Both requests start together, so chunks taking 200 ms and 300 ms cost about 300 ms, not 500.
    // If either fails, the whole load rejects. The providers' result is dropped, as the router
    // needs only the page.
    const [page] = await Promise.all([load(), AppProviders.load()]);
    return page;
  };

/**
 * One loader serves a guild's address with or without a channel. Nothing is fetched here: the
 * import runs when the loader is called.
 */
const channels = withProviders(() => import('../guilds/page/channel-page.tsx'));
/**
 * Shared by /terms and /privacy.
 */
const legal = withProviders(() => import('./legal-page.tsx'));

/** The component galleries; left out of production builds. */
const gallery: RouteEntry[] =
  import.meta.env.DEV || import.meta.env.MODE === 'standins'
    ? [
        { pattern: '/gallery', load: () => import('./gallery/gallery.tsx') },
        { pattern: '/gallery/people', load: () => import('./gallery/people-gallery.tsx') },
        { pattern: '/gallery/messages', load: () => import('./gallery/messages-gallery.tsx') },
        { pattern: '/gallery/composer', load: () => import('./gallery/composer-gallery.tsx') },
      ]
    : [];

/** Every page of the client. All are loaded lazily except the login, which is shown first. */
export const routes: readonly RouteEntry[] = [
  { pattern: '/login', load: async () => ({ default: LoginPage }) },
  { pattern: '/discover', load: withProviders(() => import('../discover/discover-page.tsx')) },
  { pattern: '/home', load: withProviders(() => import('../discover/home/home-page.tsx')) },
  { pattern: '/accelerator', load: withProviders(() => import('../accelerator/accelerator-page.tsx')) },
  { pattern: '/channels/[guildId]', load: channels },
  { pattern: '/channels/[guildId]/[channelId]', load: channels },
  { pattern: '/order-voice', load: withProviders(() => import('../marketplace/order-voice/order-voice-room.tsx')) },
  { pattern: '/service-order', load: withProviders(() => import('../marketplace/orders/service-order-page.tsx')) },
  { pattern: '/chat', load: withProviders(() => import('../messaging/conversations/chat-page.tsx')) },
  { pattern: '/i/[code]', load: withProviders(() => import('./invite-page.tsx')) },
  { pattern: '/cdk', load: withProviders(() => import('../accelerator/cdk/cdk-page.tsx')) },
  { pattern: '/terms', load: legal },
  { pattern: '/privacy', load: legal },
  { pattern: '/tray-notification', load: () => import('./tray-notification/tray-notification-page.tsx') },
  { pattern: '/tray-notification-preview', load: withProviders(() => import('./tray-notification/preview-page.tsx')) },
  { pattern: '/voice-overlay', load: () => import('./voice-overlay/voice-overlay-page.tsx') },
  { pattern: '/updater', load: () => import('./updater/updater-page.tsx') },
  ...gallery,
];
