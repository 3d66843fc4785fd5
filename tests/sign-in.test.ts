import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { removeFolder } from '../standins/electron/remove-folder.ts';
import { accounts } from '../standins/service/seed/people.ts';
import { type Service, startService } from '../standins/service/service.ts';
import type { Zovo } from './helpers/zovo.ts';

const userData = mkdtempSync(join(tmpdir(), 'sign-in-'));
let service: Service;
let zovo: Zovo;

beforeAll(async () => {
  vi.stubEnv('STANDIN_USER_DATA', userData);
  service = await startService();
});
afterAll(async () => {
  await zovo.close();
  await service.close();
  await removeFolder(userData);
});

/** Simulates a restart: fresh modules, with the data that the previous run stored. */
async function start() {
  vi.resetModules();
  const { startZovo } = await import('./helpers/zovo.ts');
  zovo = await startZovo({}, service);
}

async function signIn({ remember }: { remember: boolean }) {
  const login = await zovo.window('LoginWindow');
  const page = await zovo.page('LoginWindow');
  await expect.poll(() => login.isVisible(), { timeout: 20_000 }).toBe(true);
  await page.getByRole('tab', { name: '账号登录' }).click();
  await page.getByLabel('手机号码').fill(accounts[0].phone);
  await page.getByLabel('密码').fill('wrong-password');
  await page.getByText('下次自动登录').setChecked(remember);
  await page.getByRole('button', { name: '登录', exact: true }).click();
  await page.getByText('登录失败，请检查密码').waitFor();
  await page.getByLabel('密码').fill(accounts[0].password);
  await page.keyboard.press('Enter');
}

async function expectMainWindow() {
  const main = await zovo.window('MainWindow');
  await expect.poll(() => main.isVisible(), { timeout: 20_000 }).toBe(true);
  await (await zovo.page('MainWindow')).getByText('搜索社区...').waitFor();
  return main;
}

/** Closes the main window and confirms the quit dialog. */
async function quit() {
  (await zovo.window('MainWindow')).close();
  const page = await zovo.page('MainWindow');
  await page.getByRole('dialog', { name: '是否退出程序' }).waitFor();
  const { app } = await import('../standins/electron/electron.ts');
  await page.keyboard.down('Enter'); // no key-up: the page may already be closed
  expect(await app.exited).toBe(0);
}

test('a wrong password shows an error, the right one signs in; quitting ends an unremembered session', async () => {
  await start();
  await signIn({ remember: false });
  await expectMainWindow();
  await quit();
});

test('the next start asks for the login again, unless automatic login was chosen', async () => {
  await start();
  await signIn({ remember: true });
  await expectMainWindow();
  await quit();

  await start();
  await expectMainWindow();
});

test('the discover page keeps its state while another page is shown', async () => {
  const page = await zovo.page('MainWindow');
  await page.evaluate('document.querySelector("main > * > *").dataset.mark = "kept"');
  const mark = page.locator('[data-mark]');
  await page.evaluate('appNavigation.openInMain("/accelerator")');
  await mark.waitFor({ state: 'hidden' });
  expect(new URL(page.url()).pathname).toBe('/accelerator');
  await page.goBack();
  await mark.waitFor({ state: 'visible' });
});
