// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { findButton, testRoot, typeInto } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { ServerLevelPanel } from './server-level-panel.tsx';

test('keeps the typed amount while other members boost the guild', async () => {
  const given: unknown[] = [];
  // Answers reads and posts alike, and records what was posted. The balance of 1000 covers the
  // typed 10; without it the button would stay disabled.
  vi.stubGlobal('fetch', async (request: Request) => {
    if (request.method === 'POST') given.push(await request.json());
    return Response.json({ code: 0, data: { balance: { balance: 1000 } } });
  });
  const root = testRoot();
  // Rendering into the same root updates the mounted panel, so its state has to survive the new
  // score.
  const show = (initialBoostScore: number) =>
    act(async () =>
      root.render(
        <QueryClientProvider client={queryClient}>
          <ServerLevelPanel guildId="1" isMember initialBoostScore={initialBoostScore} onOpenEnergySupply={() => {}} />
        </QueryClientProvider>,
      ),
    );
  await show(500);
  const field = document.querySelector('input');
  typeInto(field, '10');
  await show(700);
  expect(document.body.textContent).toContain('当前累计助力能量：700');
  // The balance counts as 0 until its request is answered, hence the wait.
  await vi.waitFor(() => expect(findButton('助力')?.disabled).toBe(false));
  act(() => findButton('助力')?.click());
  await vi.waitFor(() => expect(given).toEqual([{ points: 10 }]));
  // After success the field returns from the amount sent to the panel's first amount.
  await vi.waitFor(() => expect(field?.value).toBe('100'));
});
