// @vitest-environment happy-dom
import { act, type ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { testRoot } from '../kit/test-dom.ts';
import { PageBoundary } from './page-boundary.tsx';

/**
 * Read at each render, so a test can switch the page between crashing and working without
 * replacing the element.
 */
let broken = true;
function Page() {
  if (broken) throw new Error('unexpected data');
  return '峡谷夜猫子';
}
const Bar = ({ children }: { children: ReactNode }) => <>关闭{children}</>;

test('PageBoundary keeps the frame around a crashed page, and recovers on navigation or retry', async () => {
  // React logs errors caught by a boundary to the console, which would clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const page = document.createElement('div');
  const root = testRoot(page);
  const show = (path: string) =>
    act(() =>
      root.render(
        <PageBoundary path={path} frame={Bar}>
          <Page />
        </PageBoundary>,
      ),
    );
  await show('/channels/1');
  expect(page.textContent).toBe('关闭页面出错了重试');
  // Changed before the click, because retrying renders Page again at once.
  broken = false;
  await act(() => page.querySelector('button')?.click());
  expect(page.textContent).toBe('峡谷夜猫子');
  broken = true;
  // The new path resets the boundary, but the page throws again. The next path then recovers
  // through resetKey alone, with no click on retry.
  await show('/channels/2');
  broken = false;
  await show('/channels/3');
  expect(page.textContent).toBe('峡谷夜猫子');
});
