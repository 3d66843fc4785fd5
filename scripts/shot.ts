// A screenshot of a route, signed in.
import { resolve } from 'node:path';
import { parseArgs } from 'node:util';
import type { Page } from 'playwright-core';
import { openPreview } from './preview.ts';
import { fail, StepFailed } from './steps.ts';

const USAGE = `npm run shot -- /route [--as NAME|nobody] [--size 1240x720] [--scale 2] [--out FILE] [STEP]...
Steps, in the order given: --click TEXT, --right-click TEXT, --hover TEXT, --type TEXT, --press KEY, --wait MS`;

/** Finds an element by its text or label, preferring exact matches, and then the topmost layer. */
async function find(page: Page, text: string) {
  // With `exact` false, Playwright ignores case and accepts a part of the text. Hidden elements
  // never count.
  const named = (exact: boolean) =>
    page
      .getByText(text, { exact })
      .or(page.getByLabel(text, { exact }))
      .or(page.getByTitle(text, { exact }))
      .or(page.getByPlaceholder(text, { exact }))
      .filter({ visible: true });
  // The loose matches include the exact ones, so this wait covers both. It has to come first,
  // because count() doesn't wait and would find nothing on a page that is still rendering.
  await named(false).first().waitFor();
  const matches = (await named(true).count()) > 0 ? named(true) : named(false);
  // Of the matches inside a dialog, menu or listbox, the last in document order is taken as the
  // topmost. Without any, the first match on the page wins.
  const inLayers = matches.and(page.locator(':is([role=dialog], [role=alertdialog], [role=menu], [role=listbox]) *'));
  return (await inLayers.count()) > 0 ? inLayers.last() : matches.first();
}

const STEPS: Record<string, (page: Page, value: string) => Promise<void>> = {
  click: async (page, text) => (await find(page, text)).click(),
  'right-click': async (page, text) => (await find(page, text)).click({ button: 'right' }),
  hover: async (page, text) => (await find(page, text)).hover(),
  type: (page, text) => page.keyboard.type(text),
  press: (page, key) => page.keyboard.press(key),
  wait: (page, ms) => page.waitForTimeout(Number(ms)),
};

const names = ['as', 'size', 'scale', 'out', ...Object.keys(STEPS)];
/**
 * The tokens keep the order and the repeats of the steps. `values` would keep only the last of
 * `--click A --click B`.
 */
const { values, positionals, tokens } = parseArgs({
  options: Object.fromEntries(names.map((name) => [name, { type: 'string' } as const])),
  allowPositionals: true,
  tokens: true,
});
const [route] = positionals;
const [width, height] = (values.size ?? '1240x925').split('x').map(Number);
if (!route?.startsWith('/') || !width || !height) fail([new StepFailed(USAGE)]);
/**
 * `/workspace/income` in process 4321 gives `shots/workspace-income-4321.png`; the process id
 * keeps simultaneous runs from overwriting each other.
 */
const file = resolve(values.out ?? `shots/${route.slice(1).replace(/\W+/g, '-')}-${process.pid}.png`);

try {
  const preview = await openPreview();
  // Undefined leaves the choice to the default account of `open`, while null stays signed out.
  const as = values.as === 'nobody' ? null : values.as;
  const page = await preview.open(route, { as, size: { width, height }, scale: Number(values.scale ?? 1) });
  try {
    for (const token of tokens) {
      if (token.kind !== 'option' || !STEPS[token.name]) continue;
      await STEPS[token.name]?.(page, token.value ?? '');
      // The next step may look for something that this one has only just made the page load.
      await preview.settle(page);
    }
  } finally {
    // Also after a failed step: the screenshot shows why.
    await preview.shot(page, file);
    console.log(file);
    await preview.close();
  }
} catch (error) {
  fail([error]);
}
