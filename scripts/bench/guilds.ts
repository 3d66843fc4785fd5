import type { Page } from 'playwright-core';
import { vastAccount } from '../../standins/service/seed/people.ts';
import { startApplication } from './application.ts';
import type { Figure } from './figure.ts';

const ROUNDS = 12;
const GUILDS = ['千人开黑大厅', '千人开黑分厅'] as const;

/** From the press in the rail to the frame that shows the guild's channels. */
const switchTo = (page: Page, name: string) =>
  page.evaluate(async (wanted) => {
    const frame = () => new Promise((resolve) => requestAnimationFrame(resolve));
    const isShown = () =>
      document.querySelector('aside h2')?.textContent === wanted && document.querySelectorAll('aside li').length > 10;
    const start = performance.now();
    document.querySelector<HTMLElement>(`nav [aria-label="${wanted}"]`)?.click();
    while (!isShown()) await frame();
    await frame();
    return performance.now() - start;
  }, name);

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const main = await application.signIn(vastAccount);
  for (const name of GUILDS) await main.getByRole('button', { name }).waitFor();

  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    times.push(await switchTo(main, GUILDS[round % 2] as string));
    await main.waitForTimeout(300);
  }
  await application.close();
  const median = times.sort((a, b) => a - b)[ROUNDS / 2] ?? Number.NaN;
  return [{ name: 'Switching between two guilds of 300 channels', value: median, unit: 'ms', aim: 100 }];
}
