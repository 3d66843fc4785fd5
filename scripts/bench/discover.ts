import type { Page } from 'playwright-core';
import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication, watchProcessor } from './application.ts';
import { countCardRedraws } from './card-redraws.ts';
import { type Figure, median } from './figure.ts';

const UNIVERSITIES = 3000;
const ROUNDS = 9;
/** Long enough to include the slow polls, and not to be dominated by the one garbage collection after start-up. */
const IDLE_SECONDS = 60;
/** Long enough for two polls of the rooms. */
const WATCH_MS = 11_000;
const DISCOVER_REQUEST = /\/api\/(rooms\?.*status|guilds\/discover|games\/official|banners|universities)/;

// Selectors, not roles: a role query computes the hidden page's styles, which discards the layout that it keeps.
const railEntry = (page: Page, name: string) => page.locator(`nav [aria-label^="${name}"]`);

/** From the press in the rail to the frame that shows the lobby. */
const timeReturn = (page: Page) =>
  railEntry(page, '发现').evaluate(async (entry: HTMLElement) => {
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    const start = performance.now();
    entry.click();
    do await frame();
    while (
      !document.querySelector('[data-discover-pane] article footer')?.checkVisibility({ contentVisibilityAuto: true })
    );
    await new Promise((resolve) => setTimeout(resolve));
    return performance.now() - start;
  });

/** The slowest keystroke of a search that first matches everything, then narrows, and is deleted again. */
const timeKeys = (page: Page) =>
  page.getByLabel('搜索学校', { exact: true }).evaluate(async (input: HTMLInputElement) => {
    const times: number[] = [];
    for (const text of ['第', '第2', '第27', '第275', '第27', '第2', '第', '']) {
      const start = performance.now();
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(input, text);
      input.dispatchEvent(new Event('input', { bubbles: true }));
      await Promise.resolve();
      document.body.getBoundingClientRect();
      times.push(performance.now() - start);
      await new Promise((resolve) => setTimeout(resolve, 80));
    }
    return Math.max(...times);
  });

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const main = await application.signIn(accounts[0]);
  let requests = 0;
  main.on('request', (request) => {
    if (DISCOVER_REQUEST.test(request.url())) requests += 1;
  });
  const lobby = () => main.getByRole('article', { name: '熟人局' }).waitFor();
  await lobby();
  const busy = await watchProcessor(main);
  await main.waitForTimeout(3000);
  const busyBefore = await busy();
  await main.waitForTimeout(IDLE_SECONDS * 1000);
  const idleShare = (100 * ((await busy()) - busyBefore)) / IDLE_SECONDS;

  const returns: number[] = [];
  let requestsWhileAway = 0;
  for (let round = 0; round < ROUNDS; round += 1) {
    await railEntry(main, '峡谷夜猫子').click();
    await main.locator('[aria-label=频道]').waitFor();
    requests = 0;
    await main.waitForTimeout(round === 0 ? WATCH_MS : 300);
    requestsWhileAway += requests;
    returns.push(await timeReturn(main));
  }

  await main.route('**/api/universities?*', (route) => {
    const first = (Number(new URL(route.request().url()).searchParams.get('page')) - 1) * 100;
    const items = Array.from({ length: 100 }, (_, place) => first + place).map((id) => ({
      id,
      name: `第${id}理工大学`,
      guild_id: id % 10 ? undefined : id,
    }));
    const headers = { 'access-control-allow-origin': '*' };
    return route.fulfill({ headers, json: { code: 0, data: { items, total: UNIVERSITIES } } });
  });
  await main.getByRole('button', { name: '高校社区' }).click();
  await main.getByText('已经到底啦').waitFor();
  const keys: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) keys.push(await timeKeys(main));

  await main.getByRole('button', { name: '组队大厅' }).click();
  await main.addInitScript(countCardRedraws('[data-discover-pane]'));
  await main.reload();
  await lobby();
  await main.waitForTimeout(2000);
  const drawn = await main.evaluate<number>('redraws');
  await main.waitForTimeout(WATCH_MS);
  // NaN if the counter missed the first render, since a count of 0 would then prove nothing.
  const redraws = drawn > 0 ? (await main.evaluate<number>('redraws')) - drawn : Number.NaN;

  await application.close();
  return [
    { name: 'Main-thread share of the idle lobby, after settling', value: idleShare, unit: '%', aim: 0.5 },
    { name: 'Cards drawn again by two unchanged polls of the rooms', value: redraws, unit: '', aim: 0 },
    { name: 'Returning to the discover page', value: median(returns), unit: 'ms', aim: 50 },
    { name: 'Requests of the discover page while another is shown', value: requestsWhileAway, unit: '', aim: 0 },
    { name: `Slowest key of a search in ${UNIVERSITIES} universities`, value: median(keys), unit: 'ms', aim: 16 },
  ];
}
