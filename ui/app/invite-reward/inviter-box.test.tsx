// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { findButton, testRoot, typeInto } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { InviterBox } from './inviter-box.tsx';

test('an invite code is sent once when its form is submitted twice in quick succession', async () => {
  const fetch = vi.fn(() => new Promise(() => {}));
  vi.stubGlobal('fetch', fetch);
  const root = testRoot();
  act(() =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <InviterBox status={{}} loading={false} />
      </QueryClientProvider>,
    ),
  );
  act(() => findButton('绑定')?.click());
  typeInto(document.querySelector('input'), 'abc123');
  const submit = () => document.querySelector('form')?.requestSubmit();
  await act(async () => void [submit(), submit()]);
  expect(fetch).toHaveBeenCalledOnce();
});
