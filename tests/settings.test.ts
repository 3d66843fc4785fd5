import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import type { Page, Request } from 'playwright-core';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { dialogAnswers } from '../standins/electron/system.ts';
import { named } from '../standins/service/rules/people.ts';
import type { User } from '../standins/service/world.ts';
import { BUILTIN_HELP_CONTENT } from '../ui/settings/help/builtin-help.ts';
import { startZovo, type Zovo } from './helpers/zovo.ts';

const PICTURE = resolve('resources/images/logo.png');

let zovo: Zovo;
let page: Page;
let user: User;

const settings = () => page.getByRole('dialog', { name: '设置', exact: true });
const button = (name: string) =>
  page.locator('[role=dialog]:not([inert] *)').last().getByRole('button', { name, exact: true });
const press = (name: string) => button(name).click();
const tab = (name: string) => settings().getByRole('navigation').getByRole('button', { name }).click();
const group = (name: string) => settings().getByRole('group', { name, exact: true });
const field = (name: string) => page.getByLabel(name, { exact: true });
const toggle = (name: string) => settings().getByRole('switch', { name, exact: true });
const notice = (text: string) => page.getByText(text).last().waitFor();
const bar = () => settings().getByText('注意，你没有保存更改');
const saveButton = () => bar().locator('..').getByRole('button', { name: '保存' });
const refuse = (method: string, path: string, message: string) =>
  zovo.service.world.faults.push({ method, path, times: 1, status: 200, code: 40001, message });

async function save() {
  await saveButton().click();
  await bar().waitFor({ state: 'detached' });
}

async function openSettings() {
  await page.getByRole('button', { name: '个人中心' }).click();
  await press('设置');
  await settings().waitFor();
}

beforeAll(async () => {
  zovo = await startZovo();
  user = named(zovo.service.world, '橘子汽水');
  page = await zovo.signIn({ phone: user.phone, password: user.password });
  await openSettings();
});
afterAll(() => zovo.close());

test('profile: edits survive a rejected save and the title bar’s search, and a bio can be emptied', async () => {
  const avatar = user.avatar;
  await field('用户名').fill('橘子汽水加冰不加糖谢谢');
  await field('个人简介').fill('');
  dialogAnswers.push({ canceled: false, filePaths: [PICTURE] });
  const uploaded = page.waitForResponse(
    (response) => response.request().method() === 'PUT' && response.url().includes('/upload/'),
  );
  await press('更改头像');
  await uploaded;
  await button('更改头像').waitFor();

  await page.getByRole('button', { name: '搜索社区...' }).click();
  await page.getByRole('dialog', { name: '搜索社区' }).waitFor();
  await page.keyboard.press('Escape');
  refuse('PUT', '/api/user/profile', '昵称含有敏感词');
  await saveButton().click();
  await notice('昵称含有敏感词');
  await save();
  expect(user).toMatchObject({ nickname: '橘子汽水加冰不加糖谢', bio: '' });
  expect(user.avatar).not.toBe(avatar);
});

test('a reset, and leaving the tab, drop the edits', async () => {
  await field('个人简介').fill('草稿');
  await press('重置');
  await press('确认重置');
  await bar().waitFor({ state: 'detached' });
  await field('个人简介').fill('草稿');
  await tab('更新记录');
  await settings().getByRole('article').first().waitFor();
  expect(await bar().count()).toBe(0);
  await tab('个人资料');
  expect(await field('个人简介').inputValue()).toBe('');
});

test('privacy: a failed read writes nothing, an empty answer is no success, and fields changed elsewhere are kept', async () => {
  await toggle('向他人显示活动状态').click();
  await notice('活动状态已设为仅自己可见');
  await tab('隐私设置');
  await toggle('允许非好友成员发送私信').click();
  Object.assign(user.privacy, { add_friend_everyone: false, add_friend_channel_members: true });
  const before = { ...user.privacy };
  refuse('GET', '/api/user/settings/privacy', '请求过于频繁');
  await saveButton().click();
  await notice('请求过于频繁');
  expect(user.privacy).toEqual(before);
  // The service returns the saved record; without it nothing may have been saved.
  zovo.service.world.faults.push({ method: 'PUT', path: '/api/user/settings/privacy', times: 1, answer: null });
  await saveButton().click();
  await notice('保存失败，请稍后重试');
  await save();
  expect(user.privacy).toEqual({ ...before, show_activity_status: false, allow_direct_messages: false });
});

