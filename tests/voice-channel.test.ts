// A guild's voice channels, with a friend in a second window.
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { named } from '../standins/service/rules/people.ts';
import { accounts } from '../standins/service/seed/people.ts';
import type { Channel, Guild } from '../standins/service/world.ts';
import { joinVoiceChannel, pressInPanel, shareScreen, voiceOf } from './helpers/voice-panel.ts';
import { startZovo } from './helpers/zovo.ts';

const zovo = await startZovo();
afterAll(zovo.close);
const { world, url } = zovo.service;
const guild = world.guilds.get('101') as Guild;
const [me, friend] = [named(world, '橘子汽水'), named(world, '夜航船')];
const channelOf = (name: string) => guild.channels.find((one) => one.name === name) as Channel;
const music = channelOf('挂机听歌');

let page: Page;
let other: Page;

const button = (name: string, window = page) => window.getByRole('button', { name, exact: true });
const tile = (name: string, window = page) => window.getByRole('article', { name, exact: true });
const status = (name: string, text: string | RegExp, window = page) =>
  tile(name, window).getByRole('img', { name: text }).waitFor();
const OPEN = /已开麦|正在说话/;

const post = async (path: string, body: object) =>
  expect((await fetch(url + path, { method: 'POST', body: JSON.stringify(body) })).ok).toBe(true);

/** Sends a manager's request for the channel that both users are in. */
async function manage(path: string, body: object) {
  const act = {
    who: guild.owner_id,
    method: 'PATCH',
    path: `/api/guilds/101/channels/${music.id}/voice/${path}`,
    body,
  };
  await post('/standin/act', act);
}

beforeAll(async () => {
  page = await zovo.signIn(accounts[1]);
  other = await zovo.openAs(friend, '/discover');
});

test('shows both people and who speaks, and mutes the other', async () => {
  for (const window of [page, other]) await joinVoiceChannel(window);
  await status(friend.nickname, '正在说话');
  await status(me.nickname, OPEN, other);
  await status('鲸落', '已闭麦');
  await page.locator('header').getByText('03/20').waitFor();

  await tile(friend.nickname).getByRole('button', { name: '静音该成员' }).click();
  await status(friend.nickname, '已开麦');
  await tile(friend.nickname).getByRole('button', { name: '听取该成员' }).click();
  await status(friend.nickname, '正在说话');
});

test('shows the unread dot for a message, and the message without a date separator', async () => {
  const dot = page.getByRole('img', { name: '有未读聊天消息' });
  expect(await dot.count()).toBe(0);
  await button('打开聊天', other).click();
  await other.getByRole('textbox').last().fill('听得到吗');
  await other.keyboard.press('Enter');
  await dot.waitFor();
  await button('打开聊天').click();
  await page.getByText('听得到吗').waitFor();
  expect(await page.getByRole('list', { name: '消息' }).getByRole('listitem').count()).toBe(1);
  for (const window of [page, other]) await button('关闭聊天', window).click();
  expect(await dot.count()).toBe(0);
});

test('holds a server mute until it is lifted', async () => {
  await manage(String(me.id), { server_mute: true });
  await status(me.nickname, '管理员禁麦');
  await tile(me.nickname).getByRole('button', { name: '开启麦克风' }).click();
  await page.waitForTimeout(500);
  expect(music.voice.get(me.id)?.self_mute).toBe(true);
  await manage(String(me.id), { server_mute: false });
  await status(me.nickname, OPEN, other);
});

test('applies a server mute or unmute that arrived while another channel was shown', async () => {
  const meanwhile = async (server_mute: boolean) => {
    await page.getByRole('list', { name: '频道' }).getByText('公告', { exact: true }).click();
    await tile(me.nickname).waitFor({ state: 'detached' });
    await manage(String(me.id), { server_mute });
    await page.getByTitle('返回语音频道').click();
  };
  await meanwhile(true);
  await expect.poll(async () => (await voiceOf(page)).micOn).toBe(false);
  await meanwhile(false);
  await status(me.nickname, '已闭麦');
  await tile(me.nickname).getByRole('button', { name: '开启麦克风' }).click();
  await status(me.nickname, OPEN, other);

  // The reopened view has loaded the history, which turns the unread dot on.
  await button('打开聊天').click();
  await page.getByText('听得到吗').waitFor();
  await button('关闭聊天').click();
});

