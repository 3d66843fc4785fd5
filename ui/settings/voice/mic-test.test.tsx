// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { testRoot } from '../../kit/test-dom.ts';
import { MicTest } from './mic-test.tsx';

/**
 * The button toggles the test, so the first press starts it and the second stops it.
 */
const press = () => document.querySelector<HTMLElement>('[aria-label=麦克风测试]')?.click();

// `opened` says whether the stream arrives before or after the stop. A missing `stop` means the
// component is unmounted instead of pressed.
test.each([
  ['the test is stopped', 'before', press],
  ['the tab is left', 'before', undefined],
  ['the tab is left', 'after', undefined],
] as const)('the microphone is released when %s, having opened %s that', async (_case, opened, stop) => {
  vi.stubGlobal(
    'AudioContext',
    class {
      createMediaStreamSource = () => ({ connect() {} });
      close = async () => {};
    },
  );
  vi.stubGlobal(
    'AnalyserNode',
    class {
      frequencyBinCount = 1;
      getByteTimeDomainData() {}
    },
  );
  const track = { stop: vi.fn() };
  let open = () => {};
  const stream = new Promise((resolve) => (open = () => resolve({ getTracks: () => [track] })));
  const getUserMedia = vi.fn(() => stream);
  Object.defineProperty(navigator, 'mediaDevices', { value: { getUserMedia }, configurable: true });

  const root = testRoot();
  act(() => root.render(<MicTest enumerateDevices={() => {}} />));
  expect(getUserMedia).not.toHaveBeenCalled();
  act(press);
  if (opened === 'before') await act(async () => open());
  expect(track.stop).not.toHaveBeenCalled();
  act(stop ?? (() => root.render(null)));
  // In the "before" cases the promise is already resolved, so this call changes nothing. In the
  // "after" case the stream arrives only now, with the component gone, and its track must still be
  // stopped exactly once.
  await act(async () => open());
  expect(track.stop).toHaveBeenCalledOnce();
});
