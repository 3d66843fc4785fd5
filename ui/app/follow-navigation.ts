import { pageUrl, pathParts, type Router } from '../kit/router.ts';
import { desktop } from '../service/desktop.ts';
import { routeClass } from './route-class.ts';

/**
 * Follows the main process's navigation requests. One can arrive as soon as the window has loaded, before the router is
 * ready.
 */
export function followNavigation(opening: Promise<Router>): void {
  let wanted: string | undefined;
  desktop.appNavigation?.onNavigate(async (route) => {
    const address = route.startsWith('/') ? route : `/${route}`;
    // Links are untrusted, and the pages of other windows have no way back.
    const pageClass = routeClass(`/${pathParts(pageUrl(address)?.pathname ?? '').join('/')}`);
    if (pageClass === 'bare' || pageClass === 'chat') return;
    wanted = address;
    console.info('[AppNavigation] 主窗口跳转:', wanted);
    // Another window may have joined that guild by an invite.
    if (wanted.startsWith('/channels/')) {
      void import('../service/guild/guild-queries.ts').then(({ refreshMembership }) => refreshMembership());
    }
    void (await opening).push(wanted);
  });
  void opening.then((router) =>
    router.onFailed((address, error) => {
      if (address === wanted) console.error('[AppNavigation] 主窗口跳转失败:', address, error);
    }),
  );
}
