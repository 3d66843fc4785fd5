// A user becomes a companion, serves an order and withdraws the earnings.
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { type Coach, type Order, OrderStatus } from '../standins/service/rules/marketplace.ts';
import type { World } from '../standins/service/world.ts';
import { holdBack } from './helpers/hold-back.ts';
import { pollNow } from './helpers/query-cache.ts';
import { startZovo, type Zovo } from './helpers/zovo.ts';

const ID_NUMBER = '11010119900307123';
const ACCOUNT = 'boat@pay.example 陆远';

let zovo: Zovo;
let world: World;
let page: Page;
let coach: Coach;
let order: Order;
const consoleLines: string[] = [];

beforeAll(async () => {
  zovo = await startZovo();
  world = zovo.service.world;
  page = await zovo.signIn();
  page.on('console', (line) => consoleLines.push(line.text()));
});
afterEach(() => void world.faults.splice(0));
afterAll(() => zovo.close());

const button = (name: string) => page.getByRole('button', { name, exact: true });
const field = (name: string) => page.getByLabel(name, { exact: true });
const see = (text: string) => page.getByText(text).filter({ visible: true }).first().waitFor();
const openTab = (name: string) => page.getByRole('tab', { name }).click();
const fail = (method: string, path: string, message: string, times = 1) =>
  world.faults.push({ method, path, times, status: 500, message });

async function post(path: string, body: object = {}) {
  const answer = await fetch(zovo.service.url + path, { method: 'POST', body: JSON.stringify(body) });
  expect(answer.ok).toBe(true);
}
const act = (who: string, path: string, body?: object) => post('/standin/act', { who, path, body });

async function book(who: string): Promise<Order> {
  await act(who, '/api/orders', { coach_id: coach.id, game: '英雄联盟', service_type: '陪玩上分', duration: 1 });
  return world.orders[0] as Order;
}

/** Holds Enter down, so that the key repeats once its action has ended. */
async function holdEnter(ended: () => Promise<void>) {
  await page.keyboard.down('Enter');
  await ended();
  await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await page.waitForTimeout(300);
}

test('the real-name check fails, and passes with the right number', async () => {
  await page.getByText('陪玩服务', { exact: true }).click();
  await button('陪玩入驻').click();
  await field('真实姓名').fill('陆远');
  await field('身份证号码').fill(`${ID_NUMBER}0`);
  await button('开始实名认证').click();
  await see('姓名与身份证号码不一致');
  await field('身份证号码').fill(`${ID_NUMBER}-x`);
  await button('开始实名认证').click();
  await see('已完成实名认证');
});

test('the application holds two games and a voice sample, and survives a rejected request', async () => {
  await field('主玩段位').fill(' 钻石 ');
  await field('个人介绍').fill('中单');
  await button('添加游戏').click();
  await page.getByRole('combobox', { name: '搜索擅长游戏' }).fill('apex');
  await page.keyboard.press('Enter');
  await field('主玩段位').fill('大师');
  expect(await button('下一步：服务设置').isDisabled()).toBe(true);
  await field('个人介绍').fill('报点清楚');

  const buffer = Buffer.from(world.files.get('coach_voice/hum-5.wav')?.bytes ?? []);
  await field('上传语音介绍').setInputFiles({
    name: 'noise.mp3',
    mimeType: 'audio/mpeg',
    buffer: Buffer.from('noise'),
  });
  await see('无法读取该音频');
  await field('上传语音介绍').setInputFiles({ name: 'me.WAV', mimeType: 'application/octet-stream', buffer });
  await see('0:00 / 0:05');
  await button('下一步：服务设置').click();
  await field('参考单价').fill('42.5');
  await button('预览并提交').click();

  await post('/standin/switches', { sections: { legal: { terms: null } } });
  await page.getByText('我已确认以上资料').click();
  await see('12. 协议更新');
  await page.keyboard.press('Escape');
  expect(await button('提交入驻申请').isDisabled()).toBe(true);
  const terms = { version: '2.0', sections: [{ title: '总则', content: '新的条款' }] };
  await post('/standin/switches', { sections: { legal: { terms } } });
  await button('阅读协议与确认说明').click();
  await see('版本 2.0');
  await page.getByText('我已阅读用户协议').click();
  await button('同意并继续').click();

  fail('POST', '/api/coach/apply', '审核系统繁忙');
  await button('提交入驻申请').click();
  await see('审核系统繁忙');
  await button('提交入驻申请').click();
  await see('入驻申请已提交');
  coach = world.coaches.at(-1) as Coach;
  expect(coach).toMatchObject({
    voice_intro_duration: 5,
    game_profiles: [
      { game: '英雄联盟', rank: '钻石', price_hour: 5000 },
      { game: 'Apex英雄', rank: '大师', price_hour: 4250 },
    ],
  });
  expect(world.files.get(coach.voice_intro_key)?.type).toBe('audio/wav');

  await button('关闭弹窗').click();
  await button('入驻进度').click();
  await see('入驻资料审核中');
});

