/*
 * Drives the chat app's windows through Playwright against a local service, and checks both what a
 * page shows and what the service's `world` holds afterwards. The tests form one sequence: the
 * first signs in and sets `page` and `token`, the last signs out, and those in between build on
 * the guilds, status and rooms that earlier ones left. A test that uses `page` or `token`
 * therefore fails when it runs alone or before the first one. Further windows, for a guest, a
 * friend or the same user again, are opened and closed within their own test.
 */
import { resolve } from 'node:path';
import type { Page, Route } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { ORIGIN, openPage } from '../standins/electron/browser.ts';
import { dialogAnswers } from '../standins/electron/electron.ts';
import type { Guild, User } from '../standins/service/world.ts';
import { pressVoiceChannel } from './helpers/voice-panel.ts';
import { startZovo, type Zovo } from './helpers/zovo.ts';

let zovo: Zovo;
let page: Page;
let token: string;
beforeAll(async () => {
  zovo = await startZovo();
});
afterAll(() => zovo.close());

const entry = (name: string) => page.getByRole('navigation').getByRole('button', { name });
const channels = (window: Page) => window.getByRole('list', { name: '频道' });
/**
 * Yields the second path segment, so `/channels/42/7` gives `42`; a path outside `/channels/`
 * gives an empty string, which lets a poll wait for the first guild to open.
 */
const guildId = () => /^\/channels\/([^/]+)/.exec(new URL(page.url()).pathname)?.[1] ?? '';

/** Public guilds to which the signed-in user doesn't belong yet. */
function strangeGuilds(): Guild[] {
  const { guilds, sessions } = zovo.service.world;
  // The token is looked up at each call, and so is the membership below: guilds joined by earlier
  // tests drop out, and two tests don't get the same guild to join.
  const me = sessions.userOf(token)?.id ?? 0;
  return [...guilds.values()].filter((guild) => !guild.private && !guild.members.has(me));
}

/**
 * Signs the guild's owner in directly in the world and uses that session for a real HTTP request,
 * so no window of the owner is needed. The guild's owner must exist among the users; otherwise the
 * error carries the guild's name.
 */
async function inviteLink(guild: Guild): Promise<string> {
  const { users, sessions } = zovo.service.world;
  const owner = users.get(guild.owner_id);
  if (!owner) throw new Error(guild.name);
  const answer = await fetch(`${zovo.service.url}/api/guild-invite-links`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', authorization: `Bearer ${sessions.start(owner).access_token}` },
    body: JSON.stringify({ guild_id: guild.id, target_type: 'recruit', target_id: 'recruit', expire_type: '7d' }),
  });
  return (await answer.json()).data.invite_link;
}

test('creates a guild with an icon, and opens it', async () => {
  page = await zovo.signIn();
  await entry('添加服务器').click();
  await page.getByRole('button', { name: '创建服务器' }).click();
  // The surrounding spaces are deliberate: the guild is expected below under the trimmed name.
  await page.getByLabel('服务器名称').fill('  深夜食堂  ');
  for (const file of ['logo.png', 'slogan.svg']) {
    // The answer has to be queued before the click that opens the file dialog.
    dialogAnswers.push({ canceled: false, filePaths: [resolve('resources/images', file)] });
    await page.getByRole('button', { name: '上传服务器图标' }).click();
    // On the second round the preview of the first icon can already satisfy this wait, so the form
    // may be submitted while the SVG is still being prepared.
    await page.getByAltText('服务器图标预览').waitFor();
  }
  // Listening starts before the click, as a request sent in the meantime would be missed.
  const upload = page.waitForRequest('**/api/storage/presign');
  // Names match by substring unless `exact` is set, and 创建 is also part of 创建服务器.
  await page.getByRole('button', { name: '创建', exact: true }).click();
  // Not the first icon: the form has waited until the SVG was drawn.
  expect((await upload).postDataJSON().filename).toMatch(/^slogan/);
  await expect.poll(guildId).not.toBe('');
  // Read once a guild is open, when the sign-in has surely stored it; the later tests find the
  // user in the world by it.
  token = String(await page.evaluate('localStorage.zovo_access_token'));
  const guild = zovo.service.world.guilds.get(guildId());
  expect(guild).toMatchObject({ name: '深夜食堂', private: false });
  // The avatar is a key of the stored files, so this proves that the upload arrived and not just
  // that a name was saved.
  expect(zovo.service.world.files.has(guild?.avatar ?? '')).toBe(true);
  await expect.poll(() => entry('深夜食堂').getAttribute('aria-current')).toBe('true');
  await channels(page).getByText('闲聊大厅').waitFor();
});

