import { readdirSync, readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';

const PAGES = 'dist/pages';
/** A page lists no more requests than this. */
const MOST_ENTRIES = 250;

/** Counts the scripts with any of these texts that the page has loaded since its last navigation. */
export async function countLoadedScripts(page: Page, texts: string[]): Promise<number> {
  const scripts = readdirSync(`${PAGES}/assets`)
    .filter((name) => name.endsWith('.js'))
    .map((name) => ({ path: `/assets/${name}`, code: readFileSync(`${PAGES}/assets/${name}`, 'utf8') }));
  // A text that no script holds would count 0 and prove nothing.
  for (const text of texts) {
    if (!scripts.some(({ code }) => code.includes(text))) throw new Error(`No script of the pages holds "${text}"`);
  }
  const loaded = await page.evaluate(() =>
    performance.getEntriesByType('resource').map(({ name }) => new URL(name).pathname),
  );
  if (loaded.length >= MOST_ENTRIES) throw new Error('The page has loaded too much to list it all');
  if (!scripts.some(({ path }) => loaded.includes(path))) throw new Error('The page lists no loaded script');
  return scripts.filter(({ path, code }) => loaded.includes(path) && texts.some((text) => code.includes(text))).length;
}
