// Runs axe-core on the main screens, and on the galleries, which hold every shared component.
import axe from 'axe-core';
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { launchBrowser } from '../scripts/launch-browser.ts';
import { startTour } from '../scripts/tour/tour.ts';
import { equipTourist, tourist } from '../scripts/tour/tourist.ts';
import { openBuiltPage } from './helpers/built-page.ts';
import { startZovo } from './helpers/zovo.ts';

let browser: Browser;

beforeAll(async () => {
  browser = await launchBrowser();
});
afterAll(() => browser?.close());

/**
 * Colours that the design fixes: the unread badge is white on the signal red, and has its count as a label too; the row
 * of an offline user has 40 % opacity.
 */
const FIXED_COLOURS = ['[aria-label^="未读消息"]', 'button.opacity-40'];
const OPTIONS: axe.RunOptions = {
  resultTypes: ['violations'],
  rules: {
    'target-size': { enabled: true },
    // A card that is one button is named after what it opens, not after all the text on it.
    'label-content-name-mismatch': { enabled: false },
  },
};

/** In the uppermost modal dialog, or else in the whole page. */
async function seriousFindings(page: Page): Promise<string[]> {
  const violations = await page.evaluate(
    async ([exclude, options]) => {
      for (const animation of document.getAnimations()) if (animation instanceof CSSTransition) animation.finish();
      const dialog = [...document.querySelectorAll('[aria-modal=true]:not([inert] *)')].at(-1);
      const inPage = (globalThis as unknown as { axe: typeof axe }).axe;
      return (await inPage.run({ include: [dialog ?? document.documentElement], exclude }, options)).violations;
    },
    [FIXED_COLOURS, OPTIONS] as const,
  );
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) => nodes.map((node) => `${id}: ${node.html} ${node.failureSummary}`));
}

/** Every page, and what people open most from them. */
const isMainScreen = (path: string) =>
  !path.includes('/') || /\/(energy|backpack|settings|server-settings|details|post|member-menu|rules)$/.test(path);

test('axe-core finds nothing serious on the main screens', { timeout: 180_000 }, async () => {
  const zovo = await startZovo();
  onTestFinished(zovo.close);
  equipTourist(zovo.service.world);
  const page = await zovo.signIn(tourist);
  await page.getByText('搜索社区...').waitFor();
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await page.evaluate(axe.source);
  const findings: string[] = [];
  const tour = await startTour(page, zovo.service.world);
  await tour.walk({
    only: isMainScreen,
    async visit(path) {
      for (const finding of await seriousFindings(page)) findings.push(`${path}: ${finding}`);
    },
  });
  expect(findings).toEqual([]);
});

test.each(['/gallery', '/gallery/people', '/gallery/messages', '/gallery/composer'])(
  'axe-core finds nothing serious in %s',
  async (route) => {
    const page = await openBuiltPage(browser, route);
    // A colour that is still fading in would be measured too pale.
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await page.getByRole('button').first().waitFor();
    await page.waitForLoadState('networkidle');
    await page.evaluate(axe.source);
    expect(await seriousFindings(page)).toEqual([]);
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

test('the control with the focus is clear of the fading ends of a dialog that scrolls', async () => {
  const page = await openBuiltPage(browser, '/gallery');
  await page.setViewportSize({ width: 1240, height: 360 });
  await page.getByRole('button', { name: '创建房间', exact: true }).last().click();
  const dialog = page.getByRole('dialog', { name: '创建房间' });
  await dialog.hover(); // waits for the opening animation to end
  const hidden = await dialog.locator('.fade-ends').evaluate((scroller) => {
    const FOCUS_RING = 4;
    const { top, bottom } = scroller.getBoundingClientRect();
    // Upwards as well: a control at the end from which the focus comes needs no scrolling.
    const controls = [...scroller.querySelectorAll<HTMLElement>(':is(input, textarea, button):enabled')];
    if (controls.length === 0) return ['no control'];
    return [...controls, ...controls.toReversed()].flatMap((control) => {
      control.focus();
      const box = control.getBoundingClientRect();
      const isClear = box.top - FOCUS_RING >= top + 8 && box.bottom + FOCUS_RING <= bottom - 20;
      return isClear ? [] : `${control.ariaLabel ?? control.textContent} ${box.top - top} ${bottom - box.bottom}`;
    });
  });
  expect(hidden).toEqual([]);
  await page.close();
});
