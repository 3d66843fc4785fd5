// The production build with the real chat and voice SDKs, on the played clouds.
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
import { ORIGIN, openPage } from '../standins/electron/browser.ts';
import { startZovoWithRealSdks, type ZovoOnPlayedClouds } from './real-sdks.ts';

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
    // The browser upgrades plain addresses to HTTPS, all of which leads to the played clouds.
    for (const address of ['http://example.com/', 'https://192.0.2.1/']) {
      expect(await (await page.goto(address))?.serverAddr()).toMatchObject({ ipAddress: '127.0.0.1' });
    }
    for (const address of ['https://example.com:8443/', 'http://192.0.2.1:8080/']) {
      const refused = await main.context().newPage();
      await expect(refused.goto(address)).rejects.toThrow('ERR_NAME_NOT_RESOLVED');
      await refused.close();
    }
    await page.close();
  });
});

describe('the real chat SDK', () => {
  test('signs in', async () => {
    await expect
      .poll(() => zovo.clouds.chat.requests.map(({ command }) => command))
      .toContain('im_open_status.wslogin');
  });
});

describe('the real voice SDK', () => {
  const connected = (page: Page) => page.getByText('语音已连接');
  /** Longer than the engine waits before it counts a closed socket as lost. */
  const settle = () => new Promise((resolve) => setTimeout(resolve, 2500));

  async function join(page: Page) {
    await page.getByRole('navigation').getByRole('button', { name: '峡谷夜猫子' }).click();
    await page.getByRole('list', { name: '频道' }).getByText('挂机听歌', { exact: true }).dblclick();
    await connected(page).waitFor();
  }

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
    await join(main);
    await expect.poll(microphones).toEqual([1, 1]);
    expect(zovo.clouds.voice.joins).toBe(1);
  });

  test('repairs a broken socket without a new join', async () => {
    const { voice } = zovo.clouds;
    voice.cut();
    await expect.poll(() => voice.requests.map(({ command }) => command)).toContain('reconnect');
    await settle();
    expect([voice.joins, await microphones(), await connected(main).count()]).toEqual([1, [1, 1], 1]);
  });

  test('stays out after a kick, and gives the microphone back', async () => {
    const { voice } = zovo.clouds;
    for (const user of voice.users) voice.kick(user, 'banned');
    await connected(main).waitFor({ state: 'detached' });
    await settle();
    expect([voice.joins, voice.users, await microphones()]).toEqual([1, [], [1, 0]]);
  });

  test('joins once in each of two windows of one account, and the later one stays', async () => {
    const { voice } = zovo.clouds;
    await join(main);
    const other = await openPage('another computer');
    const token = await main.evaluate('localStorage.zovo_access_token');
    await other.addInitScript(`localStorage.zovo_access_token = '${token}'`);
    await other.goto(`${ORIGIN}/discover`);
    await join(other);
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
    await main.getByRole('list', { name: '频道' }).getByText('挂机听歌', { exact: true }).dblclick();
    await main.getByText('加入语音频道失败').waitFor();
    voice.refusesSockets = false;
    await settle();
    expect([voice.joins, voice.users]).toEqual([3, []]);
  });
});

// Last: it judges all that the page has done by now.
describe('the content policy', () => {
  test('has refused the real SDKs nothing', async () => {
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
