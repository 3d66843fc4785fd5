import type { Page } from 'playwright-core';
import { seat } from '../../standins/service/seed/guilds.ts';
import { accounts } from '../../standins/service/seed/people.ts';
import type { Channel } from '../../standins/service/world.ts';
import { startApplication, watchProcessor } from './application.ts';
import type { Figure } from './figure.ts';

const SECONDS = 10;
const WATCHES = 50;

/** React stores an element's last props on it: different props mean that its tile re-rendered. */
const countRedraws = (page: Page) =>
  page.evaluate(async (seconds) => {
    const grid = document.querySelector('[data-participant-count]') as Element;
    const read = () =>
      [...grid.querySelectorAll('article')].map((tile) => ({
        drawing: Object.entries(tile).find(([name]) => name.startsWith('__reactProps'))?.[1],
        speaking: tile.querySelector('.speaking-pulse') !== null,
      }));
    const count = { changed: 0, needless: 0 };
    // The starting state is only a reference and adds nothing to either count.
    let before = read();
    const compare = () => {
      const now = read();
      for (const [place, { drawing, speaking }] of now.entries()) {
        // A changed mark explains a redraw, so new props count as needless only where the mark
        // stayed the same. A tile at a place that had none before compares with undefined, and so
        // counts as changed.
        if (speaking !== before[place]?.speaking) count.changed += 1;
        else if (drawing !== before[place]?.drawing) count.needless += 1;
      }
      before = now;
    };
    const observer = new MutationObserver(compare);
    // Added and removed nodes trigger a comparison. A redraw that leaves the nodes alone is
    // noticed at the next comparison, where several of them at one tile count once.
    observer.observe(grid, { subtree: true, childList: true });
    await new Promise((resolve) => setTimeout(resolve, seconds * 1000));
    observer.disconnect();
    // Picks up the redraws since the last change of nodes.
    compare();
    return count;
  }, SECONDS);

/** Ends with the preview showing its thumbnail again. */
const watchAndLeave = (page: Page) =>
  page.evaluate(async (watches) => {
    // Polls without a limit: if the selector never matches, the measurement doesn't end.
    const until = async (selector: string) => {
      for (;;) {
        const found = document.querySelector<HTMLElement>(selector);
        if (found) return found;
        await new Promise((resolve) => setTimeout(resolve, 10));
      }
    };
    for (let round = 0; round < watches; round += 1) {
      (await until('[aria-label=观看共享]')).click();
      // Leaving before the video exists would make a round that proves nothing about retained
      // elements.
      await until('video[title$=屏幕共享]');
      (await until('[aria-label=停止观看]')).click();
    }
    await until('article img[src^="data:image/png"]');
  }, WATCHES);

/** Includes detached video elements that are still retained. */
async function countVideos(page: Page): Promise<number> {
  const cdp = await page.context().newCDPSession(page);
  const { result } = await cdp.send('Runtime.evaluate', { expression: 'HTMLVideoElement.prototype' });
  // Without this, elements that merely await collection would count as retained.
  await cdp.send('HeapProfiler.collectGarbage');
  const { objects } = await cdp.send('Runtime.queryObjects', { prototypeObjectId: result.objectId as string });
  // The query returns a handle to an array inside the page, so its length has to be read there.
  const counted = await cdp.send('Runtime.callFunctionOn', {
    objectId: objects.objectId,
    functionDeclaration: 'function () { return this.length; }',
    returnByValue: true,
  });
  return counted.result.value;
}

export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const { guilds, users } = application.service.world;
  const hall = guilds.get('101')?.channels.find(({ name }) => name === '挂机听歌') as Channel;
  hall.max_users = 50;
  for (const user of [...users.values()].filter(({ id }) => id >= 2001).slice(0, 48)) seat(hall, user, 5);

  const page = await application.signIn(accounts[0]);
  const join = (name: string) => page.getByRole('list', { name: '频道' }).getByText(name, { exact: true }).dblclick();
  await page.getByRole('button', { name: '峡谷夜猫子' }).first().click();
  await join('五排上分');
  await watchAndLeave(page);
  // One belongs to the preview.
  const videos = (await countVideos(page)) - 1;

  await join(hall.name);
  await page.locator('[data-participant-count="50"]').waitFor();
  // Tiles that appear while the channel fills would count as changed, so counting starts later.
  await page.waitForTimeout(4000);
  const { changed, needless } = await countRedraws(page);
  // In a silent channel, zero needless redraws would prove nothing.
  if (changed === 0) throw new Error('Nobody speaks');
  const busy = await watchProcessor(page);
  const before = await busy();
  await page.waitForTimeout(SECONDS * 1000);
  // Busy time is taken in seconds: 0.3 more of them within 10 seconds give 3 %.
  const share = (100 * ((await busy()) - before)) / SECONDS;
  await application.close();
  return [
    { name: 'Main-thread share of a voice channel with 50 tiles', value: share, unit: '%', aim: 3 },
    { name: 'Tiles redrawn without a change of their speaking mark', value: needless, unit: 'tiles', aim: 0 },
    { name: `Video elements left after watching a share ${WATCHES} times`, value: videos, unit: 'elements', aim: 0 },
  ];
}
