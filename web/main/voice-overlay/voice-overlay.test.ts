/*
 * Runs the voice overlay inside a simulated desktop process: messages are sent in the name of a
 * window, and the tests then inspect the fake windows and what they recorded. startInVoice brings
 * the overlay to its visible state, and each test disturbs it from there. The order of messages
 * within a test matters, because the overlay keeps its enabled flag, last data and page state
 * between them.
 */
import { describe, expect, test, vi } from 'vitest';
import { startSignedIn, stopTime } from '../../../tests/helpers/desktop-process.ts';

stopTime();

const member = (id: string, isSpeaking = false) => ({ id, name: id, avatar: '', isSpeaking, isMuted: false });
/**
 * Both members are silent, so the overlay is visible because of mode 'all'. An update merges its
 * change into this object, so a change made by one call is gone in the next.
 */
const inVoice = { connected: true, mode: 'all', editMode: false, members: [member('1'), member('2')] };

/**
 * Follows the order of a real start: enabling creates the window, the update supplies data, and
 * the overlay page's ready message makes it visible. Nothing is sent to the page before that last
 * step, so the first test can count messages from zero.
 */
async function startInVoice() {
  const desktop = await startSignedIn();
  const { windows, say } = desktop;
  const update = (change: object = {}) => say('MainWindow', 'voice-overlay:update', { ...inVoice, ...change });
  // Enabling alone creates the window, before there is any voice data, so that its page can load
  // ahead of time.
  say('MainWindow', 'voice-overlay:set-enabled', true);
  expect(windows.VoiceOverlayWindow).toBeDefined();
  update();
  // The ready message is accepted from the overlay's window alone, so the same message from the
  // main window must leave the overlay hidden.
  say('MainWindow', 'voice-overlay:ready');
  expect(windows.VoiceOverlayWindow?.isVisible()).toBe(false);
  say('VoiceOverlayWindow', 'voice-overlay:ready');
  return {
    ...desktop,
    update,
    // Both helpers look the window up at each call, so they also work after it has been destroyed
    // or replaced.
    isVisible: () => windows.VoiceOverlayWindow?.isVisible() ?? false,
    received: () => windows.VoiceOverlayWindow?.webContents.sent.length,
  };
}

