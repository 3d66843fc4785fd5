import { SMALL_WINDOW_ROUTES } from '../../bridge/window-routes.ts';

/** The main window's first page, and the fallback for unknown routes. */
export const HOME = '/discover';

/** Routes rendered without a session or providers. */
const BARE_ROUTES = new Set([
  ...SMALL_WINDOW_ROUTES,
  '/gallery',
  '/gallery/people',
  '/gallery/messages',
  '/gallery/composer',
]);

/** Routes rendered without the title bar and the guild rail. */
const SHELL_FREE_ROUTES = new Set([
  ...BARE_ROUTES,
  '/login',
  '/cdk',
  '/i/[code]',
  '/terms',
  '/privacy',
  '/tray-notification-preview',
]);

/** The layout around a page; "shell" is the full main window. */
type RouteClass = 'bare' | 'chat' | 'shell-free' | 'shell';

export function routeClass(pattern: string): RouteClass {
  if (BARE_ROUTES.has(pattern)) return 'bare';
  if (pattern === '/chat') return 'chat';
  return SHELL_FREE_ROUTES.has(pattern) ? 'shell-free' : 'shell';
}

/** Whether the window starts on a shell route; usable before the router is ready. */
export const beginsInShell = (): boolean => routeClass(location.pathname.replace(/^\/i\/.+/, '/i/[code]')) === 'shell';
