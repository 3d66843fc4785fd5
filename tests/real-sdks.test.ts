// The production build with the real chat and voice SDKs, against the simulated clouds.
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { ORIGIN, openPage } from '../standins/electron/browser.ts';
import { standin } from '../standins/electron/electron.ts';
import { startZovoWithRealSdks, type ZovoOnPlayedClouds } from './helpers/real-sdks.ts';
import { joinVoiceChannel, pressInPanel, pressVoiceChannel } from './helpers/voice-panel.ts';

let zovo: ZovoOnPlayedClouds;
let main: Page;

beforeAll(async () => {
  zovo = await startZovoWithRealSdks();
});
beforeEach(async () => {
  if (main) return;
  main = await zovo.signIn();
  await main.getByText('搜索社区...').waitFor();
});
afterAll(() => zovo.close());

describe('the browser', () => {
  test('reaches no host but the stand-ins', async () => {
    const page = await main.context().newPage();
    // All HTTPS traffic is routed to the simulated clouds.
    for (const address of ['https://example.com/', 'https://192.0.2.1/']) {
      expect(await (await page.goto(address))?.serverAddr()).toMatchObject({ ipAddress: '127.0.0.1' });
    }
    for (const address of ['http://example.com/', 'https://example.com:8443/', 'http://192.0.2.1:8080/']) {
      const refused = await main.context().newPage();
      await expect(refused.goto(address)).rejects.toThrow('ERR_NAME_NOT_RESOLVED');
      await refused.close();
    }
    await page.close();
  });

  test('opens no UDP port for WebRTC', async () => {
    const candidates = await main.evaluate(async () => {
      const peer = new RTCPeerConnection();
      const gathered = new Promise((resolve) => {
        peer.onicecandidate = ({ candidate }) => candidate ?? resolve(undefined);
      });
      peer.createDataChannel('probe');
      await Promise.all([peer.setLocalDescription(), gathered]);
      const offer = peer.localDescription?.sdp ?? '';
      peer.close();
      return offer.match(/^a=candidate.* udp .*/gim) ?? [];
    });
    expect(candidates).toEqual([]);
  });
});

