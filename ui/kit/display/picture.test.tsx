// @vitest-environment happy-dom
import { act } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { testRoot } from '../test-dom.ts';
import { showWhileLoading } from './large-pictures.ts';
import { Picture, type PictureProps } from './picture.tsx';

// Each step of this test relies on the failures recorded by the one before it, so their order
// matters.
test('Picture tries its fallback once, then stays blank, and resets when the source changes', async () => {
  const place = document.createElement('div');
  const root = testRoot(place);
  const show = (props: PictureProps) => act(async () => root.render(<Picture {...props} />));
  // React listens for `error` on the image itself, so the event needn't bubble.
  const fail = () => act(async () => place.querySelector('img')?.dispatchEvent(new Event('error')));
  const shown = () => place.querySelector('img')?.getAttribute('src') ?? place.textContent;
  const onError = vi.fn();

  await show({ src: '/a.png', fallback: '/default.png', onError });
  await fail();
  expect(shown()).toBe('/default.png');
  // This failure is the fallback's own: with both addresses failed, the blank image is drawn, and
  // `onError` stays at one call because it reports only `src`.
  await fail();
  expect(shown()).toMatch(/^data:/);
  expect(onError).toHaveBeenCalledOnce();

  await show({ src: '/b.png', fallback: <i>无图</i> });
  expect(shown()).toBe('/b.png');
  await fail();
  expect(shown()).toBe('无图');

  // `/default.png` failed above, yet is tried again: a new `src` is a new key, which mounts the
  // component afresh with no failures recorded.
  await show({ src: null, fallback: '/default.png' });
  expect(shown()).toBe('/default.png');
});

// The last case needs URL parsing: that drops the leading space and the tab and lowercases the
// scheme, leaving `data:`, while the check itself ignores the case of `SVG`.
test.each([
  ['data:image/png;base64,AAAA', true],
  ['data:image/svg+xml,<svg/>', false],
  [' DA\tTA://image/SVG+xml;x,<svg/>', false],
])('Picture shows %j: %s', async (src, isShown) => {
  const place = document.createElement('div');
  const root = testRoot(place);
  await act(async () => root.render(<Picture src={src} />));
  expect(place.querySelector('img')?.getAttribute('src')).toBe(isShown ? src : 'data:,');
});

test('Picture shows its fallback for a picture with more pixels than a photo', async () => {
  const place = document.createElement('div');
  const root = testRoot(place);
  await act(async () => root.render(<Picture src="/a.png" fallback={<i>无图</i>} />));
  const image = place.querySelector('img') as HTMLImageElement;
  // 12,000 × 9000 is 108 million pixels, above the limit of 100 million, so even a `load` event
  // counts as a failure.
  Object.defineProperties(image, { naturalWidth: { value: 12_000 }, naturalHeight: { value: 9000 } });
  await act(async () => image.dispatchEvent(new Event('load')));
  expect(place.textContent).toBe('无图');
});

// At a height of 9000, these widths give 27 million and 108 million pixels, on either side of the
// limit.
test.each([
  [3000, 'true'],
  [12_000, 'false'],
])('a picture %i pixels wide shows while it still loads: %s', async (naturalWidth, loaded) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const place = document.createElement('div');
  await act(async () => testRoot(place).render(<Picture ref={showWhileLoading} src="/a.png" />));
  const image = place.querySelector('img') as HTMLImageElement;
  // Two polls pass while the width is still unknown, and the timer must survive them. No `load`
  // event is ever sent, so only polling can change `data-loaded`.
  vi.advanceTimersByTime(200);
  expect(image.dataset.loaded).toBe('false');
  Object.defineProperties(image, { naturalWidth: { value: naturalWidth }, naturalHeight: { value: 9000 } });
  vi.advanceTimersByTime(200);
  expect(image.dataset.loaded).toBe(loaded);
});
