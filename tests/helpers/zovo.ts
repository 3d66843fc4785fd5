// Starts the whole application on its stand-ins, once per test file.
import type { Page } from 'playwright-core';
import { vi } from 'vitest';
import { localSettings } from '../../bridge/settings.ts';
import { ORIGIN, openPage } from '../../standins/electron/browser.ts';
import { type BrowserWindow, standin } from '../../standins/electron/electron.ts';
import { accounts } from '../../standins/service/seed/people.ts';
import { type Service, startService } from '../../standins/service/service.ts';
import type { User } from '../../standins/service/world.ts';
import { type Platform, startDesktopShell } from '../../web/main/desktop.ts';
import { shell, type WindowKind } from '../../web/main/shell.ts';

export interface Zovo {
  service: Service;
  /** Waits for the window of that kind. */
  window(kind: WindowKind): Promise<BrowserWindow>;
  /** The window's Playwright page. */
  page(kind: WindowKind): Promise<Page>;
  /** Signs in from the login window and returns the main window's page. */
  signIn(account?: { phone: string; password: string }): Promise<Page>;
  /** Opens a page as another user, in a plain browser. */
  openAs(user: User, path: string): Promise<Page>;
  close(): Promise<void>;
}

/** Without the microphone permission, the headless shell's WebRTC hides the loopback address and calls don't connect. */
async function allowCalls(page: Page): Promise<Page> {
  await page.context().grantPermissions(['microphone'], { origin: ORIGIN });
  return page;
}

/**
 * `const zovo = await startZovo(); afterAll(zovo.close); const page = await zovo.signIn();` A service passed in by the
 * caller is not stopped by `close`.
 */
export async function startZovo(platform: Partial<Platform> = {}, given?: Service): Promise<Zovo> {
  const service = given ?? (await startService());
  Object.assign(process.env, localSettings(service.url));
  startDesktopShell({ isWindows: false, isMac: false, ...platform });

  const window = async (kind: WindowKind) => {
    await vi.waitUntil(() => shell.windows[kind], { timeout: 20_000, interval: 20 });
    return shell.windows[kind] as unknown as BrowserWindow;
  };
  const page = async (kind: WindowKind) => allowCalls(await standin.page(await window(kind)));

  return {
    service,
    window,
    page,
    async signIn(account = accounts[0]) {
      const login = await page('LoginWindow');
      await login.waitForFunction('globalThis.auth !== undefined && document.readyState === "complete"');
      const answer = await fetch(`${service.url}/api/auth/password/login`, {
        method: 'POST',
        headers: { 'content-type': 'application/json' },
        body: JSON.stringify(account),
      });
      const { access_token, refresh_token } = (await answer.json()).data;
      const tokens = { access_token, refresh_token, auto_login: false };
      // Deferred: the call closes the page, so `evaluate` would never return.
      await login.evaluate(`void setTimeout(() => auth.loginSuccess(${JSON.stringify(tokens)}))`);
      return page('MainWindow');
    },
    async openAs(user, path) {
      const other = await allowCalls(await openPage(user.nickname));
      await other.setViewportSize({ width: 1240, height: 925 });
      const { access_token } = service.world.sessions.start(user);
      await other.addInitScript((stored) => localStorage.setItem('zovo_access_token', stored), access_token);
      await other.goto(ORIGIN + path);
      return other;
    },
    async close() {
      await standin.close();
      if (!given) await service.close();
    },
  };
}