test('an approved companion changes a price and starts accepting orders; a failed refetch drops no edit', async () => {
  await button('关闭弹窗').click();
  await post('/standin/companion-applications', { who: '夜航船', approved: true });
  await pollNow(page);
  await button('陪玩后台').click();
  await openTab('服务资料');
  await field('小时价格（元）').fill('60');
  // The wheel scrolls, and leaves the price alone.
  await field('小时价格（元）').hover();
  await page.mouse.wheel(0, 100);
  await expect.poll(() => page.getByRole('tabpanel').evaluate((panel) => panel.scrollTop)).toBeGreaterThan(0);
  await field('添加照片').setInputFiles({ name: 'me.png', mimeType: 'image/png', buffer: await page.screenshot() });
  await button('删除照片1').waitFor();
  // Edits wait, and an upload goes on, while an order is accepted.
  const buffer = Buffer.from(world.files.get(coach.voice_intro_key)?.bytes ?? []);
  const stored = page.waitForResponse((response) => response.request().method() === 'PUT');
  await field('替换语音介绍').setInputFiles({ name: 'me.wav', mimeType: 'audio/wav', buffer });
  await openTab('工作台');
  await stored;
  await see('暂无该状态的订单');
  await openTab('服务资料');
  await see('语音已上传');

  fail('GET', '/api/coach/profile', '读不到', 99);
  await button('接单状态：休息中').click();
  await page.getByRole('menuitemradio', { name: '接单中' }).click();
  await button('接单状态：接单中').and(page.locator(':not([aria-busy])')).waitFor();

  const sent = page.waitForRequest((request) => request.method() === 'PUT');
  await button('保存资料').click();
  expect((await sent).postDataJSON()).toMatchObject({ online: true, presence_state: 'accepting' });
  await see('所有游戏的服务资料已保存');
  expect(coach.game_profiles[0]).toMatchObject({ price_hour: 6000, rank: '钻石' });
  expect(coach.photos).toHaveLength(1);

  world.faults.splice(0);
  await button('关闭弹窗').click();
  await button('重试身份状态').click();
  await button('陪玩后台').click();
  await openTab('服务资料');
  expect(await field('小时价格（元）').inputValue()).toBe('60.00');
});

test('a quote survives a failed refetch of its order, and reaches the customer', async () => {
  order = await book('七喜');
  await openTab('订单管理');
  await button('快捷改价').click();
  await field('时长（小时）').fill('2');
  await field('订单原价（元）').fill('100.005');
  await button('发送报价').click();
  await see('金额最多两位小数');
  await field('订单原价（元）').fill('100.5');
  fail('GET', '/api/orders/{id}', '订单暂时读不到');
  await pollNow(page);
  await see('订单暂时读不到');
  await button('发送报价').click();
  await expect.poll(() => order.pending_quote).toMatchObject({ duration: 2, total_amount: 10_050 });
  await act('七喜', `/api/orders/${order.id}/quote/${order.pending_quote?.id}/accept`);
});

