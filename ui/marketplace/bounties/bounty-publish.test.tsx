// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { findButton, testRoot, typeInto } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { UnclearOutcome } from '../../service/send-once.ts';
import { toast } from '../../service/window/toast-store.ts';
import { BountyPublish } from './bounty-publish.tsx';
import type { NewBounty } from './bounty-requests.ts';

vi.mock('../../service/window/toast-store.ts');

let fail = (_failure: Error) => {};
let showLate = () => {};

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async () => Response.json({ code: 0, data: { balance: 10_000 } }));
});

function publishForm(viewerId: string) {
  const root = testRoot();
  const onPublish = (_bounty: NewBounty, onLate: () => void) => {
    showLate = onLate;
    return new Promise<void>((_, reject) => {
      fail = reject;
    });
  };
  return {
    async open() {
      act(() =>
        root.render(
          <QueryClientProvider client={queryClient}>
            <BountyPublish viewerId={viewerId} onPublish={onPublish} onClose={() => {}} />
          </QueryClientProvider>,
        ),
      );
      await act(() => vi.advanceTimersByTimeAsync(10));
    },
    close: () => act(() => root.render(null)),
  };
}

const title = () => document.querySelector('input') as HTMLInputElement;
const publish = () => act(() => findButton('托管赏金并发布')?.click());

test('a publication that fails after its dialog was closed is reported in a toast, and its text is kept', async () => {
  const form = publishForm('1');
  await form.open();
  typeInto(title(), '写了很久的标题');
  publish();
  form.close();
  await act(async () => fail(new Error('余额不足')));
  expect(toast).toHaveBeenCalledExactlyOnceWith('error', '余额不足', undefined);
  await form.open();
  expect(title().value).toBe('写了很久的标题');
  expect(document.body.textContent).toContain('余额不足');
  form.close();
  await form.open();
  expect(title().value).not.toBe('写了很久的标题');
});

test('a publication in doubt survives a look at the own bounties, and its late result is announced', async () => {
  const form = publishForm('2');
  await form.open();
  typeInto(title(), '写了很久的标题');
  publish();
  await act(async () => fail(new UnclearOutcome('可能已发布')));
  form.close();
  await form.open();
  expect(title().value).toBe('写了很久的标题');
  expect(document.body.textContent).toContain('可能已发布');

  typeInto(title(), '改过的标题');
  act(() => showLate());
  expect(title().value).toBe('改过的标题');
  expect(document.body.textContent).toContain('上一份悬赏已发布');
});
