import type { Page } from 'playwright-core';
import { heldMemory } from '../tour/held-memory.ts';
import { watchStandingWork } from '../tour/standing-work.ts';
import { startTour, stopPaths } from '../tour/tour.ts';
import { equipTourist, tourist } from '../tour/tourist.ts';
import { startApplication, watchProcessor } from './application.ts';
import type { Figure } from './figure.ts';

const WARM_UP_VISITS = 6;
const VISITS = 50;
/** Where the visits take longer than this, fewer are made and their growth is scaled up. */
const VISITS_WITHIN_MS = 195_000;
/** After the tour the browser collects garbage and frees caches, at about 0.4 % of a processor for half a minute. */
const SETTLE_SECONDS = 30;
const IDLE_SECONDS = 60;

const standingWork = (page: Page) => page.evaluate<string[]>('standingWork()');

/** `list` with one entry removed for each equal entry of `other`. */
function without(list: string[], other: string[]): string[] {
  const rest = [...list];
  for (const entry of other) if (rest.includes(entry)) rest.splice(rest.indexOf(entry), 1);
  return rest;
}

/** Measures the main window's resource use over a long session. */
export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const { world } = application.service;
  equipTourist(world);
  const main = await application.signIn(tourist);
  await main.getByText('搜索社区...').waitFor();
  await main.addInitScript(watchStandingWork);
  await main.reload();
  await main.getByText('搜索社区...').waitFor();
  const tour = await startTour(main, world);
  const restInLobby = async () => {
    await tour.walk({ only: (path) => path === 'lobby' });
    await main.waitForTimeout(4000);
  };
  await restInLobby();
  const workBefore = await standingWork(main);

  const cdp = await main.context().newCDPSession(main);
  const memory = async () => {
    const { nodes } = await cdp.send('HeapProfiler.collectGarbage').then(() => cdp.send('Memory.getDOMCounters'));
    return { nodes, bytes: await heldMemory(cdp) };
  };
  // Warm up one-time allocations: the screens' modules, the query cache, pictures.
  for (let visit = 0; visit < WARM_UP_VISITS; visit += 1) await tour.walk();
  await restInLobby();
  const before = await memory();
  let visits = 0;
  for (const end = Date.now() + VISITS_WITHIN_MS; visits < VISITS && Date.now() < end; visits += 1) await tour.walk();
  await restInLobby();

  // Collecting the tour's garbage is no idle work.
  await cdp.send('HeapProfiler.collectGarbage');
  const busy = await watchProcessor(main);
  await main.waitForTimeout(SETTLE_SECONDS * 1000);
  const start = await busy();
  await main.waitForTimeout(IDLE_SECONDS * 1000);
  const share = (100 * ((await busy()) - start)) / IDLE_SECONDS;
  const leftOver = without(await standingWork(main), workBefore);
  for (const work of leftOver) console.error(`  left running: ${work}`);

  const after = await memory();
  const growth = (100 * (after.bytes / before.bytes - 1) * VISITS) / visits;

  await application.close();
  const tourName = `${VISITS} visits to all ${stopPaths.length} screens and dialogs`;
  const scaled = visits < VISITS ? `, scaled up from ${visits}` : '';
  return [
    {
      name: `Main-thread share of the idle main window, ${SETTLE_SECONDS} s after the tour`,
      value: share,
      unit: '%',
      aim: 0.5,
    },
    { name: `Memory growth without compiled code after ${tourName}${scaled}`, value: growth, unit: '%', aim: 5 },
    { name: 'DOM nodes left behind by each tour', value: (after.nodes - before.nodes) / visits, unit: 'nodes', aim: 5 },
    { name: 'Work left running by the tour', value: leftOver.length, unit: 'timers or animations', aim: 0 },
  ];
}
