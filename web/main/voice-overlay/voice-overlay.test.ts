import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { startSignedIn } from '../../../tests/desktop-process.ts';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'log').mockReturnValue();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const member = (id: string, isSpeaking = false) => ({ id, name: id, avatar: '', isSpeaking, isMuted: false });
const inVoice = { connected: true, mode: 'all', editMode: false, members: [member('1'), member('2')] };

async function startInVoice() {
  const desktop = await startSignedIn();
  const { windows, say } = desktop;
  const update = (change: object = {}) => say('main', 'voice-overlay:update', { ...inVoice, ...change });
  say('main', 'voice-overlay:set-enabled', true);
  expect(windows.overlay).toBeDefined();
  update();
  say('main', 'voice-overlay:ready');
  expect(windows.overlay?.isVisible()).toBe(false);
  say('overlay', 'voice-overlay:ready');
  return {
    ...desktop,
    update,
    isVisible: () => windows.overlay?.isVisible() ?? false,
    received: () => windows.overlay?.webContents.sent.length,
  };
}

test('it shows who is in voice, and hears of changes only', async () => {
  const { windows, say, update, isVisible, received } = await startInVoice();
  expect(isVisible()).toBe(true);
  const { ignoresMouse, level } = windows.overlay?.recorded ?? {};
  expect([ignoresMouse, level, windows.main?.isFocused()]).toEqual([true, 'screen-saver', true]);
  update();
  update();
  expect(received()).toBe(1);
  update({ members: [member('1', true)] });
  expect(received()).toBe(2);

  const seen = (change: object) => {
    update(change);
    return isVisible();
  };
  expect(seen({ members: [] })).toBe(false);
  expect(seen({ mode: 'speaking' })).toBe(false);
  expect(seen({ mode: 'speaking', members: [member('1', true)] })).toBe(true);
  expect(seen({ connected: false })).toBe(false);
  expect(seen({})).toBe(true);
  say('main', 'voice-overlay:set-enabled', false);
  expect(isVisible()).toBe(false);
  say('main', 'voice-overlay:set-enabled', true);
  expect(isVisible()).toBe(true);
});

test('only while it is edited it takes the mouse, and it stays where it was put', async () => {
  const { windows, say, update } = await startInVoice();
  update({ editMode: true });
  const overlay = windows.overlay;
  const free = () => [overlay?.isMovable(), overlay?.isResizable(), overlay?.isFocusable()];
  expect([free(), overlay?.recorded.ignoresMouse]).toEqual([[true, true, true], false]);
  overlay?.setBounds({ x: 1690, y: 40, height: 200 });
  update();
  expect([free(), overlay?.recorded.ignoresMouse]).toEqual([[false, false, false], true]);

  overlay?.webContents.emit('render-process-gone', {}, { reason: 'killed', exitCode: 1 });
  expect(windows.overlay).not.toBe(overlay);
  expect(windows.overlay?.getBounds()).toEqual({ x: 1710, y: 40, width: 210, height: 200 });
  say('overlay', 'voice-overlay:ready');
  expect(windows.overlay?.isVisible()).toBe(true);
});

test('whatever comes above it, it returns to the top', async () => {
  const { windows, powerMonitor, screen } = await startInVoice();
  for (const disturb of [
    () => windows.overlay?.setAlwaysOnTop(false),
    () => powerMonitor.emit('unlock-screen'),
    () => screen.setDisplays({ x: 0, y: 0, width: 2560, height: 1440 }),
  ]) {
    if (windows.overlay) windows.overlay.recorded.level = '';
    disturb();
    expect(windows.overlay?.recorded).toMatchObject({ alwaysOnTop: true, level: 'screen-saver' });
  }
});

test('it goes with the signed-in user, and returns when a quit is refused', async () => {
  const { app, windows, say, update, pass } = await startInVoice();
  const { AccHelperClient } = await import('../acceleration/client.ts');
  const stop = vi.spyOn(AccHelperClient.prototype, 'stop').mockResolvedValue({ ok: false, error: '忙' });
  say('main', 'acc:set-session', 'session', 'token', 1);
  app.quit();
  update();
  expect(windows.overlay).toBeUndefined();
  await pass(100);
  expect(windows.overlay).toBeDefined();

  stop.mockResolvedValue({ ok: true });
  say('main', 'auth:logout');
  await pass(100);
  say('login', 'voice-overlay:update', inVoice);
  expect(windows.overlay).toBeUndefined();
  say('login', 'voice-overlay:set-enabled', true);
  expect(windows.overlay).toBeDefined();
});
