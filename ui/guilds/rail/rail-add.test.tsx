// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { testRoot, typeInto } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { RailAdd } from './rail-add.tsx';

/** The dialogs are loaded when first opened. */
const found = <T,>(look: () => T) => vi.waitUntil(look, { timeout: 10_000 });

// The creation request is held back while the user goes back and opens the join dialog, then
// released. The new guild must still be reported, and the join dialog must stay usable.
test('a guild that is created late closes no other dialog', async () => {
  // A placeholder for the type checker: the promise below runs its callback at once and puts its
  // resolver here.
  let create = () => {};
  const created = new Promise<void>((resolve) => {
    create = resolve;
  });
  vi.stubGlobal('fetch', async ({ method }: Request) => {
    // A POST hangs until create() is called and then answers with the id "101"; other requests get
    // an empty list immediately.
    if (method === 'POST') await created;
    return Response.json({ code: 0, data: method === 'POST' ? '101' : [] });
  });
  const onCreated = vi.fn();
  const root = testRoot();
  act(() =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <RailAdd onCreated={onCreated} />
      </QueryClientProvider>,
    ),
  );
  // Waits for the first match outside an inert subtree, which skips buttons that can't be used at
  // the moment. The text is a prefix, and the empty default fits any element.
  const press = async (selector: string, text = '') => {
    const button = await found(() =>
      [...document.querySelectorAll<HTMLElement>(selector)].find(
        (one) => one.textContent?.startsWith(text) && !one.closest('[inert]'),
      ),
    );
    await act(async () => button.click());
  };
  await press('[aria-label=添加服务器]');
  await press('[role=dialog] button', '创建服务器');
  await found(() => document.querySelector('[placeholder=请输入服务器名称]'));
  typeInto(document.querySelector('[placeholder=请输入服务器名称]'), '深夜食堂');
  await press('[role=dialog] button', '创建');
  await press('[role=dialog] button', '返回');
  await press('[role=dialog] button', '加入服务器');
  const joining = await found(() => document.querySelector('[role=dialog][aria-label=加入服务器]'));
  // Has to come after the join dialog was found, or there would be no later dialog for the late
  // answer to close.
  await act(async () => create());
  await vi.waitFor(() => expect(onCreated).toHaveBeenCalledWith('101'));
  expect(joining.closest('[inert]')).toBeNull();
});
