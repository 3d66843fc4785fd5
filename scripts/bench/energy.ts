/*
 * Times the opening of the energy station and watches its idle processor use, its memory growth
 * and its scrolling cost, each as a figure with an aim. The helpers run inside the page, while
 * `measure` drives one signed-in window through the steps in a fixed order. Idle use comes first,
 * then the repeated openings, and the substituted shop list comes last, so that its 200 items
 * don't weigh on the earlier figures.
 */
import type { Page } from 'playwright-core';
import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication, watchProcessor } from './application.ts';
import { type Figure, median } from './figure.ts';

const ITEMS = 200;
const WATCH_SECONDS = 10;

/** From the press in the rail to the frame that has the tasks and no longer waits for artwork. */
const timeOpening = (page: Page) =>
  page.evaluate(async () => {
    const start = performance.now();
    document.querySelector<HTMLElement>('button[aria-label=能量补给站]')?.click();
    do await new Promise(requestAnimationFrame);
    while (!document.querySelector('[role=dialog]:not(.opacity-0) [aria-label=日常任务] li'));
    // The loop resumes inside a frame callback, before that frame is painted. A timer fires after
    // it, so the frame's own rendering is counted too.
    await new Promise((resolve) => setTimeout(resolve));
    return performance.now() - start;
  });

async function closeStation(page: Page): Promise<void> {
  await page.keyboard.press('Escape');
  // Without this wait the next opening could find the tasks of the dialog that is still closing.
  await page.waitForFunction('!document.querySelector("[aria-label=日常任务]")');
}

/** Scrolls the station by this much each frame, until the list has ended or its top is reached. Counts the frames. */
const scrollThrough = (page: Page, step: number) =>
  page.evaluate(async (pixels) => {
    const shop = document.querySelector('[aria-label=能量兑换]') as HTMLElement;
    const body = shop.closest('.overflow-y-scroll') as HTMLElement;
    const arrived = () => (pixels < 0 ? body.scrollTop === 0 : shop.lastElementChild?.textContent === '已经到底啦');
    let frames = 0;
    for (; !arrived(); frames += 1) {
      body.scrollTop += pixels;
      await new Promise(requestAnimationFrame);
    }
    return frames;
  }, step);

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const main = await application.signIn(accounts[0]);
  await main.getByRole('button', { name: '能量补给站' }).waitFor();
  const cdp = await main.context().newCDPSession(main);

  // Measured first, so that garbage collection after the many openings below doesn't count.
  await timeOpening(main);
  // Lets the work of the opening itself die down before the idle watch starts.
  await main.waitForTimeout(5000);
  const busy = await watchProcessor(main);
  const idleStart = await busy();
  await main.waitForTimeout(WATCH_SECONDS * 1000);
  const share = ((await busy()) - idleStart) / WATCH_SECONDS;
  await closeStation(main);

  // The length of `times` is the loop's counter, and a caller's array is filled in place, which is
  // how `openings` gets its 50 values.
  const heapAfter = async (openings: number, times: number[] = []) => {
    while (times.length < openings) {
      times.push(await timeOpening(main));
      await closeStation(main);
    }
    await cdp.send('HeapProfiler.collectGarbage');
    return (await cdp.send('Runtime.getHeapUsage')).usedSize;
  };
  // Warm up: the first openings load and compile code, which stays in memory.
  const warm = await heapAfter(20);
  const openings: number[] = [];
  // With 40 MB after the warm-up and 42 MB after 50 more openings this is 0.05, reported as 5 %.
  const growth = (await heapAfter(50, openings)) / warm - 1;

  await main.route('**/api/shop/items?*', (route) => {
    // Page 1 gives ids 0 to 9 and page 20 gives 190 to 199. Page 21 starts at 200 and is empty,
    // which ends the list.
    const first = (Number(new URL(route.request().url()).searchParams.get('page')) - 1) * 10;
    const data = Array.from({ length: first < ITEMS ? 10 : 0 }, (_, place) => first + place).map((id) => ({
      id,
      name: `商品 ${id}`,
      points_cost: id * 10,
    }));
    return route.fulfill({ headers: { 'access-control-allow-origin': '*' }, json: { code: 0, data } });
  });
  await timeOpening(main);
  await main.getByText('商品 0', { exact: true }).waitFor();

  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' });
  const scriptAndLayout = async () => {
    const { metrics } = await cdp.send('Performance.getMetrics');
    // The browser reports these durations as running totals in seconds, so two readings are
    // subtracted and scaled to milliseconds.
    return metrics
      .filter(({ name }) => /^(Script|Layout|RecalcStyle)Duration$/.test(name))
      .reduce((sum, { value }) => sum + value * 1000, 0);
  };
  const scrollStart = await scriptAndLayout();
  // The order matters: the way up starts where the way down ended, and from the top it would count
  // no frames.
  const frames = (await scrollThrough(main, 60)) + (await scrollThrough(main, -60));
  const perFrame = ((await scriptAndLayout()) - scrollStart) / frames;
  await application.close();

  return [
    {
      name: 'Energy: tasks of a station opened before',
      value: median(openings),
      unit: 'ms',
      aim: 100,
    },
    {
      name: 'Energy: main-thread share while both feed rows move, after settling',
      value: share * 100,
      unit: '%',
      aim: 3,
    },
    { name: `Energy: script and layout a frame, scrolling ${ITEMS} items`, value: perFrame, unit: 'ms', aim: 4 },
    { name: 'Energy: memory after 50 openings of the station', value: growth * 100, unit: '%', aim: 5 },
  ];
}
