import type { Bridge } from '../../bridge/channels.ts';
import { accounts } from '../../standins/service/seed/people.ts';
import { startApplication, watchProcessor } from './application.ts';
import type { Figure } from './figure.ts';

const ROUTES = [
  'home',
  'accelerator',
  'channels/101',
  'channels/102/recruit',
  'order-voice',
  'service-order',
  'cdk',
  'terms',
  'privacy',
  'i/ABCDEF',
  'discover',
];
const VISITS = 50;
const SECONDS = 20;

/** Measures the main window's resource use over a long session. */
export async function measure(): Promise<Figure[]> {
  const application = await startApplication();
  const main = await application.signIn(accounts[0] as (typeof accounts)[number]);
  await main.getByText('搜索社区...').waitFor();

  const roundTrip = await main.evaluate(async () => {
    const times: number[] = [];
    for (let i = 0; i < 1000; i += 1) {
      const start = performance.now();
      await (globalThis as unknown as Bridge).system.get();
      times.push(performance.now() - start);
    }
    return times.sort((a, b) => a - b)[500] ?? Number.NaN;
  });

  const cdp = await main.context().newCDPSession(main);
  const memory = async () => {
    // DevTools retains everything that the page logs.
    await cdp.send('Runtime.discardConsoleEntries');
    await cdp.send('HeapProfiler.collectGarbage');
    return (await cdp.send('Runtime.getHeapUsage')).usedSize;
  };
  const visitAll = async () => {
    for (const route of ROUTES) {
      await main.evaluate((path) => (globalThis as unknown as Bridge).appNavigation.openInMain(path), route);
      await main.waitForURL((url) => url.pathname.startsWith(`/${route}`), { waitUntil: 'commit' });
      await main.waitForTimeout(30);
    }
  };
  // Warm up one-time allocations: the query cache, pictures, and JIT-compiled code.
  for (let visit = 0; visit < 2 * VISITS; visit += 1) await visitAll();
  const before = await memory();
  for (let visit = 0; visit < VISITS; visit += 1) await visitAll();
  const growth = 100 * ((await memory()) / before - 1);

  const busy = await watchProcessor(main);
  await main.waitForTimeout(3000);
  const start = await busy();
  await main.waitForTimeout(SECONDS * 1000);
  const share = (100 * ((await busy()) - start)) / SECONDS;

  await application.close();
  return [
    { name: 'Round trip to the desktop process', value: roundTrip, unit: 'ms', aim: 2 },
    { name: 'Processor share of the idle main window', value: share, unit: '%', aim: 0.5 },
    { name: `Memory growth after ${VISITS} visits to every page`, value: growth, unit: '%', aim: 5 },
  ];
}
