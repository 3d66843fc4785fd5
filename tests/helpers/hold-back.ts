import type { Page, Route } from 'playwright-core';

/** Holds the page's next request to the address back until the returned function is called. */
export async function holdBack(page: Page, address: string | RegExp): Promise<() => Promise<void>> {
  let take = (_: Route) => {};
  const held = new Promise<Route>((resolve) => {
    take = resolve;
  });
  await page.route(address, take, { times: 1 });
  return async () => (await held).continue();
}
