/*
 * Measures the companions pane in the running application: returning to its cards, opening a
 * coach's details, the memory that repeated openings leave behind, and the processor use of an
 * open payment view. Presses are timed inside the page, so that Playwright's messages do not add
 * to them. The order matters: the pane is shown once before returns are timed, and the details are
 * opened 25 times before the heap is compared.
 */
import type { Page } from 'playwright-core';
import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication, watchProcessor } from './application.ts';
import { type Figure, median } from './figure.ts';

const CASHIER_SECONDS = 20;

/** Clicks the element, and returns the times of the click and of the first frame with `count` matches of `wanted`. */
const pressUntil = (page: Page, pressed: string, wanted: string, count: number) =>
  page.locator(pressed).evaluate(
    async (element: HTMLElement, { wanted, count }) => {
      const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
      const shown = () =>
        [...document.querySelectorAll(wanted)].filter((one) => one.checkVisibility({ visibilityProperty: true }));
      performance.clearResourceTimings();
      const start = performance.now();
      element.click();
      while (shown().length < count) await frame();
      await frame();
      const end = performance.now();
      const reads = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
      // NaN when the press requested no coach, as may happen for the pane, where only the time
      // since the press is used.
      const answered = reads.find(({ name }) => /\/api\/coaches\/\d+$/.test(name))?.responseEnd ?? Number.NaN;
      return { sincePress: end - start, sinceAnswer: end - answered };
    },
    { wanted, count },
  );

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const main = await application.signIn(accounts[0]);
  const showPane = () => pressUntil(main, 'button:has-text("陪玩服务")', 'article[aria-label$="的陪玩服务"]', 12);
  const showDetails = () => pressUntil(main, '[aria-label="查看柚子茶主页"]', '[aria-label="战友资料"]', 1);
  const closeDetails = async () => {
    // Waits for the start of the private messages, so that the view has loaded them before it
    // closes.
    await main.getByText('私信记录的开头').waitFor();
    await main.keyboard.press('Escape');
  };

  // The first showing is not timed, because the figure is for a pane shown before.
  await showPane();
  const returns: number[] = [];
  for (let round = 0; round < 7; round += 1) {
    await main.locator('button:has-text("任务悬赏")').click();
    await main.waitForTimeout(300);
    returns.push((await showPane()).sincePress);
  }

  const cdp = await main.context().newCDPSession(main);
  // Adds the opening times to the caller's array; the warm-up passes none, so its times are
  // dropped.
  const heapAfter = async (openings: number, times: number[] = []) => {
    for (let round = 0; round < openings; round += 1) {
      times.push((await showDetails()).sinceAnswer);
      await closeDetails();
    }
    await main.waitForTimeout(500);
    // Without a collection, garbage not yet freed would count as growth.
    await cdp.send('HeapProfiler.collectGarbage');
    return (await cdp.send('Runtime.getHeapUsage')).usedSize;
  };
  // Warm up: the first openings load and compile code, which stays in memory.
  const before = await heapAfter(25);
  const openings: number[] = [];
  const after = await heapAfter(50, openings);

  await showDetails();
  await main.getByRole('button', { name: '立即找TA玩' }).click();
  await main.getByText('支付宝扫码付款').waitFor();
  await main.waitForTimeout(1000);
  const processorTime = await watchProcessor(main);
  const start = await processorTime();
  await main.waitForTimeout(CASHIER_SECONDS * 1000);
  // Processor seconds per second of waiting: 0.3 s in 20 s is 0.015, reported as 1.5 %.
  const share = ((await processorTime()) - start) / CASHIER_SECONDS;
  await application.close();

  return [
    { name: 'Companions: 12 cards of a pane shown before', value: median(returns), unit: 'ms', aim: 50 },
    { name: 'Companions: details after their answer', value: median(openings), unit: 'ms', aim: 100 },
    {
      name: 'Companions: memory after 50 openings of the details',
      value: (after / before - 1) * 100,
      unit: '%',
      aim: 5,
    },
    { name: 'Companions: main-thread share of an open cashier', value: share * 100, unit: '%', aim: 2 },
  ];
}
