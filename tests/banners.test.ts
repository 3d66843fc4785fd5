import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { startZovo, type Zovo } from './helpers/zovo.ts';

let zovo: Zovo;
let page: Page;
beforeAll(async () => {
  zovo = await startZovo();
});
afterAll(() => zovo.close());

test('the start-up advertisement shows once, and its link opens an internal page', async () => {
  zovo.service.world.catalogue.advertising = true;
  page = await zovo.signIn();
  const advertisement = page.getByRole('dialog', { name: '活动推荐' });
  await advertisement.getByRole('button', { name: '展示第 2 条活动' }).click();
  await advertisement.getByRole('button', { name: '打开好友' }).click();
  await expect.poll(() => new URL(page.url()).pathname).toBe('/home');
  await page.reload();
  await page.getByRole('button', { name: '邀请有礼' }).click();
  expect(await advertisement.count()).toBe(0);
});

test('binds an inviter by a case-insensitive code', async () => {
  const { users } = zovo.service.world;
  const inviter = [...users.values()].find(({ nickname }) => nickname === '阿飞');
  const dialog = page.getByRole('dialog', { name: '邀请有礼' });
  await dialog.getByRole('button', { name: '绑定' }).click();
  const code = dialog.getByLabel('邀请码');
  await code.fill('NOBODY');
  await code.press('Enter');
  await page.getByText('邀请码不存在').waitFor();
  await code.fill(inviter?.invite_code.toLowerCase() ?? '');
  await code.press('Enter');
  await dialog.getByText('阿飞').waitFor();
});
