// @vitest-environment happy-dom
import { act, type ComponentType } from 'react';
import { describe, expect, test, vi } from 'vitest';
import { createStore } from '../kit/store.ts';
import { testRoot } from '../kit/test-dom.ts';
import { applyVoicePrefs } from '../service/preferences/voice-prefs.ts';
import { VoiceContext } from '../voice/react/use-voice.ts';
import type { VoiceContextValue } from '../voice/voice.ts';
import { SystemTab } from './system-tab.tsx';
import type { SettingsTabProps } from './use-tab-form.ts';
import { VoiceTab } from './voice/voice-tab.tsx';

const system = vi.hoisted(() => {
  const bridge = { get: () => new Promise(() => {}), set: vi.fn() };
  Object.assign(globalThis, { system: bridge });
  return bridge;
});
vi.mock('../service/window/toast-store.ts');

const click = (selector: string) => act(async () => document.querySelector<HTMLElement>(selector)?.click());

async function show(Tab: ComponentType<SettingsTabProps>, voice: Partial<VoiceContextValue> = {}) {
  const props: SettingsTabProps = { onDirtyChange: vi.fn(), saveRef: { current: null }, resetRef: { current: null } };
  const root = testRoot();
  await act(async () =>
    root.render(
      <VoiceContext value={createStore(voice as VoiceContextValue)}>
        <Tab {...props} />
      </VoiceContext>,
    ),
  );
  const leave = () => act(async () => root.unmount());
  return {
    leave,
    save: () => act(async () => props.saveRef.current?.()),
    reset: () => act(async () => props.resetRef.current?.()),
  };
}

describe('the system tab', () => {
  test('before the settings have loaded, a save sends only autostart and shows the response', async () => {
    system.set.mockResolvedValue({ autoStart: false, minimizeToTray: true });
    const tab = await show(SystemTab);
    await click('[aria-label=开机自动启动]');
    await tab.save();
    expect(system.set.mock.calls).toEqual([[{ autoStart: true }]]);
    expect([...document.querySelectorAll('[role=switch]')].map((one) => one.getAttribute('aria-checked'))).toEqual([
      'false',
      'true',
    ]);
  });
});

describe('the voice tab', () => {
  test.each([
    [
      ['reset', 'leave'],
      ['usb', ''],
    ],
    [['leave'], ['usb', '']],
    [['save', 'leave'], ['usb']],
  ] as const)('a chosen microphone after %j', async (steps, switches) => {
    const devices = [{ kind: 'audioinput', deviceId: 'usb', label: 'USB' }];
    const mediaDevices = Object.assign(new EventTarget(), { enumerateDevices: async () => devices });
    Object.defineProperty(navigator, 'mediaDevices', { value: mediaDevices, configurable: true });
    const setMicDevice = vi.fn();
    const tab = await show(VoiceTab, { setMicDevice, applyVoicePrefs });
    await click('[role=combobox][aria-label=麦克风]');
    await click('[role=option]:last-child');
    for (const step of steps) await tab[step]();
    expect(setMicDevice.mock.calls.flat()).toEqual(switches);
  });
});