test('joins by an invitation and by an id, without navigating', async () => {
  const here = page.url();
  const [first, second] = strangeGuilds() as [Guild, Guild];
  // The same field takes both forms: the first round enters a link, the second a bare guild id.
  for (const [guild, text] of [
    [first, await inviteLink(first)],
    [second, second.id],
  ] as const) {
    await entry('添加服务器').click();
    await page.getByText('输入邀请链接或服务器 ID').click();
    await page.getByLabel('邀请链接').fill(text);
    await page.getByLabel('邀请链接').press('Enter');
    await entry(guild.name).waitFor();
    // The dialog must be gone before the next round presses the button for adding a guild again.
    await expect.poll(() => page.getByRole('dialog').count()).toBe(0);
  }
  expect(page.url()).toBe(here);
});

test('finds a guild by its name, its number and an invite', async () => {
  const dialog = page.getByRole('dialog', { name: '搜索社区' });
  // Opens the dialog if none is open and otherwise reuses it; `fill` replaces the previous text,
  // so searches can follow each other directly.
  const search = async (text: string) => {
    if ((await dialog.count()) === 0) await page.getByText('搜索社区...').click();
    await dialog.getByRole('textbox').fill(text);
  };
  const [guild] = strangeGuilds() as [Guild];
  await search('zzzzzz');
  await dialog.getByText('邀请链接已失效').waitFor();
  await search('8800');
  await dialog.getByText('SID：8800').waitFor();
  await search(guild.name);
  await dialog.getByText(guild.name, { exact: true }).click();
  // A guild found by name opens without being joined, which the preview region shows; the invite
  // further down is what makes the user a member and ends the preview.
  await expect.poll(guildId).toBe(guild.id);
  const preview = page.getByRole('region', { name: '预览模式' });
  await preview.waitFor();
  await search(await inviteLink(guild));
  await dialog.getByText('进入').click();
  await entry(guild.name).waitFor();
  await preview.waitFor({ state: 'detached' });
  await expect.poll(() => dialog.count()).toBe(0);
});

test('an invite page redirects to the login and back', async () => {
  const { users, sessions } = zovo.service.world;
  const guild = strangeGuilds()[0] as Guild;
  // Someone outside the guild is needed, or the membership check at the end would prove nothing.
  const guest = [...users.values()].findLast(({ id }) => !guild.members.has(id)) as User;
  const window = await openPage('a guest');
  // Keeps the path of the link but opens it on the origin from which the tests load their pages.
  await window.goto(`${ORIGIN}${new URL(await inviteLink(guild)).pathname}`);
  await window.getByRole('button', { name: '前往频道' }).click();
  await window.getByLabel('手机号码').waitFor();
  // Both, as after a login: a request sent before would otherwise still end the session.
  await window.evaluate(({ access_token, refresh_token }) => {
    localStorage.setItem('zovo_access_token', access_token);
    localStorage.setItem('zovo_refresh_token', refresh_token);
  }, sessions.start(guest));
  // The page starts anew with the stored tokens, still on the invitation, so the same button now
  // leads into the guild instead of to the login.
  await window.reload();
  await window.getByRole('button', { name: '前往频道' }).click();
  // The last segment is the `target_id` that `inviteLink` put into the invitation.
  await expect.poll(() => new URL(window.url()).pathname).toBe(`/channels/${guild.id}/recruit`);
  expect(guild.members.has(guest.id)).toBe(true);
  await window.close();
});

