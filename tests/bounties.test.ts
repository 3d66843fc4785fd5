// A publisher and a player take three bounties to different outcomes: paid, closed, and arbitrated.
import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { type Bounty, BountyStatus } from '../standins/service/rules/bounties.ts';
import { named } from '../standins/service/rules/people.ts';
import { availableBalance } from '../standins/service/rules/wallet.ts';
import type { World } from '../standins/service/world.ts';
import { holdBack } from './helpers/hold-back.ts';
import { startZovo, type Zovo } from './helpers/zovo.ts';

const [PUBLISHER, PLAYER] = ['夜航船', '橘子汽水'];
const PICTURE = 'resources/images/default-avatar.png';

let zovo: Zovo;
let world: World;
let publisher: Page;
let player: Page;
let before: number[];

const balances = () => [PUBLISHER, PLAYER].map((name) => availableBalance(world, named(world, name)));
/** The balance changes of the publisher and the player since the test began, in cents. */
const gains = () => balances().map((cents, place) => cents - (before[place] ?? 0));
const latest = () => world.bounties[0] as Bounty;

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const see = (page: Page, text: string) => page.getByText(text).filter({ visible: true }).first().waitFor();
const fail = (method: string, path: string, status = 500) => world.faults.push({ method, path, times: 1, status });
const card = (page: Page, name: string) => page.getByRole('article', { name });

async function post(path: string, body: object) {
  const answer = await fetch(zovo.service.url + path, { method: 'POST', body: JSON.stringify(body) });
  expect((await answer.json()).code).toBe(0);
}
const act = (who: string, action: string, body = {}) =>
  post('/standin/act', { who, path: `/api/bounties/${latest().id}/${action}`, body });

async function closeDialog(page: Page) {
  await button(page, '关闭弹窗').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
}

async function fillBounty(title: string, yuan: string) {
  before = balances();
  await button(publisher, '发布悬赏').click();
  await publisher.getByLabel('任务标题').fill(title);
  await publisher.getByLabel('赏金金额').fill(yuan);
}

async function openOwn(page: Page, view: string, title: string) {
  await button(page, '我的悬赏').click();
  await button(page, view).click();
  await page.getByRole('listitem', { name: title }).getByRole('button').click();
}

beforeAll(async () => {
  zovo = await startZovo();
  world = zovo.service.world;
  publisher = await zovo.signIn();
  await publisher.getByText('任务悬赏', { exact: true }).click();
});
afterEach(() => void world.faults.splice(0));
afterAll(() => zovo.close());

test('a double click escrows the reward once, and a player applies for it less the fee', async () => {
  await fillBounty('今晚带我上分', '33');
  await see(publisher, '可用余额 ¥500.00；发布时托管 ¥33.00');
  // The escrow amount stays visible beside the button, however far the form is scrolled.
  await publisher.locator('footer').getByText('发布时托管 ¥33.00').waitFor();
  fail('POST', '/api/bounties');
  await button(publisher, '托管赏金并发布').click();
  await see(publisher, '赏金可能已托管，请先在“我的悬赏”中查看（服务返回：服务器开小差了）');
  await button(publisher, '托管赏金并发布').dblclick({ delay: 150 });
  await button(publisher, '返回任务悬赏').click();
  expect(gains()).toEqual([-3300, 0]);

  named(world, '小满').real_name_verified = true;
  player = await zovo.openAs(named(world, PLAYER), '/discover?tab=bounty-hall');
  await card(player, '周末前帮我上钻石').getByText('实名认证').waitFor();
  expect(await card(player, '今晚带我上分').getByText('实名认证').count()).toBe(0);
  await card(player, '今晚带我上分').getByText('立即报名').click();
  await see(player, '¥31.35');
  await player.getByLabel('给发起人留言').fill(' 我来带你 ');
  await button(player, '确认报名 →').click();
  await button(player, '返回任务悬赏').click();
  expect(latest().applications).toMatchObject([{ message: '我来带你' }]);
});

test('the publisher chooses and starts, and an impatient press does not pay', async () => {
  await card(publisher, '今晚带我上分').getByText('查看详情').click();
  await see(publisher, '报名留言：我来带你');
  await button(publisher, '选择此人接单').click();
  // The answer is lost, and the button that pays the reward takes the place of the one that was pressed.
  world.faults.push({ method: 'POST', path: '/api/bounties/{id}/start', times: 1, carriedOut: true, status: 504 });
  await button(publisher, '确认开启任务').click();
  await see(publisher, '任务已开启，已通知接单者。');
  await publisher.keyboard.press('Enter');
  await publisher.mouse.down();
  await publisher.mouse.up();
  await publisher.waitForTimeout(300);
  expect(latest().status).toBe(BountyStatus.Active);
  await closeDialog(publisher);
});

test('a reopened bounty shows the running payment, whose refusal is reported wherever the publisher is', async () => {
  const release = await holdBack(publisher, '**/complete');
  await openOwn(publisher, '我发布的', '今晚带我上分');
  await button(publisher, '标记任务完成').click();
  await closeDialog(publisher);
  await openOwn(publisher, '我发布的', '今晚带我上分');
  await button(publisher, '正在提交…').waitFor();
  await closeDialog(publisher);
  fail('POST', '/api/bounties/{id}/complete', 400);
  await release();
  await see(publisher, '服务器开小差了');
  await openOwn(publisher, '我发布的', '今晚带我上分');

  await button(publisher, '标记任务完成').click();
  await see(publisher, '赏金已结算 ¥33.00');
  expect(gains()).toEqual([-3300, 3135]);
});

