// Signed-in pages in a headless browser, for `npm run shot` and for walks run with `npm run script FILE`:
//
//     const preview = await openPreview();
//     const page = await preview.open('/home', { as: '橘子汽水' });
//     await preview.shot(page, 'shots/home.png');
//     await preview.close();
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page, Request } from 'playwright-core';
import { accounts } from '../standins/service/seed/people.ts';
import { launchBrowser } from './launch-browser.ts';
import { type DevAddresses, runningDevServer, startDevServer } from './servers/dev-server.ts';

interface OpenOptions {
  /** The nickname, id or phone of any user of the stand-in service; null stays signed out. */
  as?: string | null;
  size?: { width: number; height: number };
  scale?: number;
  /** Runs before the page loads: the place for `page.route` and `page.addInitScript`. */
  before?(page: Page): unknown;
}

interface Preview extends DevAddresses {
  /** Opens a page with its own storage, and waits until it is idle. Its errors are printed. */
  open(route: string, options?: OpenOptions): Promise<Page>;
  /** Waits until the page's network is idle. */
  settle(page: Page): Promise<void>;
  shot(page: Page, file: string): Promise<void>;
  /** Posts to the service and returns the response's data: `post('/standin/…', { … })`. */
  post<Data = unknown>(path: string, body?: object): Promise<Data>;
  close(): Promise<void>;
}

const QUIET_MS = 400;
const PATIENCE_MS = 30_000;

export function printErrors(page: Page): void {
  page.on('pageerror', (error) => console.error(`page error: ${error.stack ?? error}`));
  page.on('console', (message) => {
    const isReported = message.type() === 'error' && !message.text().startsWith('Failed to load resource');
    if (isReported) console.error(`console.error: ${message.text().slice(0, 1000)}`);
  });
  page.on('response', (response) => {
    if (response.status() >= 400)
      console.error(`${response.status()} ${response.request().method()} ${response.url()}`);
  });
}

/** Returns a function that waits until the page has had no request in flight for a while. */
export function watchRequests(page: Page): () => Promise<void> {
  const open = new Map<Request, number>();
  let last = 0;
  const end = (request: Request) => {
    if (open.delete(request)) last = Date.now();
  };
  page.on('request', (request) => {
    if (request.isNavigationRequest() && request.frame() === page.mainFrame()) open.clear();
    // Wait long for scripts, briefly for other requests (they may be held back), and not at all for media.
    if (request.resourceType() !== 'media') {
      open.set(request, Date.now() + (request.resourceType() === 'script' ? PATIENCE_MS : 3000));
    }
  });
  page.on('requestfinished', end).on('requestfailed', end);
  return async () => {
    last = Date.now();
    const deadline = last + PATIENCE_MS;
    const isBusy = (now: number) => now - last < QUIET_MS || [...open.values()].some((until) => until > now);
    while (Date.now() < deadline && isBusy(Date.now())) await sleep(25);
  };
}

export async function openPreview(): Promise<Preview> {
  const running = runningDevServer();
  const [server, browser] = await Promise.all([
    running ? { ...running, close: async () => {} } : startDevServer({ watches: false }),
    launchBrowser(),
  ]);
  const waits = new WeakMap<Page, () => Promise<void>>();
  const settle = async (page: Page) => waits.get(page)?.();

  const post = async <Data>(path: string, body = {}): Promise<Data> => {
    const answer = await fetch(server.service + path, { method: 'POST', body: JSON.stringify(body) });
    const { code, message, data } = await answer.json();
    if (code !== 0) throw new Error(`${path}: ${message}`);
    return data;
  };

  const storageOf = async (who: string) => {
    const tokens = await post<{ access_token: string; refresh_token: string }>('/standin/sessions', { who });
    const localStorage = [
      { name: 'zovo_access_token', value: tokens.access_token },
      { name: 'zovo_refresh_token', value: tokens.refresh_token },
      { name: 'zovo_auto_login', value: '1' },
      // Dismiss the download banner, which the desktop client doesn't show and which would shift the page.
      { name: 'zovo:client-download-banner-dismissed-until', value: String(Number.MAX_SAFE_INTEGER) },
    ];
    return { cookies: [], origins: [{ origin: server.pages, localStorage }] };
  };

  return {
    pages: server.pages,
    service: server.service,
    post,
    settle,
    async open(route, { as = accounts[0].nickname, size = { width: 1240, height: 925 }, scale = 1, before } = {}) {
      const context = await browser.newContext({
        viewport: size,
        deviceScaleFactor: scale,
        locale: 'zh-CN',
        permissions: ['microphone', 'clipboard-read', 'clipboard-write'],
        storageState: as ? await storageOf(as) : undefined,
      });
      context.setDefaultTimeout(15_000);
      const page = await context.newPage();
      printErrors(page);
      waits.set(page, watchRequests(page));
      await before?.(page);
      await page.goto(server.pages + route, { timeout: 2 * PATIENCE_MS });
      await settle(page);
      return page;
    },
    async shot(page, path) {
      await settle(page);
      await page.screenshot({ path, animations: 'disabled' });
    },
    close: async () => void (await Promise.all([browser.close(), server.close()])),
  };
}