test('shows the away status once the service has saved it', async () => {
  const status = () => zovo.service.world.sessions.userOf(token)?.status;
  await entry('个人中心').click();
  await page.getByRole('button', { name: '在线' }).click();
  await page.getByRole('menuitemradio', { name: '离开' }).click();
  await page.getByRole('button', { name: '离开' }).waitFor();
  // Not polled on purpose: when the button shows the new status, the service must already have it.
  expect(status()).toBe('away');
  await page.keyboard.press('Escape');
});

test('operates a pop-up, a menu and a dialog by keyboard, wherever the focus is', async () => {
  // Presses the keys one after another and returns the text of the element that has the focus
  // then.
  const focusAfter = async (...keys: string[]) => {
    for (const key of keys) await page.keyboard.press(key);
    return page.evaluate('document.activeElement.innerText');
  };
  await entry('个人中心').click();
  await page.getByRole('dialog', { name: '个人中心' }).waitFor();
  // Expects the away status that the previous test has set, as the status button carries its name.
  expect(await focusAfter('ArrowDown', 'ArrowDown')).toBe('离开');
  await page.keyboard.press('Enter');
  // Moves the pointer over an item and off the menu again; the arrow keys must still reach the
  // items afterwards.
  await page.getByRole('menuitemradio', { name: '隐身' }).hover();
  await page.mouse.move(900, 200);
  expect(await focusAfter('ArrowUp', 'ArrowUp')).toBe('隐身');
  expect(await focusAfter('Escape', 'End')).toBe('退出登录');

  await page.keyboard.press('Enter');
  await page.getByText('确定要退出当前账号吗？').waitFor();
  // Takes the focus out of the dialog, so that Shift+Tab has to bring it back to the last button,
  // and then to the one before.
  await page.evaluate('document.activeElement.blur()');
  expect(await focusAfter('Shift+Tab')).toBe('退出登录');
  expect(await focusAfter('Shift+Tab')).toBe('取消');
  // Enter presses 取消, so the user stays signed in for the next tests; Escape then closes the
  // pop-up below.
  await focusAfter('Enter', 'Escape');
  await page.getByRole('dialog').first().waitFor({ state: 'detached' });
});

test('talks with a user in another window, and leaves', async () => {
  const { guilds, users, rooms, sessions } = zovo.service.world;
  const guild = [...guilds.values()].find(({ name }) => name === '峡谷夜猫子') as Guild;
  const [me, friend] = [sessions.userOf(token), users.get(guild.owner_id)] as [User, User];
  const other = await zovo.openAs(friend, `/channels/${guild.id}`);
  await entry(guild.name).click();
  for (const window of [page, other]) await pressVoiceChannel(window);
  // Four waits in all: both windows must list both users, so each side has heard of the other.
  for (const window of [page, other]) {
    for (const { nickname } of [me, friend]) await channels(window).getByText(nickname, { exact: true }).waitFor();
  }

  // Declining the voice switch releases the seat in the room.
  await entry('英雄联盟开黑社区').click();
  await channels(page).getByText('大乱斗，随便玩玩').dblclick();
  const question = page.getByRole('dialog', { name: '切换语音房间' });
  // Keeps the service's own room object, whose members are read again after the answer.
  const room = [...rooms.values()].find(({ room_name }) => room_name === '大乱斗，随便玩玩');
  await question.waitFor();
  // The seat is already taken while the question is open, which gives the refusal something to
  // release.
  expect(room?.members.has(me.id)).toBe(true);
  await question.getByRole('button', { name: '取消' }).click();
  await expect.poll(() => room?.members.has(me.id)).toBe(false);

  await entry(guild.name).click();
  await page.getByRole('button', { name: '离开语音' }).click();
  // The other window learns of the departure, while the friend, who hasn't left, must remain in
  // this user's list.
  await channels(other).getByText(me.nickname, { exact: true }).waitFor({ state: 'detached' });
  await channels(page).getByText(friend.nickname, { exact: true }).waitFor();
  await other.close();
});