test('account: unbinds WeChat although the answer is lost, changes the phone, and passes the real-name check at the second try', async () => {
  const enterCode = async (label: string) => {
    await press('发送验证码');
    await settings()
      .getByText(/s 后重发/)
      .waitFor();
    await field(label).fill(' 888888');
    await page.keyboard.press('Enter');
  };
  await tab('账号设置');
  await press('解绑');
  zovo.service.world.faults.push({
    method: 'DELETE',
    path: '/api/user/wechat',
    times: 1,
    carriedOut: true,
    status: 504,
  });
  await enterCode('验证码');
  await group('微信账号').getByText('未绑定').waitFor();

  await group('手机号').getByRole('button').click();
  await enterCode('当前手机号验证码');
  await field('新手机号').fill('13700000009');
  await enterCode('新手机号验证码');
  await group('手机号').getByText('137****0009').waitFor();

  await press('去认证');
  await field('真实姓名').fill('张三');
  await field('身份证号').fill('110101199001011230');
  await press('提交认证');
  await group('实名认证').getByText('姓名和身份证号不一致').waitFor();
  await field('身份证号').fill('11010119900101123x');
  await page.keyboard.press('Enter');
  await group('实名认证').getByText('已实名').waitFor();
});

test('game id, voice, overlay, cues and desktop options persist across a reload', async () => {
  await tab('游戏管理');
  await settings().getByPlaceholder('搜索游戏...').pressSequentially('星露谷');
  await field('星露谷物语游戏ID').fill(' 农场主#1 ');
  await page.keyboard.press('Enter');

  await tab('语音设置');
  await settings().getByRole('combobox', { name: '麦克风' }).click();
  const device = await page.getByRole('option').nth(1).innerText();
  await page.getByRole('option').nth(1).click();
  for (const keys of ['F2', 'Control+m']) {
    await group('麦克风开启/关闭快捷键').getByRole('button').click();
    await page.keyboard.press(keys);
  }
  await notice('该快捷键已被其他语音功能占用');
  await save();

  await tab('屏幕覆盖');
  await settings().getByText('仅显示说话者').click();
  await save();
  await tab('通知设置');
  await field('音量调节').fill('35');
  await toggle('耳机静音').click();
  await save();
  await tab('系统设置');
  await toggle('关闭时最小化到托盘').click();
  await page.waitForFunction(() => localStorage.getItem('zovo:close-behavior') === 'tray');
  await toggle('开机自动启动').click();
  await save();

  await page.reload();
  await openSettings();
  await expect.poll(() => field('用户名').inputValue()).toBe(user.nickname);
  await tab('账号设置');
  await notice('137****0009');
  await tab('隐私设置');
  await expect.poll(() => toggle('允许非好友成员发送私信').isChecked()).toBe(false);
  await tab('游戏管理');
  await settings().getByPlaceholder('搜索游戏...').fill('星露谷');
  await button('农场主#1').waitFor();
  await tab('语音设置');
  await settings().getByRole('combobox').getByText(device).waitFor();
  await button('设置快捷键，当前Ctrl+M').waitFor();
  await tab('屏幕覆盖');
  expect(await settings().getByRole('radio', { name: '仅显示说话者' }).isChecked()).toBe(true);
  await tab('通知设置');
  expect([await field('音量调节').inputValue(), await toggle('耳机静音').isChecked()]).toEqual(['35', false]);
  await tab('系统设置');
  await expect.poll(() => settings().getByRole('switch', { checked: true }).count()).toBe(2);
});

test('help: feedback with a picture is kept after a rejected request, then sent', async () => {
  await tab('帮助反馈');
  await press('问题反馈');
  await field('问题类型').click();
  await page.getByRole('option', { name: '功能建议' }).click();
  await field('描述内容').fill(' 想要更多提示音 ');
  const chooser = page.waitForEvent('filechooser');
  await press('上传图片');
  await (await chooser).setFiles([resolve('package.json'), resolve('resources/images/slogan.svg')]);
  refuse('POST', '/api/feedback', '今天的反馈太多了');
  const isSent = (request: Request) => request.method() === 'POST' && request.url().endsWith('/api/feedback');
  const refused = page.waitForRequest(isSent);
  await press('提交');
  // The form has waited until the picture was drawn.
  expect((await refused).postDataJSON().images).toHaveLength(1);
  await notice('今天的反馈太多了');
  await button('移除图片').waitFor();
  const sent = page.waitForRequest(isSent);
  await press('提交');
  expect((await sent).postDataJSON()).toEqual({
    issue_type: 'suggest',
    description: '想要更多提示音',
    images: [expect.any(String)],
  });
  await notice('反馈已提交');
});

test('help: every picture of the built-in articles is packaged', () => {
  const images = [...BUILTIN_HELP_CONTENT.content.values()].flat().flatMap(({ images = [] }) => images);
  expect(images.filter(({ src }) => !existsSync(`resources${src}`))).toEqual([]);
});

test('a changed password signs out, and the new one signs in', async () => {
  await tab('账号设置');
  await group('密码').getByRole('button').click();
  await field('原密码').fill(user.password);
  await field('新密码').fill('new-secret');
  await field('确认新密码').fill('new-secret');
  await button('确认修改').click({ noWaitAfter: true });
  await vi.waitUntil(() => page.isClosed(), { timeout: 20_000 });
  await (await zovo.page('LoginWindow')).getByText('密码已修改，请重新登录').waitFor();
  page = await zovo.signIn({ phone: '13700000009', password: 'new-secret' });
  await page.getByRole('button', { name: '个人中心' }).waitFor();
});
