/*
 * Bundles the conversation page in memory, runs it in a browser with the styles of the built
 * pages, and calls the functions that the page puts on its global object. It reports how many rows
 * a new message redraws and how long a hidden list takes to show again. The pages must have been
 * built, as their CSS is read from disk.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { build } from 'rolldown';
import { launchBrowser } from '../launch-browser.ts';
import { type Figure, median } from './figure.ts';

const ROUNDS = 9;
const ASSETS = 'dist/pages/assets';

export async function measure(): Promise<Figure[]> {
  const { output } = await build({
    input: 'scripts/bench/conversation-page.tsx',
    write: false,
    platform: 'browser',
    // The CSS comes from the built pages.
    moduleTypes: { '.css': 'empty' },
    transform: { define: { 'process.env.NODE_ENV': '"production"' } },
    output: { codeSplitting: false },
    logLevel: 'silent',
  });
  const browser = await launchBrowser();
  const page = await browser.newPage({ viewport: { width: 1240, height: 925 } });
  // Answers each request with an empty page, so no server is needed. It has to be in place before
  // the navigation.
  await page.route('**', (route) => route.fulfill({ contentType: 'text/html', body: '<body></body>' }));
  await page.goto('http://localhost/');
  for (const file of readdirSync(ASSETS).filter((name) => name.endsWith('.css'))) {
    await page.addStyleTag({ content: readFileSync(`${ASSETS}/${file}`, 'utf8') });
  }
  await page.addScriptTag({ content: output[0].code, type: 'module' });
  await page.getByText('5000').waitFor();

  const drawn = () => page.evaluate<number>('count.drawn');
  // Read once the last row is there, so the first drawing stays out: 9 further draws over 9
  // messages give 1.
  const before = await drawn();
  for (let round = 0; round < ROUNDS; round += 1) await page.evaluate('hearOne()');
  const redrawn = ((await drawn()) - before) / ROUNDS;
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) times.push(await page.evaluate('showAgain()'));
  await browser.close();
  return [
    { name: 'Rows redrawn by one new message among 5,000', value: redrawn, unit: 'rows', aim: 1 },
    { name: 'Showing a hidden window of 5,000 messages again', value: median(times), unit: 'ms', aim: 100 },
  ];
}
