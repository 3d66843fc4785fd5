// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { createCompanionOrder } from './order-requests.ts';

test('the same booking from a reopened dialog, while the first request runs, yields the same order', async () => {
  let booked = 0;
  vi.stubGlobal('fetch', async ({ method }: Request) => {
    if (method === 'POST') booked += 1;
    return Response.json({ code: 0, data: method === 'POST' ? { id: booked, status: 0 } : { list: [], total: 0 } });
  });
  const book = () => createCompanionOrder({ id: 7 }, { game: '英雄联盟', service: '陪玩上分', hours: 1 }, () => {});
  expect(await Promise.all([book(), book()])).toMatchObject([{ id: 1 }, { id: 1 }]);
});
