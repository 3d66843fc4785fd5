import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { pathToFileURL } from 'node:url';
import type { Page } from 'playwright-core';
import { localSettings } from '../../bridge/settings.ts';
import type * as Electron from '../../standins/electron/electron.ts';
import { removeFolder } from '../../standins/electron/remove-folder.ts';
import { type Service, startService } from '../../standins/service/service.ts';
import { buildProductionIfChanged, PRODUCTION } from '../builds.ts';

interface OpenedWindow {
  page: Page;
  /** Sends the page an IPC event in place of the main process. */
  send(event: { name: string }, payload: unknown): void;
}

export interface Application {
  service: Service;
  /** The page of the window that shows this route, once the window is visible. */
  visiblePage(route: string): Promise<Page>;
  /** Signs in through the login form, and returns the main window's page. */
  signIn(account: { phone: string; password: string }): Promise<Page>;
  /** Opens an extra window on this route, for a page that the main process rarely shows. */
  openWindow(route: string, size: { width: number; height: number }): Promise<OpenedWindow>;
  close(): Promise<void>;
}

const built = (file: string) => import(pathToFileURL(file).href);

/**
 * Starts the built application on its stand-ins, as on a first launch. With `production` its pages hold the real SDKs,
 * which reach no cloud: headless windows block every outside host.
 */
export async function startApplication({ production = false } = {}): Promise<Application> {
  if (production) {
    await buildProductionIfChanged();
    process.env.STANDIN_VISIBLE = '0';
  }
  const service = await startService();
  const userData = mkdtempSync(join(tmpdir(), 'bench-'));
  Object.assign(process.env, localSettings(service.url), { STANDIN_USER_DATA: userData });

  await built('dist-standins/register.js');
  const { app, BrowserWindow, standin } = (await built('dist-standins/electron.js')) as typeof Electron;
  if (production) app.getAppPath = () => resolve(PRODUCTION);
  await built('dist/main.js');
  const visiblePage = async (route: string) => {
    for (;;) {
      for (const window of BrowserWindow.getAllWindows()) {
        if (!window.isVisible()) continue;
        const page = await standin.page(window);
        if (new URL(page.url()).pathname === route) return page;
      }
      await sleep(5);
    }
  };
  return {
    service,
    visiblePage,
    async signIn({ phone, password }) {
      const login = await visiblePage('/login');
      await login.getByRole('tab', { name: '账号登录' }).click();
      await login.getByLabel('手机号码').fill(phone);
      await login.getByLabel('密码').fill(password);
      await login.getByRole('button', { name: '登录', exact: true }).click({ noWaitAfter: true });
      return visiblePage('/discover');
    },
    async openWindow(route, size) {
      const window = new BrowserWindow({ ...size, webPreferences: { preload: resolve('dist/preload.cjs') } });
      await window.loadURL(`app://.${route}`);
      const page = await standin.page(window);
      await page.waitForLoadState('networkidle');
      return { page, send: ({ name }, payload) => window.webContents.send(name, payload) };
    },
    async close() {
      // Quitting would exit this process before it has reported its figures.
      app.removeAllListeners('quit');
      await standin.close();
      await removeFolder(userData);
    },
  };
}

/**
 * Returns a function that reads the seconds of processor time that the page's main thread has used so far. Workers,
 * audio, compositing and painting have threads of their own.
 */
export async function watchProcessor(page: Page): Promise<() => Promise<number>> {
  const cdp = await page.context().newCDPSession(page);
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    const { metrics } = await cdp.send('Performance.getMetrics');
    const time = (name: string) => metrics.find((metric) => metric.name === name)?.value ?? Number.NaN;
    // Exclude DevTools commands, through which Playwright delivers the IPC messages.
    return time('TaskDuration') - time('DevToolsCommandDuration');
  };
}
