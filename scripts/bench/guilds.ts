/*
 * Measures how fast the main window switches between two large guilds and opens a channel's
 * context menu. Both timers run inside the page, so the round trips to the test process aren't
 * counted. Each round switches to the other guild, lets it settle, opens a menu there and closes
 * it again, and the medians of the rounds are reported.
 */
import type { Page } from 'playwright-core';
import { vastAccount } from '../../standins/service/seed/people.ts';
import { startApplication } from './application.ts';
import { type Figure, median } from './figure.ts';

const ROUNDS = 12;
const GUILDS = ['千人开黑大厅', '千人开黑分厅'] as const;

/** From the press in the rail to the frame that shows the guild's channels. */
const switchTo = (page: Page, name: string) =>
  page.evaluate(async (wanted) => {
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    // The heading alone isn't enough: the channel rows must be there as well.
    const isShown = () =>
      document.querySelector('aside h2')?.textContent === wanted && document.querySelectorAll('aside li').length > 10;
    const start = performance.now();
    document.querySelector<HTMLElement>(`nav [aria-label="${wanted}"]`)?.click();
    while (!isShown()) await frame();
    // The content was found within a frame callback, before its paint. The next callback comes
    // after that frame was drawn.
    await frame();
    return performance.now() - start;
  }, name);

/** From the right-click on a channel to the frame that shows its menu. */
const openChannelMenu = (page: Page) =>
  page.evaluate(async () => {
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    const row = [...document.querySelectorAll('[aria-label=频道] li button')].findLast((button) =>
      button.matches('.w-full'),
    );
    const start = performance.now();
    // The event has to bubble to reach handlers that sit on an ancestor of the row.
    row?.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, clientX: 200, clientY: 300 }));
    while (!document.querySelector('[role=menu]')) await frame();
    await frame();
    return performance.now() - start;
  });

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const main = await application.signIn(vastAccount);
  for (const name of GUILDS) await main.getByRole('button', { name }).waitFor();

  const switches: number[] = [];
  const menus: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    // Even rounds go to the first guild and odd rounds to the second, so each press after the
    // first leaves the other guild.
    switches.push(await switchTo(main, GUILDS[round % 2] as string));
    await main.waitForTimeout(300);
    menus.push(await openChannelMenu(main));
    // A menu left open would satisfy the next round's check at once.
    await main.keyboard.press('Escape');
  }
  await application.close();
  return [
    { name: 'Switching between two guilds of 300 channels', value: median(switches), unit: 'ms', aim: 100 },
    { name: 'Opening a menu among 300 channels', value: median(menus), unit: 'ms', aim: 50 },
  ];
}
