/*
 * Measures, on the production build, how soon the login window and the main window show their
 * first content and how many gzipped kilobytes of script they had loaded by then. `measurePage`
 * reloads a window several times and takes the script list from the median round, then weighs
 * those files from the build's folder on disk. The chat SDK's chunks are told apart by their
 * source maps and get a figure of their own. The login window has to be measured before the
 * sign-in, which leads on to the main window.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import type { Page } from 'playwright-core';
import { accounts } from '../../standins/service/seed/people.ts';
import { PRODUCTION } from '../builds.ts';
import { startApplication } from './application.ts';
import type { Figure } from './figure.ts';

interface FirstContent {
  /**
   * Counted from the start of the navigation, as paint entries are.
   */
  ms: number;
  /**
   * URL paths such as `/assets/x.js`, which can be appended to `PAGES` as they are.
   */
  scripts: string[];
}

/** When the page had its first content, and the scripts that it had loaded by then. */
const FIRST_CONTENT = `new Promise((resolve) =>
  new PerformanceObserver((list) => {
    const paint = list.getEntriesByName('first-contentful-paint')[0];
    if (!paint) return;
    const scripts = performance.getEntriesByType('resource').filter((file) => file.responseEnd < paint.startTime);
    resolve({ ms: paint.startTime, scripts: scripts.map((file) => new URL(file.name).pathname).filter((name) => name.endsWith('.js')) });
  }).observe({ type: 'paint', buffered: true }))`;

const PAGES = `${PRODUCTION}/dist/pages`;

const gzippedKilobytes = (scripts: string[]) =>
  scripts.reduce((sum, script) => sum + gzipSync(readFileSync(PAGES + script)).length, 0) / 1000;

/** The chunks of the chat SDK, which the main window loads at start-up without waiting for it. */
const chatSdkScripts = () =>
  readdirSync(`${PAGES}/assets`)
    .filter((file) => file.endsWith('.js.map'))
    .filter((file) => {
      const { sources } = JSON.parse(readFileSync(`${PAGES}/assets/${file}`, 'utf8')) as { sources: string[] };
      // A chunk that mixes the SDK with other sources fails this test and stays among the window's
      // own scripts.
      return sources.every((source) => source.includes('lite-chat'));
    })
    .map((file) => `/assets/${file.replace(/\.map$/, '')}`);

async function measurePage(name: string, page: Page, aim: number): Promise<Figure[]> {
  const rounds: FirstContent[] = [];
  for (let round = 0; round < 5; round += 1) {
    // A reload first waits for whatever the previous document is still doing, which a new window doesn't.
    await page.waitForTimeout(1500);
    await page.reload();
    // The paint may already be over when this runs. The observer's `buffered` option still
    // delivers it.
    rounds.push((await page.evaluate(FIRST_CONTENT)) as FirstContent);
  }
  // Index 2 of five sorted rounds is the median, and time and scripts come from the same reload.
  const middle = rounds.sort((a, b) => a.ms - b.ms)[2] as FirstContent;
  const chatSdk = chatSdkScripts();
  const own = middle.scripts.filter((script) => script.startsWith('/assets/') && !chatSdk.includes(script));
  // An empty list would weigh 0 kB and meet the aim without having measured anything.
  if (own.length === 0) throw new Error(`${name} lists no loaded script`);
  return [
    { name: `${name}: scripts of the first screen`, value: gzippedKilobytes(own), unit: 'kB', aim },
    { name: `${name}: first content after a warm reload`, value: middle.ms, unit: 'ms', aim: 300 },
  ];
}

export async function measure(): Promise<Figure[]> {
  const application = await startApplication({ production: true });
  const login = await application.visiblePage('/login');
  const figures = await measurePage('Login window', login, 130);
  await login.getByRole('tab', { name: '账号登录' }).click();
  await login.getByLabel('手机号码').fill(accounts[0].phone);
  await login.getByLabel('密码').fill(accounts[0].password);
  await login.keyboard.press('Enter');
  figures.push(...(await measurePage('Main window', await application.visiblePage('/discover'), 250)));
  figures.push({
    name: 'Main window: chat SDK, loaded beside them',
    value: gzippedKilobytes(chatSdkScripts()),
    unit: 'kB',
  });
  await application.close();
  return figures;
}
