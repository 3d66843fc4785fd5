// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { Picture, type PictureProps } from './picture.tsx';

test('Picture tries its fallback once, then stays blank, and resets when the source changes', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const place = document.createElement('div');
  const root = createRoot(place);
  const show = (props: PictureProps) => act(async () => root.render(<Picture {...props} />));
  const fail = () => act(async () => place.querySelector('img')?.dispatchEvent(new Event('error')));
  const shown = () => place.querySelector('img')?.getAttribute('src') ?? place.textContent;
  const onError = vi.fn();

  await show({ src: '/a.png', fallback: '/default.png', onError });
  await fail();
  expect(shown()).toBe('/default.png');
  await fail();
  expect(shown()).toMatch(/^data:/);
  expect(onError).toHaveBeenCalledOnce();

  await show({ src: '/b.png', fallback: <i>无图</i> });
  expect(shown()).toBe('/b.png');
  await fail();
  expect(shown()).toBe('无图');

  await show({ src: null, fallback: '/default.png' });
  expect(shown()).toBe('/default.png');
});
