// The service returns malformed responses, and each window stays usable.
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { ORIGIN } from '../standins/electron/browser.ts';
import { startZovo, type Zovo } from './helpers/zovo.ts';

let zovo: Zovo;
let main: Page;

beforeAll(async () => {
  zovo = await startZovo();
  zovo.service.world.catalogue.flags.invite_activity = true;
});
beforeEach(async () => {
  main ??= await zovo.signIn();
});
afterEach(() => void zovo.service.world.faults.splice(0));
afterAll(() => zovo.close());

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const crashNotices = (page: Page) => page.getByText('页面出错了');

function answer(path: string, payload: unknown) {
  const { faults } = zovo.service.world;
  const fault = { method: 'GET', path, times: 1000, answer: payload };
  faults.unshift(fault);
  return { wasAsked: () => fault.times < 1000 };
}

test('the chat window skips a null friend, and keeps its buttons when a name fails to render', async () => {
  answer('/api/friend/list', [null, { user_id: 7, nickname: '南瓜', online: true }]);
  await button(main, '消息').click();
  const chat = await zovo.page('ChatWindow');
  await chat.getByRole('article', { name: '南瓜' }).waitFor();

  answer('/api/friend/list', [{ user_id: 7, nickname: { first: '南' }, online: true }]);
  await chat.reload();
  await crashNotices(chat).waitFor();
  expect(await button(chat, '关闭').isVisible()).toBe(true);
});

test('the invitation dialog treats nulls and a malformed list as missing, and contains a render crash', async () => {
  const dialog = main.getByRole('dialog', { name: '邀请有礼' });
  answer('/api/referral/status', { invitees: {}, reward_rules: { retention_rewards: [{ days: null, points: 5 }] } });
  await button(main, '邀请有礼').click();
  await dialog.getByText('累计登录 0 天').waitFor();
  expect(await dialog.innerText()).toContain('暂无召集记录');

  answer('/api/referral/status', { inviter_nickname: { first: '南' } });
  await main.reload();
  await button(main, '邀请有礼').click();
  await dialog.getByText('页面出错了').waitFor();
  await dialog.getByRole('button', { name: '关闭' }).click();
  await dialog.waitFor({ state: 'detached' });
  expect(await crashNotices(main).count()).toBe(0);
});

test('a malformed list of pending orders does not affect the main window', async () => {
  const me = [...zovo.service.world.users.values()].find(({ nickname }) => nickname === '夜航船');
  answer('/api/coach/profile', { id: 1, user_id: me?.id, status: 1 });
  const orders = answer('/api/coach/orders', { list: {} });
  await main.reload();
  await expect.poll(orders.wasAsked).toBe(true);
  await button(main, '邀请有礼').click();
  await main.getByText('邀请奖励').waitFor();
  expect(await crashNotices(main).count()).toBe(0);
});

test('an invite page shows a channel whose name is a number', async () => {
  answer('/api/guild-invite-links/{code}', {
    server: { id: '1', name: '峡谷' },
    target_type: 'text_channel',
    target: { id: '2', name: 2077 },
    target_url: '/channels/1/2',
  });
  await main.goto(`${ORIGIN}/i/abc123`);
  await main.getByText('文本频道 · 2077').waitFor();
  expect(await button(main, '关闭').isVisible()).toBe(true);
});
