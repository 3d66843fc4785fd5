// End-to-end tests of the discover page and the home page.
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { named } from '../standins/service/rules/people.ts';
import { pressVoiceChannel } from './helpers/voice-panel.ts';
import { startZovo, type Zovo } from './helpers/zovo.ts';

let zovo: Zovo;
let page: Page;
const requests: URL[] = [];

beforeAll(async () => {
  zovo = await startZovo();
});
beforeEach(async () => {
  page ??= (await zovo.signIn()).on('request', (request) => requests.push(new URL(request.url())));
});
afterAll(() => zovo.close());

const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
const address = () => decodeURIComponent(page.url().replace(/^\w+:\/\/[^/]*/, ''));
const me = () => named(zovo.service.world, '夜航船');
const room = (name: string) => [...zovo.service.world.rooms.values()].find((one) => one.room_name === name);
const join = (name: string) => page.getByRole('article', { name }).getByRole('button').click();
const backToDiscover = () => page.getByRole('navigation').getByRole('button', { name: '发现' }).click();
/** Makes the next request fail with an error code inside a 2xx response. */
const refuseOnce = (method: string, path: string, message: string) =>
  zovo.service.world.faults.push({ method, path, times: 1, status: 200, code: 1, message });

test('filters rooms by game, joins the locked one, and keeps the filter for the return', async () => {
  await button('无畏契约').click();
  await expect.poll(() => button(/^进入 (无畏契约|英雄联盟)$/).count()).toBe(12);
  await join('熟人局');
  const enter = async (password: string) => {
    for (const [place, digit] of [...password].entries()) await page.getByLabel(`第 ${place + 1} 位`).fill(digit);
    await button('确认').click();
  };
  await enter('0000');
  await page.getByRole('dialog').getByRole('alert').waitFor();
  await enter('1234');
  await expect.poll(address).toBe(`/channels/${room('熟人局')?.guild_id}/${room('熟人局')?.id}`);
  await page.getByText('语音已连接').first().waitFor();
  expect(room('熟人局')?.members.has(me().id)).toBe(true);

  await backToDiscover();
  expect(await button('无畏契约').getAttribute('aria-pressed')).toBe('true');
  await page.getByRole('article', { name: '熟人局' }).getByText('3/5').waitFor();
});

test('releases the room seat when the user declines to leave a voice channel', async () => {
  await page.getByRole('navigation').getByRole('button', { name: '峡谷夜猫子' }).click();
  await pressVoiceChannel(page);
  await button('切换').click();
  await expect.poll(() => room('熟人局')?.members.has(me().id)).toBe(false);
  await page.getByRole('list', { name: '频道' }).getByText('夜航船').waitFor();

  await backToDiscover();
  await join('新手互啄局');
  await button('切换').waitFor();
  expect(room('新手互啄局')?.members.has(me().id)).toBe(true);
  await button('取消').click();
  await expect.poll(() => room('新手互啄局')?.members.has(me().id)).toBe(false);
  expect(address()).toBe('/discover');
});

test('creates a room for the chosen game and enters it', async () => {
  await button('创建房间').click();
  await page.getByPlaceholder('请输入房间名称').fill('大厅开的房');
  await button('发布房间').click();
  await button('切换').click();
  await expect.poll(address).toBe(`/channels/${room('熟人局')?.guild_id}/${room('大厅开的房')?.id}`);
  await backToDiscover();
});

test('scrolls the hot communities to the end, and retries a failed page only on a click', async () => {
  const pages = () =>
    requests.filter(({ pathname, search }) => pathname === '/api/guilds/discover' && !search.includes('official'));
  await page.route(
    '**/api/guilds/discover?page=2*',
    (route) => route.fulfill({ status: 400, json: { code: 1 }, headers: { 'access-control-allow-origin': '*' } }),
    { times: 1 },
  );
  await button('热门社区').click();
  const cards = page.locator('[data-discover-pane=featured-channel] [data-featured-channel-card]');
  await cards.last().scrollIntoViewIfNeeded();
  await button('重试').scrollIntoViewIfNeeded();
  await page.waitForTimeout(300);
  expect(pages()).toHaveLength(2);
  await button('重试').click();
  await page.getByText('已经到底啦').scrollIntoViewIfNeeded();

  const listed = [...zovo.service.world.guilds.values()].filter((guild) => !guild.private);
  const shown = await cards.evaluateAll((all) => all.map((card) => card.getAttribute('data-featured-channel-card')));
  expect(shown.sort()).toEqual(listed.map(({ id }) => id).sort());
  expect(new Set(pages().map(({ searchParams }) => searchParams.get('page_size')))).toEqual(new Set(['12']));
});

