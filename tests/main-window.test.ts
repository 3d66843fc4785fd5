import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { SMS_CODE } from '../standins/service/groups/sign-in.ts';
import { accounts } from '../standins/service/seed/people.ts';
import { startZovo, type Zovo } from './helpers/zovo.ts';

let zovo: Zovo;
let page: Page;
beforeAll(async () => {
  zovo = await startZovo();
});
afterAll(() => zovo.close());

test('Enter or a click on a login tab focuses the first empty field, the arrow keys stay on the tabs', async () => {
  const login = await zovo.page('LoginWindow');
  const focused = () => login.evaluate('document.activeElement.placeholder ?? document.activeElement.textContent');
  await login.getByRole('tab', { name: '验证码登录' }).focus();
  await login.keyboard.press('ArrowRight');
  expect(await focused()).toBe('账号登录');
  await login.keyboard.press('Enter');
  expect(await focused()).toBe('请输入手机号码');
  await login.keyboard.type('1');
  await login.getByRole('tab', { name: '验证码登录' }).click();
  expect(await focused()).toBe('请输入验证码');
});

test('a password reset shows its success over an older error, and asks for the new password', async () => {
  const { phone, password } = accounts[0];
  const login = await zovo.page('LoginWindow');
  await login.getByRole('tab', { name: '账号登录' }).click();
  await login.getByText('忘记密码').click();
  await login.getByLabel('手机号码').fill(phone);
  await login.getByText('获取验证码').click();
  await login.getByText(/^\d+s$/).waitFor();
  await login.getByPlaceholder('请输入验证码').fill(SMS_CODE);
  await login.getByLabel('新密码').fill(password);
  await login.keyboard.press('Enter');
  await login.getByText('请完整填写重置信息').waitFor();
  await login.getByLabel('确认密码').fill(password);
  await login.keyboard.press('Enter');
  await login.locator('[autocomplete=current-password]:focus').waitFor();
  await login.getByText('密码已重置，请使用新密码登录').waitFor({ timeout: 1000 });
});

test('the content security policy allows the WeChat script and no other', async () => {
  const login = await zovo.page('LoginWindow');
  await login.getByText('使用微信登录').click();
  await login.frameLocator('iframe').getByText('扫码：已绑定的微信').waitFor();
  await expect(login.addScriptTag({ content: 'globalThis.injected = true' })).rejects.toThrow(
    'Content Security Policy',
  );
  await expect(login.addScriptTag({ url: `${zovo.service.url}/other.js` })).rejects.toThrow();
  expect(await login.evaluate('globalThis.injected')).toBeUndefined();
});

test('a failed user request at start-up is retried without an error toast', async () => {
  const { world } = zovo.service;
  world.faults.push({ method: 'GET', path: '/api/user/info', times: 1, status: 500, delay: 1500 });
  page = await zovo.signIn();
  await page.waitForResponse((response) => response.url().endsWith('/api/user/info') && response.ok());
  expect(await page.getByText('服务器开小差了').count()).toBe(0);
});

test('the main window may not load the WeChat script', async () => {
  await page.evaluate('history.replaceState(null, "", "/login")');
  await expect(page.addScriptTag({ url: `${zovo.service.url}/wechat/login.js` })).rejects.toThrow();
  await page.evaluate('history.replaceState(null, "", "/discover")');
  // The policy that it would get if it were reloaded there.
  const policy = await page.evaluate('fetch("/login").then(({ headers }) => headers.get("content-security-policy"))');
  expect(policy).toContain('script-src');
  expect(policy).not.toContain('wechat');
});

test('the unread badge and the update button survive a visit to a page without the title bar', async () => {
  (await zovo.window('MainWindow')).webContents.send('update:downloaded', { version: '2.0.0' });
  const bar = page.getByRole('banner').first();
  const badge = bar.getByText(/^\d+$/);
  const update = bar.getByRole('button', { name: '更新' });
  await update.waitFor();
  await badge.waitFor();
  await page.evaluate('appNavigation.openInMain("/terms")');
  await update.waitFor({ state: 'detached' });
  await page.goBack();
  await update.waitFor();
  await badge.waitFor();
});

test.each(['取消', '关闭弹窗'])('Enter on the focused %s of the close dialog keeps the window', async (name) => {
  const main = await zovo.window('MainWindow');
  main.close();
  const dialog = page.getByRole('dialog', { name: '是否退出程序' });
  await dialog.getByRole('button', { name }).press('Enter');
  await dialog.waitFor({ state: 'detached' });
  await page.waitForTimeout(500);
  expect([main.isDestroyed(), await page.evaluate('"zovo_access_token" in localStorage')]).toEqual([false, true]);
});

test('a resize grip of the overlay sets its height', async () => {
  const members = [{ id: '1', name: '阿飞', avatar: '', isSpeaking: true, isMuted: false }];
  const overlay = await zovo.window('VoiceOverlayWindow');
  const main = await zovo.window('MainWindow');
  main.webContents.hear('voice-overlay:update', { connected: true, mode: 'all', editMode: true, members });
  const overlayPage = await zovo.page('VoiceOverlayWindow');
  await overlayPage.getByText('阿飞').waitFor();
  await overlayPage.mouse.move(100, 295);
  await overlayPage.mouse.down();
  await overlayPage.mouse.move(100, 195);
  await overlayPage.mouse.up();
  await expect.poll(() => overlay.getBounds().height).toBe(200);
});

test('pictures from the web are drawn as bitmaps only, since an SVG could hold the page', async () => {
  const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';
  const gif = Buffer.from('R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==', 'base64');
  const answers: Record<string, [headers: string[], body: string | Buffer]> = {
    '/svg': [['Content-Type: image/svg+xml'], svg],
    '/list': [['Content-Type: image/png, IMAGE/SVG+XML; charset=utf-8'], svg],
    '/lines': [['Content-Type: image/png', 'content-type: image/svg+xml'], svg],
    '/parts': [
      ['Content-Type: multipart/x-mixed-replace; boundary=x'],
      `--x\r\nContent-Type: image/svg+xml\r\n\r\n${svg}\r\n--x--`,
    ],
    '/moved': [['Location: /svg'], ''],
    '/gif': [['Content-Type: application/octet-stream'], gif],
  };
  const server = createServer(({ url = '', socket }) => {
    const [headers, body] = answers[url] ?? [[], ''];
    socket.write(`HTTP/1.1 ${url === '/moved' ? 302 : 200} OK\r\n${headers.join('\r\n')}\r\nConnection: close\r\n\r\n`);
    socket.end(body);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => void server.close());
  const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  const isDrawn = (src: string) =>
    page.evaluate((address) => {
      const image = new Image();
      image.src = address;
      return image.decode().then(
        () => true,
        () => false,
      );
    }, src);
  const drawn: string[] = [];
  for (const path of Object.keys(answers)) if (await isDrawn(origin + path)) drawn.push(path);
  expect([drawn, await isDrawn('/images/logo-text.svg')]).toEqual([['/gif'], true]);
});