describe('voice overlay', () => {
  test('shows the voice members, and receives only changes', async () => {
    const { windows, say, update, isVisible, received } = await startInVoice();
    expect(isVisible()).toBe(true);
    const { ignoresMouse, level } = windows.VoiceOverlayWindow?.recorded ?? {};
    expect([ignoresMouse, level, windows.MainWindow?.isFocused()]).toEqual([true, 'screen-saver', true]);
    // These updates are new objects with equal content. The comparison is deep, so the single
    // message counted is the one sent when the page became ready.
    update();
    update();
    expect(received()).toBe(1);
    update({ members: [member('1', true)] });
    expect(received()).toBe(2);

    // Mouse forwarding must follow visibility: a visible click-through overlay forwards pointer
    // moves, and hiding it turns forwarding off.
    const seen = (change: object) => {
      update(change);
      expect(windows.VoiceOverlayWindow?.recorded.forwardsMouse).toBe(isVisible());
      return isVisible();
    };
    expect(seen({ members: [] })).toBe(false);
    // In this mode at least one member must be speaking, and both are silent here.
    expect(seen({ mode: 'speaking' })).toBe(false);
    expect(seen({ mode: 'speaking', members: [member('1', true)] })).toBe(true);
    expect(seen({ connected: false })).toBe(false);
    expect(seen({})).toBe(true);
    say('MainWindow', 'voice-overlay:set-enabled', false);
    expect(isVisible()).toBe(false);
    // No update is needed in between: disabling hid the window but kept it, its page state and the
    // last data.
    say('MainWindow', 'voice-overlay:set-enabled', true);
    expect(isVisible()).toBe(true);
  });

  test('accepts mouse input only in edit mode, and stays where it was put', async () => {
    const { windows, say, update } = await startInVoice();
    update({ editMode: true });
    const overlay = windows.VoiceOverlayWindow;
    const free = () => [overlay?.isMovable(), overlay?.isFocusable()];
    expect([free(), overlay?.recorded.ignoresMouse]).toEqual([[true, true], false]);
    // The right edge lands at 1900, 20 short of the screen's 1920, so the move handler snaps x to
    // 1710 and saves it.
    overlay?.setBounds({ x: 1690, y: 40 });
    // The final true marks the end of the drag, which is when the new height of 200 is saved.
    say('VoiceOverlayWindow', 'voice-overlay:resize', 'bottom', 200, true);
    update();
    expect([free(), overlay?.recorded.ignoresMouse]).toEqual([[false, false], true]);

    // A dead page cannot be reused, so its window is destroyed and a new one is created at once,
    // as voice is still connected. The new window takes its bounds from the settings, which is how
    // this test sees what was saved.
    overlay?.webContents.emit('render-process-gone', {}, { reason: 'killed', exitCode: 1 });
    expect(windows.VoiceOverlayWindow).not.toBe(overlay);
    expect(windows.VoiceOverlayWindow?.getBounds()).toEqual({ x: 1710, y: 40, width: 210, height: 200 });
    // The replacement stays hidden until its own page is ready, since creating a window resets
    // that flag.
    say('VoiceOverlayWindow', 'voice-overlay:ready');
    expect(windows.VoiceOverlayWindow?.isVisible()).toBe(true);
  });

  test('on a scaled display, which reports a pixel more than was set, its height does not creep', async () => {
    const { windows, update } = await startInVoice();
    const overlay = windows.VoiceOverlayWindow as NonNullable<typeof windows.VoiceOverlayWindow>;
    // Each reading is one pixel larger than what was set. The width of 211 makes every update
    // write the bounds again, so a height read back from the window would grow to 303 in three
    // rounds.
    vi.spyOn(overlay, 'getBounds').mockImplementation(() => {
      const bounds = overlay.getNormalBounds();
      return { ...bounds, width: bounds.width + 1, height: bounds.height + 1 };
    });
    for (let round = 0; round < 3; round += 1) update();
    expect(overlay.getNormalBounds()).toMatchObject({ width: 210, height: 300 });
  });

  // The overlay starts at y 370 with its bottom at 670. The top grip keeps that bottom: 670 - 400
  // = 270, and a height of 10 is raised to 70, giving 670 - 70 = 600. The bottom grip keeps y and
  // stops at the maximum of 600.
  test.each([
    ['top', 400, { y: 270, height: 400 }],
    ['top', 10, { y: 600, height: 70 }],
    ['bottom', 5000, { y: 370, height: 600 }],
  ])('the %s grip dragged to a height of %d gives %j, and only while it is edited', async (edge, height, bounds) => {
    const { windows, say, update } = await startInVoice();
    const drag = (from: 'MainWindow' | 'VoiceOverlayWindow') => {
      say(from, 'voice-overlay:resize', edge, height, true);
      return windows.VoiceOverlayWindow?.getBounds();
    };
    expect(drag('VoiceOverlayWindow')).toMatchObject({ y: 370, height: 300 });
    update({ editMode: true });
    // Even in edit mode a resize sent by another window is ignored.
    expect(drag('MainWindow')).toMatchObject({ y: 370, height: 300 });
    expect(drag('VoiceOverlayWindow')).toMatchObject(bounds);
  });

  test('returns to the top after losing always-on-top, an unlock or a display change', async () => {
    const { windows, powerMonitor, screen } = await startInVoice();
    for (const disturb of [
      () => windows.VoiceOverlayWindow?.setAlwaysOnTop(false),
      () => powerMonitor.emit('unlock-screen'),
      () => screen.setDisplays({ x: 0, y: 0, width: 2560, height: 1440 }),
    ]) {
      // Clearing the recorded level first proves that the disturbance itself caused the window to
      // be raised again; otherwise the value from the start would satisfy the check.
      if (windows.VoiceOverlayWindow) windows.VoiceOverlayWindow.recorded.level = '';
      disturb();
      expect(windows.VoiceOverlayWindow?.recorded).toMatchObject({ alwaysOnTop: true, level: 'screen-saver' });
    }
  });

  test('closes on sign-out, and returns when a quit is cancelled', async () => {
    const { app, windows, say, update, pass } = await startInVoice();
    const { AccHelperClient } = await import('../acceleration/client.ts');
    // A failed stop makes the application refuse to quit, which is the cancellation this test
    // needs.
    const stop = vi.spyOn(AccHelperClient.prototype, 'stop').mockResolvedValue({ ok: false, error: '忙' });
    say('MainWindow', 'acc:set-session', 'session', 'token', 1);
    app.quit();
    // An update that arrives while quitting must not bring the destroyed window back.
    update();
    expect(windows.VoiceOverlayWindow).toBeUndefined();
    await pass(100);
    // The refused quit recreates the window from the data still held, without a new update.
    expect(windows.VoiceOverlayWindow).toBeDefined();

    stop.mockResolvedValue({ ok: true });
    say('MainWindow', 'auth:logout');
    await pass(100);
    // Signing out also cleared the enabled flag, so data alone creates nothing until the overlay
    // is enabled again.
    say('LoginWindow', 'voice-overlay:update', inVoice);
    expect(windows.VoiceOverlayWindow).toBeUndefined();
    say('LoginWindow', 'voice-overlay:set-enabled', true);
    expect(windows.VoiceOverlayWindow).toBeDefined();
  });
});