test('applies for a school with verification, and a rejected request keeps every field', async () => {
  await button('高校社区').click();
  await page.getByLabel('搜索学校').fill(' 云岭农业大学西校区 ');
  await button('申请创建高校社区 ＋').click();
  await page.getByRole('combobox', { name: '省份' }).click();
  await page.keyboard.press('Escape');
  await page.getByRole('combobox', { name: '省份' }).click();
  await page.getByRole('listbox', { name: '省份选项' }).getByText('云南省').click();
  await page.getByLabel('联系方式').fill('13800000001');
  await page.getByText('在校本科生').click();
  await page.getByLabel('申请理由').fill('我是校电竞社的社长，每学期都组织校园联赛和新生赛。');
  await page.getByText('我已阅读并同意').click();
  await button('提交申请').click();

  const submit = async (fields: Record<string, string>, said: string) => {
    for (const [label, text] of Object.entries(fields)) await page.getByRole('dialog').getByLabel(label).fill(text);
    await page.keyboard.press('Enter');
    await page.getByText(said).first().waitFor();
  };
  await submit({ 真实姓名: '张三', 身份证号: '1101011990010112' }, '请输入正确的身份证号');
  await submit({ 身份证号: '110101199001011230' }, '姓名和身份证号不一致');
  await submit({ 身份证号: ' 11010119900101123x ' }, '第二步：学信网验证');
  expect(await page.evaluate('JSON.stringify([localStorage, sessionStorage])')).not.toMatch(/张三|11010119900101/);
  refuseOnce('POST', '/api/user/university/check', '学信网繁忙');
  await submit({ 学校名称: '云岭农业大学', 在线验证码: 'A1B2C3' }, '学信网繁忙');
  refuseOnce('POST', '/api/universities/applications', '今日申请已满');
  await submit({}, '今日申请已满');

  const sent = page.waitForRequest((request) => request.method() === 'POST' && request.url().endsWith('/applications'));
  await button('提交申请').click();
  expect((await sent).postDataJSON()).toMatchObject({
    school_name: '云岭农业大学西校区',
    city: '昆明市',
    student_type: 1,
  });
  await page.getByText('建校申请已提交，请等待审核').waitFor();
  await button('云岭农业大学 · 已认证').waitFor();
  await button('申请开通该校区 ＋').waitFor();
});

test('enters another university as a visitor', async () => {
  // A school on the directory's second page.
  await page.getByLabel('搜索学校', { exact: true }).fill('青山湖政法');
  expect(await button(/青山湖政法大学.*暂未开通/).isDisabled()).toBe(true);
  await button('清除学校搜索').click();
  await button(/南湖师范大学/).click();
  await expect.poll(address).toMatch(/^\/channels\/201.*\?university_visitor=1&university_name=南湖师范大学$/);
  await page.getByRole('navigation').getByRole('button', { name: '南湖师范大学' }).waitFor();
});

test('follows a banner to the home page, adds a friend there and opens a friend’s chat', async () => {
  await backToDiscover();
  await page.getByRole('tab', { name: '第 4 张轮播图' }).click();
  await button('看看谁在线').click({ noWaitAfter: true });
  await expect.poll(address).toBe('/home');
  await page.setViewportSize({ width: 1240, height: 720 });
  const players = page.getByText(/^\d+人开黑中$/);
  await players.first().waitFor();
  const cut = (texts: (HTMLElement | SVGElement)[]) => texts.some((text) => text.scrollWidth > text.clientWidth);
  expect(await players.evaluateAll(cut)).toBe(false);

  const { world } = zovo.service;
  const stranger = named(world, '南瓜');
  await button('添加好友').click();
  const dialog = page.getByRole('dialog', { name: '添加好友' });
  await dialog.getByPlaceholder('请输入用户UID').fill(`00${stranger.uid}`);
  await dialog.getByText('南瓜').waitFor();
  refuseOnce('POST', '/api/friend/request', '请求太频繁');
  await page.keyboard.press('Enter');
  await dialog.getByText('请求太频繁').waitFor();
  await page.keyboard.press('Enter');
  await dialog.getByText('已发送').waitFor();
  expect(world.friendRequests.at(-1)).toMatchObject({ from: me().id, to: stranger.id });
  await page.keyboard.press('Escape');

  await button(/护航丁哥/).click();
  await button('私信').click();
  const chat = await zovo.page('ChatWindow');
  await chat
    .getByRole('main')
    .getByRole('heading', { name: /护航丁哥|丁满/ })
    .first()
    .waitFor();
});