test('opens a guild in its default channel although a request is lost, and closes the level panel when the channel changes', async () => {
  const [guild] = strangeGuilds() as [Guild];
  const visitor = await zovo.openAs(zovo.service.world.sessions.userOf(token) as User, '/discover');
  await visitor.getByText('搜索社区...').waitFor();
  // Resolves with the intercepted request itself, which stays unanswered until the test aborts it.
  // `times: 1` lets a repeated request through to the service.
  const request = new Promise<Route>(
    (resolve) => void visitor.route(`**/api/guilds/${guild.id}`, resolve, { times: 1 }),
  );
  // Changes the address without loading the page anew; `pushState` fires no event by itself, so
  // `popstate` is dispatched by hand.
  await visitor.evaluate(`history.pushState(null, '', '/channels/${guild.id}'); dispatchEvent(new Event('popstate'))`);
  await visitor.getByRole('status', { name: '频道加载中' }).waitFor();
  // The loading state had to be seen first, as it lasts while the request is held; the channels
  // can then appear after a further request.
  await (await request).abort();
  await channels(visitor).waitFor();
  await expect.poll(() => visitor.url()).toContain(`/${guild.welcome_channel_id}`);

  await visitor.getByRole('navigation').getByRole('button', { name: '峡谷夜猫子' }).click();
  await channels(visitor).getByText('开黑招募').click();
  await visitor.getByRole('button', { name: /^Lv\./ }).click();
  const levels = visitor.getByRole('region', { name: '服务器等级' });
  await levels.waitFor();
  const cards = levels.getByRole('button', { name: /^Lv\./ });
  // Without a card the count below would be zero at once and prove nothing.
  await cards.first().waitFor();
  // Counts cards that lie across an edge of their row, with one pixel of tolerance. In a row from
  // 100 to 900, a card from 880 to 1000 counts, since 880 < 899 and 1000 > 901; one from 900 to
  // 1020 lies wholly outside and doesn't.
  const cutOff = () =>
    cards.evaluateAll((cards) => {
      const row = cards[0]?.parentElement?.getBoundingClientRect();
      const edges = [row?.left ?? 0, row?.right ?? 0];
      const boxes = cards.map((card) => card.getBoundingClientRect());
      return boxes.filter(({ left, right }) => edges.some((edge) => left < edge - 1 && right > edge + 1)).length;
    });
  await expect.poll(cutOff).toBe(0);
  await visitor.goBack();
  await levels.waitFor({ state: 'detached' });
  // Returns to the channel in which the panel was open; it must stay closed there.
  await visitor.goForward();
  await channels(visitor).locator('[aria-current]', { hasText: '开黑招募' }).waitFor();
  expect(await levels.count()).toBe(0);
  await visitor.close();
});

test('signs out from the user pop-up although the service refuses', async () => {
  const { world } = zovo.service;
  await entry('个人中心').click();
  await page.getByRole('button', { name: '退出登录' }).click();
  // Refuses the next logout request. The count falling to zero at the end shows that the request
  // was really made and refused, and that the login window came up nevertheless.
  world.faults.push({ method: 'POST', path: '/api/auth/logout', times: 1, status: 500 });
  await page.getByRole('dialog', { name: '退出登录' }).getByRole('button', { name: '退出登录' }).click();
  const login = await zovo.window('LoginWindow');
  await expect.poll(() => login.isVisible()).toBe(true);
  expect(world.faults[0]?.times).toBe(0);
});
