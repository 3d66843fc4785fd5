import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { BrowserWindow } from 'electron';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import * as electron from '../standins/electron/electron.ts';
import { keepWindow, lifecycle, shell } from '../web/main/shell.ts';
import { registerWebActivity } from '../web/main/windows/web-activity.ts';

const silent = { resolve: () => {} };
/** The cookies that the site received with its last page. */
let cookies: string | undefined;
const site = createServer((request, response) => {
  if (request.url === '/silent') return void silent.resolve();
  if (request.url === '/broken') return void response.destroy();
  response.setHeader('content-security-policy', "default-src 'none'");
  response.setHeader('content-type', 'text/html');
  cookies = request.headers.cookie;
  response.setHeader('set-cookie', 'user=1');
  response.end(
    `<title>${request.url}</title><a href="/next" target="_blank">next</a> <a href="mailto:a@b.example">mail</a>`,
  );
});
let main: electron.BrowserWindow;
async function openMainWindow() {
  const window = keepWindow('MainWindow', new BrowserWindow({ width: 1240, height: 720 }));
  await window.loadURL('app://./discover');
  return window as unknown as electron.BrowserWindow;
}
const open = (address: unknown) => main.webContents.hear('web-activity:open', address);
const activity = () => shell.windows.WebActivityWindow as unknown as electron.BrowserWindow;

beforeAll(async () => {
  for (const level of ['log', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  await new Promise<void>((resolve) => site.listen(0, '127.0.0.1', resolve));
  electron.standin.settings.serve = async () => new Response('<title>Zovo</title>');
  new BrowserWindow({ show: false }); // without a window the application quits
  main = await openMainWindow();
  registerWebActivity();
});
afterAll(async () => {
  await electron.standin.close();
  site.close();
});

test.each(['/silent', '/broken'])('a site that is %s can be closed', async (path) => {
  const failures = vi.spyOn(console, 'error').mockReturnValue();
  const asked = new Promise<void>((resolve) => Object.assign(silent, { resolve }));
  open(`http://127.0.0.1:${(site.address() as AddressInfo).port}${path}`);
  const window = activity();
  const page = await electron.standin.page(window);
  if (path === '/silent') await asked;
  else await expect.poll(() => failures.mock.calls.flat()).toContain('[WebActivity] 活动页面加载失败:');
  // Click by coordinates: Playwright resolves no locator while a navigation is pending.
  const pressClose = () => page.mouse.click(1240 - 46, 46).catch(() => {});
  await expect.poll(() => pressClose().then(() => window.isDestroyed())).toBe(true);
  failures.mockRestore();
});

test('an outside page stays in its window over the main one, and can be closed', async () => {
  open('file:///etc/passwd');
  expect(activity()).toBeUndefined();
  open(` http://127.0.0.1:${(site.address() as AddressInfo).port}/first `);
  const window = activity();
  const page = await electron.standin.page(window);
  await page.getByText('mail').click();
  await page.getByText('next').click();
  await expect.poll(() => page.title()).toBe('/next');
  expect(await window.webContents.session.ask('media')).toBe(false);
  expect(electron.standin.calls).not.toContainEqual(expect.arrayContaining(['shell.openExternal']));

  const moved = { x: 40, y: 30, width: 1240, height: 800 };
  main.setBounds(moved);
  expect(window.getBounds()).toEqual(moved);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.poll(() => window.isDestroyed()).toBe(true);

  open('http://127.0.0.1/');
  expect(activity().getBounds()).toEqual(moved);
  main.destroy();
  expect(activity()).toBeUndefined();
});

test('the next user finds nothing of what a site has stored', async () => {
  const visit = async () => {
    main = await openMainWindow();
    open(`http://127.0.0.1:${(site.address() as AddressInfo).port}/first`);
    await (await electron.standin.page(activity())).getByText('mail').waitFor();
  };
  await visit();
  expect(cookies).toBe('user=1');
  main.destroy();
  lifecycle.emit('main-closed');
  await visit();
  expect(cookies).toBeUndefined();
});
