import type { QueryClient } from '@tanstack/react-query';
import type { Page } from 'playwright-core';

/** Runs the page's next poll of the service at once. A query without a polling interval is not refetched. */
export const pollNow = (page: Page): Promise<void> =>
  page
    .getByRole('main', { includeHidden: true })
    .first()
    .evaluate((element) => {
      let fiber = Object.entries(element).find(([key]) => key.startsWith('__reactFiber'))?.[1];
      while (!fiber.memoizedProps?.client?.getQueryCache) fiber = fiber.return;
      for (const query of (fiber.memoizedProps.client as QueryClient).getQueryCache().getAll()) {
        const polling = query.observers.find(({ options: { enabled, refetchInterval: interval } }) => {
          return enabled !== false && (typeof interval === 'function' ? interval(query) : interval);
        });
        void polling?.refetch();
      }
    });