test('each order is busy for as long as its own request runs', async () => {
  const other = await book('老猫');
  for (const { id } of [order, other]) await post(`/pay/${id}`);
  await openTab('工作台');
  const row = (name: string) => page.getByRole('listitem').filter({ hasText: name });
  const release = await holdBack(page, `**/api/orders/${order.id}/accept`);
  await row('七喜').getByText('接受订单').click();
  await row('老猫').getByText('接受订单').click();
  await row('老猫').waitFor({ state: 'detached' });
  await openTab('服务细则');
  await openTab('工作台');
  await row('七喜').getByText('处理中…').click({ force: true });
  await release();
  await see('暂无该状态的订单');
  expect(order.status).toBe(OrderStatus.Accepted);

  // A refusal that arrives on another tab is shown there, and again beside the orders.
  await openTab('订单管理');
  world.faults.push({ method: 'POST', path: '/api/orders/{id}/start', times: 1, status: 409, message: '用户正在改约' });
  const refuse = await holdBack(page, `**/api/orders/${order.id}/start`);
  await row('七喜').getByText('开始服务').click();
  await openTab('服务细则');
  await refuse();
  await see('用户正在改约');
  await openTab('订单管理');
  await page.getByRole('tabpanel').getByText('用户正在改约').waitFor();

  await row('七喜').getByText('开始服务').dblclick({ delay: 150 });
  await row('七喜').getByText('结束服务').waitFor();
  expect(order.status).toBe(OrderStatus.InService);
  await row('七喜').getByText('结束服务').click();
  await row('七喜').getByText('待确认完成').waitFor();

  await row('老猫').getByText('开始服务').focus();
  await holdEnter(() => row('老猫').getByText('结束服务').waitFor());
  expect(other.status).toBe(OrderStatus.InService);
  await row('七喜').getByText('详情').click();
  await see('用户确认完成后结算');
});

test('a late save of a reply does not close an editor opened since', async () => {
  await act('七喜', `/api/orders/${order.id}/confirm`);
  await act('七喜', `/api/orders/${order.id}/review`, { score: 4, text: '很稳' });
  await openTab('评价管理');
  await see('4.00 分 · 1 条评价 · 好评率 100.0%');
  await button('回复评价').click();
  await field('评价回复').fill(' 谢谢 ');
  const release = await holdBack(page, '**/reply');
  await button('保存回复').click();
  await button('取消').click();
  await button('回复评价').click();
  await field('评价回复').fill('再来');
  await release();
  await see('陪玩回复：谢谢');
  expect(await field('评价回复').inputValue()).toBe('再来');
});

test('a withdrawal is sent once, on a double click and across a change of tab, and lowers the balance', async () => {
  const ask = async (yuan: string) => {
    await field('提现金额（元）').fill(yuan);
    await field('收款账户与收款人').fill(ACCOUNT);
  };
  await openTab('收益与提现');
  await ask('80.4');
  await button('提交提现申请').dblclick({ delay: 150 });
  await button('提交提现申请').waitFor();
  await see('提现申请已提交');
  // ¥500 at the start, and ¥100.50 less a fifth.
  await see('¥500.00');

  await ask('100');
  const release = await holdBack(page, '**/withdraw-balance');
  await page.keyboard.press('Enter');
  await openTab('服务细则');
  await see('20.0%');
  await openTab('收益与提现');
  await ask('100');
  await page.keyboard.press('Enter');
  await release();
  await see('¥400.00');
  const own = world.withdrawals.filter(({ user }) => user === coach.user);
  expect(own.map(({ amount }) => amount)).toEqual([10_000, 8040]);
});

test('a withdrawal whose answer was lost is found in the list, and a held Enter does not repeat it', async () => {
  const before = world.withdrawals.length;
  await page.route('**/withdraw-balance', (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await button('提交提现申请').and(page.locator(':not([aria-busy])')).waitFor();
  await field('提现金额（元）').fill('50');
  await holdEnter(() => see('¥350.00'));
  await see('提现申请已提交');
  expect(world.withdrawals).toHaveLength(before + 1);
});

test('a credit deduction shows its reason, and a score below 60 restricts the companion', async () => {
  await post('/standin/penalties', { who: '夜航船', points: 45, reason: '多次爽约' });
  await openTab('信用中心');
  await see('变更后 55 分');
  await see('信用分低于60分，暂不能发起新交易');
  expect(await button('申请恢复 5 分').isDisabled()).toBe(true);

  for (const event of world.creditEvents) event.at -= 8 * 86_400_000;
  await openTab('服务细则');
  await openTab('信用中心');
  await button('申请恢复 5 分').click();
  await see('变更后 60 分');
});

test('identity number, name and payout account are never stored or logged', async () => {
  const stored = await page.evaluate('JSON.stringify([localStorage, sessionStorage, document.cookie, location.href])');
  const state = JSON.stringify(await page.context().storageState({ indexedDB: true }));
  expect([stored, state, ...consoleLines].join()).not.toMatch(new RegExp(`${ID_NUMBER}|陆远|boat@pay`));
});
