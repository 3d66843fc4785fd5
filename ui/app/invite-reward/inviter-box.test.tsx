// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { findButton, testRoot, typeInto } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { toasts } from '../../service/window/toast-store.ts';
import { InviteRewardModal } from './invite-reward-modal.tsx';
import { InviterBox } from './inviter-box.tsx';

// The tests share one query client, so a status cached by one would otherwise reach the next.
afterEach(() => queryClient.clear());

/** Types a code, and returns the function that submits it. */
function typeCode() {
  const root = testRoot();
  act(() =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <InviterBox status={{}} loading={false} />
      </QueryClientProvider>,
    ),
  );
  // The button is pressed before the input is looked up, because the lookup happens once and
  // typing needs the field to be there.
  act(() => findButton('绑定')?.click());
  typeInto(document.querySelector('input'), 'abc123');
  // The form is looked up again at every call, so a submit after it has gone does nothing instead
  // of throwing.
  return () => document.querySelector('form')?.requestSubmit();
}

test('an invite code is sent once when its form is submitted twice in quick succession', async () => {
  // This request never settles, so the second submit meets the first one still in flight.
  const fetch = vi.fn(() => new Promise(() => {}));
  vi.stubGlobal('fetch', fetch);
  const submit = typeCode();
  // Both submits run in the same act callback without a render in between, so a guard that waits
  // for re-rendered state would let the second one through.
  await act(async () => void [submit(), submit()]);
  expect(fetch).toHaveBeenCalledOnce();
});

test('an invite code counts although the answer was lost', async () => {
  // The submission fails with 504 while the status says the code was redeemed, so success can be
  // learned only from a GET.
  vi.stubGlobal('fetch', async ({ method }: Request) =>
    method === 'GET'
      ? Response.json({ code: 0, data: { has_redeemed: true } })
      : Response.json({ message: '请重试' }, { status: 504 }),
  );
  const submit = typeCode();
  await act(async () => submit());
  // Matching against an array also checks its length, so exactly one toast may be present.
  await vi.waitFor(() => expect(toasts.get()).toMatchObject([{ message: '邀请码绑定成功' }]));
});

test('a typed invite code stays while a failed status is loaded again', async () => {
  vi.useFakeTimers();
  // Registered at once, so real timers come back even if the test fails halfway.
  onTestFinished(() => void vi.useRealTimers());
  // Fails every request, the one for the invite code as well as the one for the status.
  vi.stubGlobal('fetch', async () => Response.json({}, { status: 502 }));
  act(() =>
    testRoot().render(
      <QueryClientProvider client={queryClient}>
        <InviteRewardModal open onClose={() => {}} />
      </QueryClientProvider>,
    ),
  );
  // Ten seconds leave time for the first load to fail before the code is typed, and thirty more
  // let later attempts run. Checking that the same element is still connected matters, because a
  // field that was removed and rendered again would be a different one.
  await act(() => vi.advanceTimersByTimeAsync(10_000));
  act(() => findButton('绑定')?.click());
  const field = document.querySelector('input');
  typeInto(field, 'abc123');
  await act(() => vi.advanceTimersByTimeAsync(30_000));
  expect([field?.isConnected, field?.value]).toEqual([true, 'abc123']);
});
