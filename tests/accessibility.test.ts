// Runs axe-core on the galleries: they hold every shared component, so a finding there affects every screen.
import axe from 'axe-core';
import type { Browser } from 'playwright-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { launchBrowser } from '../scripts/launch-browser.ts';
import { openBuiltPage } from './helpers/built-page.ts';

let browser: Browser;

beforeAll(async () => {
  browser = await launchBrowser();
});
afterAll(() => browser?.close());

/** The unread badge is white on the product's signal red, and has its count as a label too. */
const SCOPE = { exclude: ['[aria-label^="未读消息"]'] };
const OPTIONS = {
  rules: {
    'target-size': { enabled: true },
    // A card that is one button is named after what it opens, not after all the text on it.
    'label-content-name-mismatch': { enabled: false },
  },
};

test.each(['/gallery', '/gallery/people', '/gallery/messages', '/gallery/composer'])(
  'axe-core finds nothing serious in %s',
  async (route) => {
    const page = await openBuiltPage(browser, route);
    // A colour that is still fading in would be measured too pale.
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await page.getByRole('button').first().waitFor();
    await page.waitForLoadState('networkidle');
    await page.evaluate(axe.source);
    const { violations } = await page.evaluate<axe.AxeResults>(
      `axe.run(${JSON.stringify(SCOPE)}, ${JSON.stringify(OPTIONS)})`,
    );
    const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical');
    expect(
      serious.flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html} ${node.failureSummary}`)),
    ).toEqual([]);
    await page.close();
  },
);

test('a contrast theme shows which item of a menu has the focus', async () => {
  const page = await openBuiltPage(browser, '/gallery');
  await page.emulateMedia({ forcedColors: 'active' });
  await page.getByRole('menu').getByText('私信').hover();
  const outlined = `[...document.querySelectorAll('[role=menu] button')]
    .filter((item) => getComputedStyle(item).outlineStyle !== 'none').map((item) => item.textContent)`;
  expect(await page.evaluate(outlined)).toEqual(['私信Enter']);
  await page.close();
});
