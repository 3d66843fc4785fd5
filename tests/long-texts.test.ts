import type { Browser, Locator, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { launchBrowser } from '../scripts/launch-browser.ts';
import { openBuiltPage } from './helpers/built-page.ts';

let browser: Browser;

beforeAll(async () => {
  browser = await launchBrowser();
});
afterAll(() => browser?.close());

/** The elements out of which the text sticks once it is very long. */
const overflown = (text: Locator) =>
  text.first().evaluate((element) => {
    element.textContent = '很长的名字'.repeat(20);
    const around: Element[] = [];
    for (let box = element.parentElement; box; box = box.parentElement) around.push(box);
    return around.filter((box) => box.clientWidth > 0 && box.scrollWidth > box.clientWidth).map((box) => box.className);
  });

test.each<[string, string, (page: Page) => Locator]>([
  ['the song on a user card', '/gallery/people', (page) => page.locator('h3:has-text("正在") + div p')],
  ["a chosen option's hint", '/gallery', (page) => page.getByRole('combobox').getByText('PC', { exact: true })],
])('%s is cut off instead of sticking out', async (_text, route, find) => {
  const page = await openBuiltPage(browser, route);
  expect(await overflown(find(page))).toEqual([]);
  await page.close();
});
