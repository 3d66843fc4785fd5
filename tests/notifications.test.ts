import { afterAll, beforeAll, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { screen, Tray } from '../standins/electron/electron.ts';
import { requestFriend } from '../standins/service/rules/friends.ts';
import { named } from '../standins/service/rules/people.ts';
import { accounts } from '../standins/service/seed/people.ts';
import { signToken } from '../standins/service/tokens.ts';
import { TYPES } from '../ui/messaging/session/sdk.ts';
import { startZovo, type Zovo } from './helpers/zovo.ts';

let zovo: Zovo;
beforeAll(async () => {
  zovo = await startZovo({ isWindows: true, runTool: async () => '' });
});
afterAll(() => zovo.close());

const person = (name: string) => named(zovo.service.world, name);

/** Sends a chat message as another user, from a separate client. */
async function say(name: string, conversationType: unknown, to: string | number, text: string) {
  const { id } = person(name);
  const socket = new WebSocket(`${zovo.service.url.replace('http', 'ws')}/chat`);
  const next = (event: string) => new Promise((resolve) => socket.once(event, resolve));
  await next('open');
  const login = { userID: String(id), userSig: signToken({ user_id: id, use: 'signature' }, 60) };
  const message = {
    ID: `${id}-${Date.now()}`,
    to: String(to),
    conversationType,
    type: TYPES.MSG_TEXT,
    payload: { text },
  };
  for (const [operation, options] of [
    ['login', login],
    ['sendMessage', message],
  ] as const) {
    socket.send(JSON.stringify({ id: 1, operation, options: [options] }));
    await next('message');
  }
  socket.close();
}

test('messages received while the main window is hidden show in the tray card, and open on a click', async () => {
  const me = person(accounts[1].nickname);
  const guild = [...zovo.service.world.guilds.values()].find(({ name }) => name === '峡谷夜猫子');
  const channel = guild?.channels.find(({ name }) => name === '闲聊大厅');
  const page = await zovo.signIn(accounts[1]);
  // Wait until the page has loaded its channels; messages right after sign-in don't count as new.
  await page.waitForResponse(/notification-settings/);
  await page.waitForTimeout(2000);
  const main = await zovo.window('MainWindow');
  await expect.poll(() => main.isVisible()).toBe(true);
  main.hide();

  await say('夜航船', TYPES.CONV_C2C, me.id, '八点半上线');
  await say('夜航船', TYPES.CONV_C2C, me.id, '别迟到哈 100%');
  await say('阿飞', TYPES.CONV_C2C, me.id, '到了');
  await say('小满', TYPES.CONV_GROUP, `ch_${channel?.id}`, '五排缺一个打野');
  requestFriend(zovo.service.world, person('老白'), me);

  const tray = [...Tray.all][0] as Tray;
  const logo = tray.image;
  await expect.poll(() => tray.image !== logo).toBe(true);
  const popup = await zovo.window('TrayNotificationPopup');
  await expect.poll(() => popup.getBounds().height).toBe(42 + 4 * 60 + 38);
  const point = (over: boolean) => {
    screen.cursor = over ? { x: tray.bounds.x + 1, y: tray.bounds.y + 1 } : { x: 0, y: 0 };
    tray.emit(over ? 'mouse-enter' : 'mouse-leave');
  };
  point(true);
  const news = await zovo.page('TrayNotificationPopup');
  await news.getByRole('heading', { name: '新消息 (5)' }).waitFor();
  expect(popup.isVisible()).toBe(true);
  expect(await news.getByRole('listitem').allInnerTexts()).toEqual([
    '闲聊大厅\n小满: 五排缺一个打野\n1',
    '阿飞\n到了\n1',
    '夜航船\n别迟到哈 100%\n2',
    '好友请求\n有新的好友请求等待处理\n1',
  ]);
  const height = await news.evaluate('document.querySelector("main").getBoundingClientRect().height');
  expect(height).toBe(popup.getBounds().height);

  await news.getByText('夜航船').click();
  const chat = await zovo.page('ChatWindow');
  await chat.getByRole('main').getByText('八点半上线').waitFor();
  await news.getByText('好友请求', { exact: true }).click();
  await news.getByText('闲聊大厅').click();
  await page.waitForURL(`**/channels/${guild?.id}/${channel?.id}`);
  expect(main.isFocused()).toBe(true);
  point(false);
  await expect.poll(() => popup.isDestroyed()).toBe(true);

  // The icon may flash until the last direct message has been read.
  await chat.getByRole('navigation', { name: '会话' }).getByText('阿飞', { exact: true }).click();
  const imagesOfSomeBeats = async () => {
    const images = new Set<unknown>();
    for (let beats = 0; beats < 4; beats += 1) {
      images.add(tray.image);
      await page.waitForTimeout(300);
    }
    return [...images];
  };
  await expect.poll(imagesOfSomeBeats).toEqual([logo]);
});
