import { pageUrl, pathParts, type Router } from '../kit/router.ts';
import { desktop } from '../service/desktop.ts';
import { routeClass } from './route-class.ts';

/**
 * Goes where the desktop process wants the main window to go. It says so as soon as the window has loaded, which can be
 * before the first page is there.
 */
export function followNavigation(opening: Promise<Router>): void {
  let wanted: string | undefined;
  desktop.appNavigation?.onNavigate(async (route) => {
    const address = route.startsWith('/') ? route : `/${route}`;
    // Links come from anywhere. The pages of the other windows have no way back.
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
