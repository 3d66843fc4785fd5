import { chromium } from 'playwright-core';
import { settings } from '../../standins/electron/browser.ts';
import { openBuiltPage } from '../../tests/built-page.ts';
import type { Figure } from './figure.ts';

const TEXT = 'wan shang ba dian ban kai hei, lai de kou yi, hui kai tuan de you xian! '.repeat(3);

/** Somebody types beside a conversation of 5,000 messages. */
export async function measure(): Promise<Figure[]> {
  const browser = await chromium.launch({ executablePath: settings.chromium });
  const page = await openBuiltPage(browser, '/gallery/messages?rows=5000');
  const field = page.getByRole('textbox');
  await field.click();
  await page.locator('[contenteditable]').waitFor();
  await page.keyboard.type(TEXT); // the code warms up
  await page.keyboard.press('Enter');

  const cdp = await page.context().newCDPSession(page);
  await cdp.send('Performance.enable', { timeDomain: 'threadTicks' });
  const busy = async () => {
    const { metrics } = await cdp.send('Performance.getMetrics');
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN);
  };
  const before = await busy();
  await page.keyboard.type(TEXT, { delay: 20 });
  const time = (await busy()) - before;
  const typed = await field.innerText();
  await browser.close();
  if (typed !== TEXT) throw new Error(`Typed something else: ${typed}`);
  return [{ name: '在 5 000 条消息旁每按一个键', value: time / TEXT.length, unit: 'ms', aim: 8 }];
}
