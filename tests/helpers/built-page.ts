import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type { Browser, Page } from 'playwright-core';

const PAGES = 'dist/pages';

/** Opens a built page such as `/gallery/composer` in a browser, without desktop process or service. */
export async function openBuiltPage(browser: Browser, route: string): Promise<Page> {
  const page = await browser.newPage({ viewport: { width: 1240, height: 925 } });
  await page.route('**', (request) => {
    const file = join(PAGES, new URL(request.request().url()).pathname);
    return request.fulfill({ path: existsSync(file) && file !== `${PAGES}/` ? file : join(PAGES, 'index.html') });
  });
  await page.goto(`http://localhost${route}`);
  return page;
}
