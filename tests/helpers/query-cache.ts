// Reaches into a page's query cache, for waits that nothing on the screen would end.
import type { QueryClient } from '@tanstack/react-query';
import type { Page } from 'playwright-core';

/** The cache of the provider above the page's main area. */
const cacheOf = (page: Page) =>
  page
    .locator('main')
    .first()
    .evaluateHandle((element) => {
      let fiber = Object.entries(element).find(([key]) => key.startsWith('__reactFiber'))?.[1];
      while (!fiber.memoizedProps?.client?.getQueryCache) fiber = fiber.return;
      return (fiber.memoizedProps.client as QueryClient).getQueryCache();
    });

/** Runs the page's next poll of the service at once. A query without a polling interval is not refetched. */
export async function pollNow(page: Page): Promise<void> {
  const cache = await cacheOf(page);
  await cache.evaluate((queries) => {
    for (const query of queries.getAll()) {
      const polling = query.observers.find(({ options: { enabled, refetchInterval: interval } }) => {
        return enabled !== false && (typeof interval === 'function' ? interval(query) : interval);
      });
      void polling?.refetch();
    }
  });
  await cache.dispose();
}

/** Waits for the answer on the user's membership of the open guild. Until then its voice channels refuse entry. */
export async function waitForMembership(page: Page): Promise<void> {
  const cache = await cacheOf(page);
  await page.waitForFunction(
    (queries) => queries.findAll({ queryKey: ['guild-membership'], type: 'active' }).some(({ state }) => state.data),
    cache,
  );
  await cache.dispose();
}