test('closes the microphone in host mode, and opens it on a seat', async () => {
  await manage('stage/mode', { mode: 'host' });
  await page.getByText('当前没有人上麦').waitFor();
  await expect.poll(() => music.voice.get(me.id)?.self_mute).toBe(true);
  await button('上麦').click();
  await status(me.nickname, OPEN, other);
  await other.locator('header').getByText('01/20').waitFor();
  expect(await page.getByRole('img', { name: '有未读聊天消息' }).count()).toBe(0);

  await page.getByRole('list', { name: '频道' }).getByText('五排上分', { exact: true }).dblclick();
  await other.getByText('当前没有人上麦').waitFor();
  await other.close();
});

test('switches a screen share from its thumbnail to the stage and back', async () => {
  const share = tile('可乐不加冰的屏幕共享');
  const still = share.locator('img[src^="data:image/png"]');
  await still.waitFor();
  await button('观看共享').click();
  await share.locator('video[title="可乐不加冰 的屏幕共享"]').waitFor();
  await share.getByRole('button', { name: '返回' }).click();
  await button('放大画面').click();
  await button('停止观看').click();
  await still.waitFor();
  expect(await page.locator('video').count()).toBe(1);
});

test("shows the user's own share on the stage, also after new credentials and new settings", async () => {
  const share = tile(`${me.nickname}的屏幕共享`);
  const liveTrack = () =>
    page.evaluate<string>(
      `document.querySelector('video[title]')?.srcObject?.getTracks().find((track) => track.readyState === 'live')?.id ?? ''`,
    );
  const tracks = [''];
  const playsNewTrack = async () => {
    await expect.poll(async () => tracks.includes(await liveTrack()), { timeout: 20_000 }).toBe(false);
    tracks.push(await liveTrack());
  };
  await pressInPanel(page, '共享屏幕');
  await button('15帧').click();
  await page.keyboard.press('Escape');
  await shareScreen(page);
  await playsNewTrack();
  await post('/standin/voice', { who: String(me.id), happens: 'expired' });
  await playsNewTrack();

  await share.getByRole('button', { name: '共享选项' }).click();
  await page.getByRole('menuitem', { name: '更改屏幕分享设置' }).click();
  await page.getByRole('button', { name: '15帧', pressed: true }).waitFor();
  await button('开始共享').click();
  await playsNewTrack();
  await button('停止屏幕分享').click();
  await status(me.nickname, OPEN);
});

test("sets a participant's volume, and the reopened menu shows it", async () => {
  const slider = page.getByRole('slider', { name: '用户音量' });
  await tile('阿飞').click({ button: 'right' });
  await slider.fill('40');
  await page.keyboard.press('Escape');
  await button('打开频道成员').click();
  await page.getByPlaceholder('搜索当前频道成员').fill(' 阿飞');
  await page.getByRole('region', { name: '频道成员' }).getByRole('listitem').click();
  expect(await slider.inputValue()).toBe('40');
  await page.keyboard.press('Escape');
});

test("shows no members of the previous channel when the new channel's list fails to load", async () => {
  const path = '/api/guilds/{id}/channels/{cid}/voice';
  world.faults.push({ method: 'GET', path, times: Number.POSITIVE_INFINITY, status: 500 });
  await page.reload();
  await tile(me.nickname).waitFor();
  const address = page.url().replace(channelOf('五排上分').id, channelOf('密谈室').id);
  await page.evaluate(`history.pushState(null, '', '${address}'); dispatchEvent(new PopStateEvent('popstate'))`);
  await page.getByText('当前无人在线').waitFor();
});
