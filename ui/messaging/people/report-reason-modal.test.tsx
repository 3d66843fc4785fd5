// @vitest-environment happy-dom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { testRoot, typeInto } from '../../kit/test-dom.ts';
import { client } from '../../service/client.ts';
import { ReportReasonModal } from './report-reason-modal.tsx';

/**
 * Returns the first match, and an empty `text` matches any element. The cast hides a failed
 * search, which then shows up as an error where the result is used.
 */
const find = <T extends HTMLElement>(selector: string, text = '') =>
  [...document.querySelectorAll<T>(selector)].find((one) => one.textContent?.includes(text)) as T;
const choose = (reason: string) => act(() => find('label', reason).click());
/**
 * The asynchronous `act` lets the request and the state changes after it finish before the checks.
 */
const send = () => act(async () => find('footer button', '举报').click());

test('the report dialog keeps its text until the service accepts the report', async () => {
  // With `fetch` failing, the dialog still has to offer reasons; those chosen below are in the
  // built-in list.
  Object.assign(globalThis, { fetch: () => Promise.reject(new TypeError('offline')) });
  const post = vi.spyOn(client, 'post').mockRejectedValueOnce({ code: 400, message: '举报过于频繁' });
  const onClose = vi.fn();
  const root = testRoot();
  const context = { source: 'members_panel', guild_id: '7' };
  await act(() =>
    root.render(
      <QueryClientProvider client={new QueryClient()}>
        <ReportReasonModal open onClose={onClose} target={{ type: 'user', id: '5' }} context={context} />
      </QueryClientProvider>,
    ),
  );

  await choose('其他原因');
  const words = find<HTMLTextAreaElement>('textarea');
  const write = (text: string) => typeInto(words, text);
  write('  ');
  // Spaces alone are no description, so the report can't be sent yet.
  expect(find<HTMLButtonElement>('footer button', '举报').disabled).toBe(true);
  write(' 刷外挂广告 ');
  // This hides the text area but keeps its text, which the body below still carries, trimmed, as
  // `detail`.
  await choose('垃圾广告');
  await send();
  expect(find('[role=alert]').textContent).toBe('举报过于频繁');
  expect(onClose).not.toHaveBeenCalled();

  post.mockResolvedValueOnce({ data: { code: 0 } } as never);
  await send();
  expect(post.mock.lastCall?.[0].body).toEqual({
    target_type: 'user',
    target_id: '5',
    reason: '垃圾广告',
    detail: '刷外挂广告',
    context,
  });
  // One call after two attempts: the refused one left the dialog open.
  expect(onClose).toHaveBeenCalledTimes(1);
});
