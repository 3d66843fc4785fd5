// @vitest-environment happy-dom
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { findButton, testRoot } from '../../kit/test-dom.ts';
import type { ScreenShareOptions } from '../voice.ts';

const offered = vi.hoisted(() => {
  const sources = [
    { id: 'window:1', name: '聊天', type: 'window' },
    { id: 'window:2', name: '游戏', type: 'window' },
    { id: 'screen:1', name: '屏幕 1', type: 'screen' },
    { id: 'screen:2', name: '屏幕 2', type: 'screen' },
  ];
  // The picker is imported only after these globals exist, so its modules find the desktop bridge
  // when they load.
  Object.assign(globalThis, { ipc: {}, screenShare: { listSources: async () => sources } });
  return sources;
});

const { ScreenSharePicker } = await import('./screen-share-picker.tsx');

// Visiting the other tab and coming back must select the running source again, not the first of
// its kind: window:2, not window:1. The last case is a source that is no longer offered.
test.each([
  ['window:2', '游戏', ['屏幕', '程序']],
  ['screen:2', '屏幕 2', ['程序', '屏幕']],
  ['window:9', undefined, []],
])('the settings of a running share of %s start with the source %s', async (sourceId, name, visitedTabs) => {
  // 1080p differs from the picker's initial 720p, so finding it in the result shows that it came
  // from `running`.
  const running: ScreenShareOptions = { sourceId, resolution: '1080p', frameRate: 15, shareAudio: false };
  const onStart = vi.fn();
  const picker = (
    <ScreenSharePicker open running={running} hasScreenShareDurationCard onClose={vi.fn()} onStart={onStart} />
  );
  const root = testRoot();
  await act(async () => root.render(<QueryClientProvider client={new QueryClient()}>{picker}</QueryClientProvider>));
  const press = (label: string) => act(() => findButton(label)?.click());
  for (const label of [...visitedTabs, '60帧', '开始共享']) press(label);
  const source = offered.find((one) => one.name === name);
  const changed = { source, resolution: '1080p', frameRate: 60, shareAudio: false };
  // With window:9 nothing is selected, which disables the start button, so the click reports
  // nothing.
  expect(onStart.mock.calls).toEqual(source ? [[changed]] : []);
});
