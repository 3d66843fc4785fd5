/*
 * Types a sentence and sends it, seven times over, beside a long conversation in a built gallery
 * page, and reports the main-thread time per key. It drives the page alone, without the
 * application or its service.
 */
import { openBuiltPage } from '../../tests/helpers/built-page.ts';
import { launchBrowser } from '../launch-browser.ts';
import { type Figure, median } from './figure.ts';

const TEXT = 'wan shang ba dian ban kai hei, lai de kou yi, hui kai tuan de you xian! ';
const ROUNDS = 7;

/** Measures typing beside a conversation of 5,000 messages. */
export async function measure(): Promise<Figure[]> {
  const browser = await launchBrowser();
  const page = await openBuiltPage(browser, '/gallery/messages?rows=5000');
  const field = page.getByRole('textbox');
  await field.click();
  await page.locator('[contenteditable]').waitFor();

  const cdp = await page.context().newCDPSession(page);
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' });
  const busy = async () => {
    const { metrics } = await cdp.send('Performance.getMetrics');
    // The metric is in seconds. If it is missing, NaN spreads to the figure instead of passing as
    // 0.
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN);
  };
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const before = await busy();
    await page.keyboard.type(TEXT, { delay: 20 });
    times.push((await busy()) - before);
    // Lost or altered keys would make the time meaningless. This also relies on Enter below
    // emptying the field for the next round.
    if ((await field.innerText()) !== TEXT) throw new Error('Something else was typed');
    await page.keyboard.press('Enter');
  }
  await browser.close();
  return [
    {
      name: 'Main-thread time of a key typed beside 5,000 messages',
      value: median(times) / TEXT.length,
      unit: 'ms',
      aim: 8,
    },
  ];
}
