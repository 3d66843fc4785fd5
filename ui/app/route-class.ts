import { SMALL_WINDOW_ROUTES } from '../../bridge/window-routes.ts';

/** The page at "/discover", where the main window begins and ends up when an address leads nowhere. */
export const HOME = '/discover';

/** The pages of windows that draw nothing but their page: no session, no providers. */
const BARE_ROUTES = new Set([
  ...SMALL_WINDOW_ROUTES,
  '/gallery',
  '/gallery/people',
  '/gallery/messages',
  '/gallery/composer',
]);

/** The pages that stand without title bar and guild rail. */
const SHELL_FREE_ROUTES = new Set([
  ...BARE_ROUTES,
  '/login',
  '/cdk',
  '/i/[code]',
  '/terms',
  '/privacy',
  '/tray-notification-preview',
]);

/** What a page is surrounded by; "shell" is the main window with all of it. */
type RouteClass = 'bare' | 'chat' | 'shell-free' | 'shell';

export function routeClass(pattern: string): RouteClass {
  if (BARE_ROUTES.has(pattern)) return 'bare';
  if (pattern === '/chat') return 'chat';
  return SHELL_FREE_ROUTES.has(pattern) ? 'shell-free' : 'shell';
}

/** Whether this is the main window, before its router has read the address. */
export const beginsInShell = (): boolean => routeClass(location.pathname.replace(/^\/i\/.+/, '/i/[code]')) === 'shell';
