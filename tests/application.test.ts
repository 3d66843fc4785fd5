import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { openPage } from '../standins/electron/browser.ts';
import { app, BrowserWindow, ipcMain, standin } from '../standins/electron/electron.ts';
import { builtFile } from '../web/main/shell.ts';
import { startZovo, type Zovo } from './helpers/zovo.ts';

let zovo: Zovo;
beforeAll(async () => {
  zovo = await startZovo();
});
afterAll(() => zovo.close());

test('the login window appears after the splash, and is replaced by the main window', async () => {
  const splash = await zovo.window('StartupSplash');
  const login = await zovo.window('LoginWindow');
  // Wait for the splash first: on a busy machine the browser can take longer to start than a poll waits.
  const shown = await new Promise<number>((resolve) => splash.once('show', () => resolve(Date.now())));
  await expect.poll(() => login.isVisible()).toBe(true);
  expect(Date.now() - shown).toBeGreaterThanOrEqual(2200);
  expect(splash.isDestroyed()).toBe(true);

  const signingIn = zovo.signIn();
  const main = await zovo.window('MainWindow');
  expect(main.webContents.isLoading()).toBe(true);
  app.emit('second-instance', {}, ['zovo', 'zovo://discover?from=link']);
  const page = await signingIn;
  await expect.poll(() => main.isVisible()).toBe(true);
  expect(login.isDestroyed()).toBe(true);
  await expect.poll(() => page.url()).toMatch(/\/discover\?from=link$/);
  expect(main.getBounds()).toEqual({ x: 340, y: 58, width: 1240, height: 925 });
});

test('external links open in the system browser, never in an application window', async () => {
  const page = await zovo.page('MainWindow');
  const before = page.url();
  const outside = `${zovo.service.url}/outside`;
  await page.evaluate(`location.href = '${outside}'`);
  await page.evaluate(`open('${outside}?window')`);
  await page.evaluate(`document.body.insertAdjacentHTML('beforeend', '<a id=mail href="mailto:a@b.example">@</a>')`);
  await page.evaluate('mail.click()');
  const opened = () =>
    standin.calls
      .filter(([name]) => name === 'shell.openExternal')
      .map(([, url]) => url)
      .sort();
  await expect.poll(opened).toEqual([outside, `${outside}?window`, 'mailto:a@b.example']);
  expect(page.url()).toBe(before);
});

test('a window that closes while it still opens is gone', async () => {
  // In a partition of its own: the application opens more windows by itself.
  const other = await openPage('other');
  other.context().once('page', (page) => {
    const resize = page.setViewportSize.bind(page);
    page.setViewportSize = (size) => page.close().then(() => resize(size));
  });
  const window = new BrowserWindow({ webPreferences: { partition: 'other' } });
  await expect.poll(() => window.isDestroyed()).toBe(true);
});

test('a closed window is no longer heard', async () => {
  const window = new BrowserWindow({ webPreferences: { preload: builtFile('preload.cjs') } });
  await window.loadURL('app://./updater');
  const page = await standin.page(window);
  vi.spyOn(page, 'close').mockResolvedValue(); // on a busy machine it takes long enough for a last message
  window.destroy();
  const heard = vi.fn();
  ipcMain.on('auth:logout', heard);
  await page.evaluate('auth.logout(); auth.consumePendingTokens()');
  expect(heard).not.toHaveBeenCalled();
});

test('closing the main window hides it or asks for confirmation, and quitting signs out', async () => {
  const main = await zovo.window('MainWindow');
  const page = await zovo.page('MainWindow');
  await page.evaluate('system.set({ minimizeToTray: true })');
  main.close();
  expect(main.isVisible()).toBe(false);
  app.emit('second-instance', {}, ['zovo']);
  expect(main.isVisible()).toBe(true);

  await page.evaluate('system.set({ minimizeToTray: false })');
  await page.evaluate('windowControl.onCloseRequested(() => windowControl.quit())');
  await page.waitForFunction('localStorage.zovo_access_token'); // the page stores the token once it has started
  const token = await page.evaluate('localStorage.zovo_access_token');
  expect(zovo.service.world.sessions.userOf(String(token))).toBeDefined();
  main.close();
  expect(await app.exited).toBe(0);
  expect(zovo.service.world.sessions.userOf(String(token))).toBeUndefined();
});
