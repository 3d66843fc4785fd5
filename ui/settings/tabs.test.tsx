// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act, type ComponentType } from 'react';
import { describe, expect, test, vi } from 'vitest';
import { createStore } from '../kit/store.ts';
import { findButton, testRoot } from '../kit/test-dom.ts';
import { applyVoicePrefs } from '../service/preferences/voice-prefs.ts';
import { queryClient } from '../service/query-client.ts';
import { setUser } from '../service/session/current-user.ts';
import { toast } from '../service/window/toast-store.ts';
import { VoiceContext } from '../voice/react/use-voice.ts';
import type { VoiceContextValue } from '../voice/voice.ts';
import { AccountDeletion } from './account/account-deletion.tsx';
import { PrivacyTab } from './privacy/privacy-tab.tsx';
import { ActivitySection } from './profile/activity-section.tsx';
import { SystemTab } from './system-tab.tsx';
import type { SettingsTabProps } from './use-tab-form.ts';
import { VoiceTab } from './voice/voice-tab.tsx';

/**
 * The module of `SystemTab` takes the bridge from `desktop` when it loads, so the stub has to be
 * in place before the imports run, which `vi.hoisted` ensures. `get` never answers and so keeps
 * the tab in its state before loading.
 */
const system = vi.hoisted(() => {
  const bridge = { get: () => new Promise(() => {}), set: vi.fn() };
  Object.assign(globalThis, { system: bridge });
  return bridge;
});
vi.mock('../service/window/toast-store.ts');

/**
 * The async act also flushes the promises a click starts. A selector without a match is skipped
 * silently, so a later expectation has to catch it.
 */
const click = (selector: string) => act(async () => document.querySelector<HTMLElement>(selector)?.click());

async function show(Tab: ComponentType<SettingsTabProps>, voice: Partial<VoiceContextValue> = {}) {
  // The tab fills the refs in; `save` and `reset` read them when called, so they run what the tab
  // has put there by then.
  const props: SettingsTabProps = { onDirtyChange: vi.fn(), saveRef: { current: null }, resetRef: { current: null } };
  const root = testRoot();
  await act(async () =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <VoiceContext value={createStore(voice as VoiceContextValue)}>
          <Tab {...props} />
        </VoiceContext>
      </QueryClientProvider>,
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
    // The response contradicts the click on autostart: the switches have to show what was
    // answered, not what was requested.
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

describe('the privacy tab', () => {
  test('a save whose read brings no record keeps what the user had closed', async () => {
    const closed = { allow_direct_messages: false, add_friend_everyone: false, show_activity_status: false };
    // The first read fills the tab, and the second, made for the save, brings no record. The save
    // then has to build on the values read before, or the closed switches could be sent as
    // something else.
    const answers = [closed, null];
    const sent: object[] = [];
    vi.stubGlobal('fetch', async (request: Request) => {
      if (request.method === 'PUT') sent.push(JSON.parse(await request.text()));
      return Response.json({ code: 0, data: request.method === 'GET' ? answers.shift() : null });
    });
    setUser({ id: 1, nickname: '夜航船' });
    const tab = await show(PrivacyTab);
    // The switches are disabled until the settings are read; a click before that would do nothing.
    await vi.waitFor(() => expect(document.querySelector('[role=switch]:disabled')).toBeNull());
    await click('[role=switch][aria-label=频道成员]');
    await tab.save();
    await vi.waitFor(() => expect(sent).toHaveLength(1));
    expect(sent[0]).toMatchObject({ ...closed, add_friend_channel_members: true });
    vi.unstubAllGlobals();
  });

  test('a save that starts during another one undoes no part of it, whatever the service answers', async () => {
    let record: object = { show_activity_status: true, allow_direct_messages: true };
    // Only the first PUT gets a delay, of 30 ms; `pop` gives undefined for the next. If both were
    // sent at once, the later one would finish first and the earlier would then replace the whole
    // record with its older values.
    const waits = [30];
    vi.stubGlobal('fetch', async (request: Request) => {
      if (request.method === 'PUT') {
        const body = JSON.parse(await request.text());
        await new Promise((resolve) => setTimeout(resolve, waits.pop()));
        record = body;
      }
      // The answer to a PUT carries null for a setting, which must not reach the switches.
      return Response.json({ code: 0, data: request.method === 'GET' ? record : { allow_direct_messages: null } });
    });
    setUser({ id: 2, nickname: '阿飞' });
    // `ActivitySection` saves its switch on the click, while the privacy switch waits for
    // `tab.save()`, so the second save starts while the first is still pending.
    const tab = await show((props) => (
      <>
        <ActivitySection />
        <PrivacyTab {...props} />
      </>
    ));
    const switches = { activity: '[aria-label=向他人显示活动状态]', messages: '[aria-label=允许非好友成员发送私信]' };
    await vi.waitFor(() => expect(document.querySelector('[role=switch]:disabled')).toBeNull());
    await click(switches.messages);
    await click(switches.activity);
    await tab.save();
    // Outlasts the 30 ms of the first PUT.
    await act(() => new Promise((resolve) => setTimeout(resolve, 40)));
    expect(record).toMatchObject({ show_activity_status: false, allow_direct_messages: false });
    const shown = Object.values(switches).map((one) => document.querySelector(one)?.getAttribute('aria-checked'));
    expect(shown).toEqual(['false', 'false']);
    vi.unstubAllGlobals();
  });
});

test('an account deletion whose answer is lost may have been requested, and the user is told how to take it back', async () => {
  // A rejected fetch leaves open whether the request arrived, so a plain failure message could
  // mislead the user.
  vi.stubGlobal('fetch', async () => Promise.reject(new TypeError('Failed to fetch')));
  await show(AccountDeletion);
  await act(async () => findButton('注销账号')?.click());
  await act(async () => findButton('确认注销')?.click());
  await vi.waitFor(() =>
    expect(toast).toHaveBeenLastCalledWith('error', expect.stringContaining('重新登录即可撤回'), 10_000),
  );
  vi.unstubAllGlobals();
});

describe('the voice tab', () => {
  // The second list holds the devices passed to `setMicDevice`. A choice is applied at once;
  // leaving without a save switches back, a reset does so immediately and leaving then adds no
  // further switch, and after a save the choice stays.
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
    // `configurable` lets the next row define the property again.
    Object.defineProperty(navigator, 'mediaDevices', { value: mediaDevices, configurable: true });
    const setMicDevice = vi.fn();
    const tab = await show(VoiceTab, { setMicDevice, applyVoicePrefs });
    await click('[role=combobox][aria-label=麦克风]');
    await click('[role=option]:last-child');
    for (const step of steps) await tab[step]();
    expect(setMicDevice.mock.calls.flat()).toEqual(switches);
  });
});