test('both sides review each other, and a rejected review keeps its text', async () => {
  await publisher.getByLabel('评价内容').fill('很靠谱');
  fail('POST', '/api/bounties/{id}/reviews');
  await button(publisher, '提交评价').click();
  // Not behind the footer, which still says that the task is done.
  const isInView = await publisher.getByText('评价可能已提交').evaluate((line) => {
    const { x, y, bottom } = line.getBoundingClientRect();
    return document.elementFromPoint(x + 1, (y + bottom) / 2) === line;
  });
  expect(isInView).toBe(true);
  await button(publisher, '提交评价').click();
  await button(publisher, '评价已提交').waitFor();
  await closeDialog(publisher);

  await openOwn(player, '我报名的', '今晚带我上分');
  await button(player, '提交评价').click();
  await see(player, '用户未填写文字评价');
  await button(player, '接单者评价').click();
  await see(player, '很靠谱');
  await closeDialog(player);
});

test('a reopened dialog shows the pending publication, and closing the bounty refunds its reward', async () => {
  const release = await holdBack(publisher, '**/api/bounties');
  await fillBounty('临时有事的任务', '120');
  await button(publisher, '托管赏金并发布').click();
  await closeDialog(publisher);
  await button(publisher, '发布悬赏').click();
  await button(publisher, '正在托管并发布…').waitFor();
  await release();
  await see(publisher, '¥120 赏金');
  await closeDialog(publisher);
  expect(gains()).toEqual([-12_000, 0]);

  await card(publisher, '临时有事的任务').getByText('管理悬赏').click();
  await button(publisher, '关闭悬赏').click();
  await see(publisher, '赏金已退回原余额 ¥120.00');
  expect(await publisher.getByText('平台服务费').count()).toBe(0);
  await closeDialog(publisher);
  expect(gains()).toEqual([0, 0]);
});

test('the arbitration reason survives a rejected request and a failed refetch', async () => {
  await fillBounty('说好打三小时', '80');
  await button(publisher, '托管赏金并发布').click();
  await button(publisher, '返回任务悬赏').click();
  await act(PLAYER, 'apply');
  await act(PUBLISHER, 'select', { application_id: latest().applications[0]?.id });
  await act(PUBLISHER, 'start');

  await openOwn(publisher, '我发布的', '说好打三小时');
  await button(publisher, '申请平台仲裁').click();
  await publisher.getByLabel('仲裁原因').fill('对方中途离开了');
  fail('POST', '/api/bounties/{id}/arbitrate', 409);
  fail('GET', '/api/bounties/{id}');
  await button(publisher, '提交仲裁申请').click();
  await button(publisher, '重新加载').click();
  await button(publisher, '提交仲裁申请').click();
  await see(publisher, '申请原因：对方中途离开了');
});

test('both sides upload evidence unmodified, and the decision settles the reward', async () => {
  const upload = async (page: Page) => {
    const chooser = page.waitForEvent('filechooser');
    await button(page, '上传证据').click();
    await (await chooser).setFiles(PICTURE);
  };
  await publisher.getByLabel('证据说明').fill('对局记录');
  world.faults.push({ method: 'POST', path: '/api/storage/presign', times: 1, answer: {} });
  await upload(publisher);
  await see(publisher, '上传地址无效');
  await upload(publisher);
  await button(publisher, '对局记录').waitFor();

  await openOwn(player, '我报名的', '说好打三小时');
  await upload(player);
  await button(player, '仲裁证据').waitFor();
  const stored = latest().dispute?.evidence.map(({ object_key }) => world.files.get(object_key)?.bytes.length);
  expect(stored).toEqual(Array(2).fill(readFileSync(PICTURE).length));

  await post('/standin/arbitrations', { bounty: latest().id, refund: false, reason: '服务已基本完成' });
  await player.evaluate(`document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))`);
  await see(player, '裁决：结算给接单者；服务已基本完成');
  expect(await button(player, '上传证据').count()).toBe(0);
  expect(gains()).toEqual([-8000, 7600]);

  // The management view doesn't poll the bounty: the decision arrives with the arbitration case.
  await publisher.evaluate(`document.dispatchEvent(new Event('visibilitychange', { bubbles: true }))`);
  await see(publisher, '赏金已结算 ¥80.00');
});

test('money that was withdrawn cannot be escrowed', async () => {
  const withdrawal = { amount: (balances()[0] ?? 0) - 1000, account_type: 'alipay', account_info: 'me' };
  await post('/standin/act', { who: PUBLISHER, path: '/api/points/withdraw-balance', body: withdrawal });
  await closeDialog(publisher);
  await fillBounty('余额不够的任务', '11');
  await see(publisher, '可用余额 ¥10.00');
  await button(publisher, '托管赏金并发布').click();
  await see(publisher, '余额不足，无法托管赏金');
});
