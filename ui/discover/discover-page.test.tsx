// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { Activity, act, useEffect } from 'react';
import { expect, test, vi } from 'vitest';
import { Dialog } from '../kit/layers/dialog.tsx';
import { PaneShown } from '../kit/layers/opening.tsx';
import { type Route, type Router, RouterProvider } from '../kit/router.ts';
import { createStore } from '../kit/store.ts';
import { testRoot } from '../kit/test-dom.ts';
import { queryClient } from '../service/query-client.ts';
import DiscoverPage from './discover-page.tsx';

/**
 * Collects the kind of each service whose effect ran while it was active. It is hoisted because
 * `vi.mock` is moved above the imports, and its factory refers to this array.
 */
const started = vi.hoisted((): string[] => []);
vi.mock('./discover-content.tsx', () => ({ DiscoverContent: () => null }));
// The mock renders its dialog whether or not it is active, so hiding it is left to the pane around
// it.
vi.mock('../screens.ts', () => ({
  ComradeServices({ kind, active }: { kind: string; active: boolean }) {
    useEffect(() => {
      if (active) started.push(kind);
    }, [kind, active]);
    return (
      <Dialog onClose={() => {}} title={kind}>
        <input />
      </Dialog>
    );
  },
}));

test('on a return to another tab, the last one neither starts again nor shows its dialog', () => {
  // The requests never settle, so no response changes the page during the test.
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  const root = testRoot();
  // The window's frame keeps the element too, so nothing but the context renders the page anew.
  const page = <DiscoverPage />;
  const router = createStore({} as Route);
  const visit = (address: string) => {
    const pattern = address.split('?')[0] ?? '';
    const shown = pattern === '/discover';
    // The route and the visibility change in one `act`, so the page is shown again with the new
    // route already set.
    act(() => {
      router.set({ pattern, address } as Route);
      root.render(
        <QueryClientProvider client={queryClient}>
          <RouterProvider value={router as unknown as Router}>
            <Activity mode={shown ? 'visible' : 'hidden'}>
              <PaneShown value={shown}>{page}</PaneShown>
            </Activity>
          </RouterProvider>
        </QueryClientProvider>,
      );
    });
  };
  // With no dialog in the document the chain gives undefined, which isn't null, so this is false,
  // just as for a dialog inside a hidden element.
  const isDialogShown = () => document.querySelector('[role=dialog]')?.closest('[hidden]') === null;

  visit('/discover?tab=bounty-hall');
  // `splice(0)` also empties the log, so each check sees only the starts since the one before.
  expect([started.splice(0), isDialogShown()]).toEqual([['bounties'], true]);
  visit('/accelerator');
  // This address names no tab and so leads to the lobby, while the page still remembers
  // `tab=bounty-hall` from its last visit. If effects ran with that old query, "bounties" would be
  // logged again here.
  visit('/discover');
  expect([started.splice(0), isDialogShown()]).toEqual([[], false]);
  visit('/discover?tab=bounty-hall');
  expect([started.splice(0), isDialogShown()]).toEqual([['bounties'], true]);
});