describe('the real chat SDK', () => {
  test('signs in', async () => {
    await expect
      .poll(() => zovo.clouds.chat.requests.map(({ command }) => command))
      .toContain('im_open_status.wslogin');
  });

  let chat: Page;
  const idOf = (name: string) =>
    String([...zovo.service.world.users.values()].find(({ nickname }) => nickname === name)?.id);
  const asked = (command: string) => zovo.clouds.chat.requests.filter((request) => request.command === command);
  const sentTexts = () => asked('openim.sendmsg').map(({ body }) => body.MsgBody[0].MsgContent.Text);
  const message = (text: string) =>
    chat.getByRole('list', { name: '消息' }).getByRole('listitem').filter({ hasText: text });
  async function say(text: string) {
    await chat.getByRole('textbox', { name: /发消息$/ }).click();
    await chat.keyboard.insertText(text);
    await chat.keyboard.press('Enter');
    await expect.poll(sentTexts).toContain(text);
  }

  test('counts only user-visible messages as unread', async () => {
    const { chat: cloud } = zovo.clouds;
    const badge = main.getByRole('banner').getByRole('status');
    await expect.poll(() => asked('sns.pendency_get')).not.toEqual([]);
    cloud.say('administrator', 'gv_1', { msg_type: 'voice.members_update' });
    cloud.say('administrator', 'ch_1', { msg_type: 'voice.stage_state' });
    cloud.say(idOf('阿飞'), 'ch_1', '来人');
    cloud.say(idOf('阿飞'), idOf('夜航船'), '在吗');
    await expect.poll(() => badge.innerText()).toBe('2');
    cloud.groups.rename('ch_1');
    await main.waitForTimeout(600);
    expect(await badge.innerText()).toBe('2');
  });

  test('keeps a text channel’s history, with its pictures and without a recalled message', async () => {
    const { chat: cloud } = zovo.clouds;
    const messages = main.getByRole('list', { name: '消息' });
    const picture = messages.getByRole('button', { name: '预览图片' }).locator('img');
    await main.getByRole('navigation').getByRole('button', { name: '峡谷夜猫子' }).click();
    await main.getByRole('list', { name: '频道' }).getByText('闲聊大厅', { exact: true }).click();
    await main.getByRole('textbox', { name: /发消息$/ }).click();
    await main.keyboard.insertText('看这张图');
    await main.keyboard.press('Enter');
    standin.dialogAnswers.push({ canceled: false, filePaths: ['resources/images/logo.png'] });
    await main.getByRole('button', { name: '添加', exact: true }).click();
    await main.getByRole('menuitem', { name: '上传图片' }).click();
    await picture.waitFor();

    const group = asked('group_open_http_svc.send_group_msg').at(-1)?.body.GroupId;
    const mistake = cloud.say(idOf('阿飞'), group, '发错了');
    cloud.say(idOf('阿飞'), group, '好看');
    await messages.getByText('发错了').waitFor();
    cloud.groups.recall(group, mistake);
    await messages.getByText('发错了').waitFor({ state: 'detached' });
    await main.reload();
    for (const text of ['看这张图', '好看']) await messages.getByText(text).waitFor();
    await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
    expect(await messages.getByText('发错了').count()).toBe(0);
  });

  describe('after an outage', () => {
    const said = { 闲聊大厅: [] as string[], 开黑招募: [] as string[] };
    type Channel = keyof typeof said;
    const groupOf = (name: Channel) =>
      `ch_${zovo.service.world.guilds.get('101')?.channels.find((channel) => channel.name === name)?.id}`;

    function say(name: Channel, count: number) {
      for (let each = 0; each < count; each += 1) {
        const text = `第${said[name].length + 1}条`;
        said[name].push(text);
        zovo.clouds.chat.say(idOf('阿飞'), groupOf(name), text);
      }
    }

    async function open(name: Channel) {
      const requests = () =>
        asked('group_open_http_svc.group_msg_get').filter(({ body }) => body.GroupId === groupOf(name));
      const before = requests().length;
      await main.getByRole('list', { name: '频道' }).getByText(name, { exact: true }).click();
      await expect.poll(() => requests().length).toBeGreaterThan(before);
    }

    const showsNewest = (name: Channel) =>
      expect
        .poll(async () => {
          const rows = await main.getByRole('list', { name: '消息' }).getByRole('listitem').allInnerTexts();
          return rows.flatMap((row) => row.match(/第\d+条/) ?? []).slice(-20);
        })
        .toEqual(said[name].slice(-20));

    test.each<[Channel, Channel]>([
      ['闲聊大厅', '开黑招募'],
      ['开黑招募', '闲聊大厅'],
    ])('%s, which is open, and %s, opened later, show the newest messages', async (shown, other) => {
      const { chat: cloud } = zovo.clouds;
      // The SDK catches up on fewer than 300 messages, and only in groups that the cloud lists here.
      cloud.groups.recent.add(groupOf('开黑招募'));
      await main.getByRole('navigation').getByRole('button', { name: '峡谷夜猫子' }).click();
      for (const name of [other, shown]) {
        await open(name);
        say(name, 25);
        await showsNewest(name);
      }
      cloud.refusesSockets = true;
      cloud.cut();
      await expect.poll(() => cloud.sockets.size).toBe(0);
      say('闲聊大厅', 3);
      say('开黑招募', 320);
      cloud.refusesSockets = false;
      await showsNewest(shown);
      await open(other);
      await showsNewest(other);
    });
  });

  test('sends and receives', async () => {
    await main.evaluate(`chat.openWithUser('${idOf('橘子汽水')}')`);
    chat = await zovo.page('ChatWindow');
    await chat.getByText('暂无消息').waitFor();
    await say('今晚开黑吗');
    zovo.clouds.chat.say(idOf('橘子汽水'), idOf('夜航船'), '开！');
    await message('开！').waitFor();
    expect(await message('未发送').count()).toBe(0);
  });

  test('signs in anew and sends again after expired credentials', async () => {
    const { answers } = zovo.clouds.chat;
    const logins = asked('im_open_status.wslogin').length;
    answers['openim.sendmsg'] = () =>
      asked('im_open_status.wslogin').length > logins
        ? { MsgTime: Math.floor(Date.now() / 1000) }
        : { ErrorCode: 70001, ActionStatus: 'FAIL' };
    await say('过期了');
    await chat.getByText('IM 连接已恢复').waitFor();
    expect(asked('im_open_status.wslogin').length).toBeGreaterThan(logins);
    await say('又好了');
    await message('又好了').waitFor();
    expect(await message('未发送').allInnerTexts()).toEqual([expect.stringContaining('过期了')]);
  });

  test('shows a notice after a kick-out, and reconnects on request', async () => {
    const kick = { C2cNotifyMsgArray: [{ KickoutMsgNotify: { KickType: 1 } }] };
    zovo.clouds.chat.push(kick, 'im_open_status.stat_forceoffline');
    const hint = chat.getByText('聊天服务未连接，请稍后重试');
    await hint.waitFor();
    await chat.getByRole('button', { name: '重试' }).click();
    await hint.waitFor({ state: 'detached' });
    await say('回来了');
  });

  test('promptly reports an unreachable cloud, and clears the notice once it is reachable', async () => {
    const hint = chat.getByText('聊天服务未连接，请稍后重试');
    zovo.clouds.chat.refusesSockets = true;
    try {
      await chat.reload();
      await hint.waitFor({ timeout: 20_000 });
    } finally {
      zovo.clouds.chat.refusesSockets = false;
    }
    await hint.waitFor({ state: 'detached' });
  });

  test('leaves the cloud at a logout, and signs in again with the next session', async () => {
    const { sockets } = zovo.clouds.chat;
    await main.getByRole('button', { name: '个人中心' }).click();
    await main.getByRole('button', { name: '退出登录' }).click();
    await main.getByRole('dialog', { name: '退出登录' }).getByRole('button', { name: '退出登录' }).click();
    await chat.getByText('登录后查看消息').waitFor();
    await expect.poll(() => sockets.size).toBe(0);

    const logins = asked('im_open_status.wslogin').length;
    main = await zovo.signIn();
    // The main window and the chat window each sign in.
    await expect.poll(() => asked('im_open_status.wslogin').length, { timeout: 20_000 }).toBe(logins + 2);
    zovo.clouds.chat.say(idOf('阿飞'), idOf('夜航船'), '又见面了');
    await chat.getByText('又见面了').waitFor();
  });
});

