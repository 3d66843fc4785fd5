// The production build with the real chat and voice SDKs, on the played clouds.
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest';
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
    for (const address of ['http://example.com:8080/', 'https://example.com:8443/', 'http://192.0.2.1:8080/']) {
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
  const panel = (page: Page) => page.getByRole('region', { name: '语音', exact: true });

  async function join(page: Page) {
    await page.getByRole('navigation').getByRole('button', { name: '峡谷夜猫子' }).click();
    await page.getByRole('list', { name: '频道' }).getByText('挂机听歌', { exact: true }).dblclick();
    await panel(page).getByText('语音已连接').waitFor();
  }

  test('joins', async () => {
    await join(main);
    expect(zovo.clouds.voice.joins).toBe(1);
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
