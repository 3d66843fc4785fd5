/*
 * Measures the voice engine and a bare list of people, without the rest of the application. The
 * page's script is bundled in memory and injected into an empty document, where it starts by
 * itself. Two readings ten seconds apart then give the processor share and the needless redraws as
 * differences, so that the cost of starting up drops out.
 */
import { build } from 'rolldown';
import { launchBrowser } from '../launch-browser.ts';
import type { Figure } from './figure.ts';

const SECONDS = 10;

export async function measure(): Promise<Figure[]> {
  const { output } = await build({
    input: 'scripts/bench/voice-page.tsx',
    write: false,
    platform: 'browser',
    external: 'trtc-sdk-v5',
    transform: { define: { 'process.env.NODE_ENV': '"production"' } },
    output: { codeSplitting: false },
    logLevel: 'silent',
  });
  const browser = await launchBrowser();
  const page = await browser.newPage();
  // Some storage APIs are denied to a page without an origin.
  await page.route('**', (route) => route.fulfill({ contentType: 'text/html', body: '<body></body>' }));
  // No server is needed, as the route above answers the request.
  await page.goto('http://localhost/');
  await page.addScriptTag({ content: output[0].code, type: 'module' });
  const cdp = await page.context().newCDPSession(page);
  // Thread ticks count the time that the thread really runs, so waiting for a busy machine isn't
  // included.
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' });
  const read = async () => {
    const { metrics } = await cdp.send('Performance.getMetrics');
    // A missing metric becomes NaN, which fails the aim, where 0 would meet it.
    const busy = metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN;
    const count = await page.evaluate<{ drawn: number; changed: number }>('({ ...count })');
    return { busy, ...count };
  };
  await page.waitForTimeout(3000);
  const before = await read();
  await page.waitForTimeout(SECONDS * 1000);
  const after = await read();
  await browser.close();
  if (after.changed === before.changed) throw new Error('Nobody speaks');
  const share = (100 * (after.busy - before.busy)) / SECONDS;
  // Each changed mark justifies one draw: 24 draws with 20 changes leave 4 needless ones.
  const needless = after.drawn - before.drawn - (after.changed - before.changed);
  return [
    { name: 'Main-thread share of a voice channel with 50 people', value: share, unit: '%', aim: 2 },
    { name: 'Rows redrawn without a change of their speaking mark', value: needless, unit: 'rows', aim: 0 },
  ];
}