describe('the real voice SDK', () => {
  const connected = (page: Page) => page.getByText('语音已连接');
  /** Longer than the engine waits before it counts a closed socket as lost. */
  const settle = () => new Promise((resolve) => setTimeout(resolve, 2500));

  /** How many microphones the page has opened, and how many of them still capture. */
  const microphones = () => main.evaluate('[captured.length, captured.filter((t) => t.readyState === "live").length]');

  test('joins, and opens the microphone', async () => {
    await main.evaluate(`{
      globalThis.captured = [];
      const capture = navigator.mediaDevices.getUserMedia.bind(navigator.mediaDevices);
      navigator.mediaDevices.getUserMedia = async (wanted) => {
        const stream = await capture(wanted);
        captured.push(...stream.getAudioTracks());
        return stream;
      };
    }`);
    await joinVoiceChannel(main);
    await expect.poll(microphones).toEqual([1, 1]);
    expect(zovo.clouds.voice.joins).toBe(1);
  });

  test('reconnects a broken socket without rejoining', async () => {
    const { voice } = zovo.clouds;
    voice.cut();
    await expect.poll(() => voice.requests.map(({ command }) => command)).toContain('reconnect');
    await settle();
    expect([voice.joins, await microphones(), await connected(main).count()]).toEqual([1, [1, 1], 1]);
  });

  test('stays disconnected after a kick, and releases the microphone', async () => {
    const { voice } = zovo.clouds;
    for (const user of voice.users) voice.kick(user, 'banned');
    await connected(main).waitFor({ state: 'detached' });
    await settle();
    expect([voice.joins, voice.users, await microphones()]).toEqual([1, [], [1, 0]]);
  });

  test('joins once in each of two windows of one account, and the later one stays', async () => {
    const { voice } = zovo.clouds;
    await joinVoiceChannel(main);
    const other = await openPage('another computer');
    const token = await main.evaluate('localStorage.zovo_access_token');
    await other.addInitScript(`localStorage.zovo_access_token = '${token}'`);
    await other.goto(`${ORIGIN}/discover`);
    await joinVoiceChannel(other);
    await connected(main).waitFor({ state: 'detached' });
    await settle();
    expect([voice.joins, voice.users.length, await connected(other).count()]).toEqual([3, 1, 1]);
    await other.getByRole('button', { name: '离开语音' }).click();
    await expect.poll(() => voice.users).toEqual([]);
    await other.close();
  });

  test('gives up behind a firewall, and doesn’t enter when the network returns', async () => {
    const { voice } = zovo.clouds;
    voice.refusesSockets = true;
    await pressVoiceChannel(main);
    await main.getByText('加入语音频道失败').waitFor();
    voice.refusesSockets = false;
    await settle();
    expect([voice.joins, voice.users]).toEqual([3, []]);
  });

  test('captures a screen to share, and releases it when the user leaves', async () => {
    const cards = [{ item_type_code: 'screen_share_time', status: 1 }];
    zovo.service.world.faults.push({ method: 'GET', path: '/api/shop/backpack', times: 1, answer: cards });
    await joinVoiceChannel(main);
    await pressInPanel(main, '关闭麦克风');
    // The simulated cloud accepts no streams, so the share stays pending until the user leaves.
    const refusals: string[] = [];
    main.on('console', (line) => line.text().includes('开始共享失败') && refusals.push(line.text()));
    await pressInPanel(main, '共享屏幕');
    await main.getByRole('button', { name: '开始共享' }).click();
    await settle();
    expect([refusals, await microphones()]).toEqual([[], [expect.any(Number), 1]]);
    await pressInPanel(main, '离开语音');
    await expect.poll(microphones).toEqual([expect.any(Number), 0]);
  });
});

// Must run last: it checks the violations collected during all earlier tests.
describe('the content security policy', () => {
  test('has blocked nothing that the real SDKs need', async () => {
    const refused = await main.evaluate(() => {
      document.head.append(Object.assign(document.createElement('script'), { src: 'https://outside.example/' }));
      return new Promise<string[]>((resolve) => {
        const urls: string[] = [];
        const hear = (reports: Report[]) => {
          urls.push(...reports.map(({ body }) => String(Object(body).blockedURL)));
          if (urls.includes('https://outside.example/')) resolve(urls);
        };
        new ReportingObserver(hear, { types: ['csp-violation'], buffered: true }).observe();
      });
    });
    expect(refused).toEqual(['https://outside.example/']);
  });
});
