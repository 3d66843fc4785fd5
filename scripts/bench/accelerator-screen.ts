/*
 * Measures the accelerator screen in the running application: how fast it appears, how many
 * elements change during a run, and how much processor time that takes. The steps build on each
 * other, since the screen must be open before a run can start, and the run must be going before it
 * is watched.
 */
import { accounts } from '../../standins/service/seed/people.ts';
import { accelerationEnvironment } from '../acceleration.ts';
import { startApplication, watchProcessor } from './application.ts';
import type { Figure } from './figure.ts';

const WATCHED_S = 8;

export async function measure(): Promise<Figure[]> {
  // Has to be set before the application starts, so that it can take effect there.
  Object.assign(process.env, accelerationEnvironment());
  const application = await startApplication();
  const page = await application.signIn(accounts[0]);
  const entry = page.getByRole('button', { name: '加速器', exact: true });
  await entry.waitFor();
  await page.waitForTimeout(2000);

  // Clicks and times inside the page, so the trip between test and browser is not counted. The
  // extra frame lets the timer be painted.
  const drawn = await entry.evaluate(async (button: HTMLElement) => {
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    const start = performance.now();
    button.click();
    while (!document.querySelector('[role=timer]')) await frame();
    await frame();
    return performance.now() - start;
  });

  await page.getByRole('button', { name: '开始加速' }).click();
  // Waits for the first counted second, so starting up is not part of the watched time.
  await page.getByRole('button', { name: '00:00:01' }).waitFor();
  const processorTime = await watchProcessor(page);
  const before = await processorTime();
  const changed = await page.evaluate(async (seconds) => {
    const elements = new Set<Node | null>();
    // A text change reports the text node, so its parent element is counted instead. The set holds
    // each element once, however often it changes.
    new MutationObserver((changes) => {
      for (const { target } of changes) elements.add(target instanceof Element ? target : target.parentNode);
    }).observe(document.querySelector('main') as Node, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    });
    await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
    return elements.size;
  }, WATCHED_S);
  // Processor seconds as a share of the watched time: 0.16 in 8 seconds is 2%.
  const load = (((await processorTime()) - before) / WATCHED_S) * 100;

  await page.evaluate('accelerator.stop().then(() => accelerator.dispose())');
  await application.close();
  return [
    { name: 'From the rail to the drawn accelerator screen', value: drawn, unit: 'ms', aim: 100 },
    { name: 'Elements that change during a run: elapsed, remaining, delay, loss', value: changed, unit: '', aim: 4 },
    { name: 'Main-thread share of the accelerator screen during a run', value: load, unit: '%', aim: 2 },
  ];
}
