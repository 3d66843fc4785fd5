// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { fakeClock } from '../../kit/fake-clock.ts';
import { createStore } from '../../kit/store.ts';
import { saveVoiceOverlayPrefs } from '../../service/preferences/voice-overlay-prefs.ts';
import { initialVoiceState } from '../../voice/voice.ts';
import { startVoiceOverlayFeed } from './voice-overlay-feed.ts';

// The steps build on each other: each expectation covers only what was sent since the one before,
// so reordering them changes the results.
test('the overlay feed sends changes at once, and repeats the state every 2 s while in voice', async () => {
  // Neither stored value is valid: the expectations below show that `0` reads as enabled and the
  // upper-case mode as 'all'.
  localStorage.setItem('zovo_voice_overlay_prefs', '{"enabled":0,"mode":"SPEAKING"}');
  const voice = createStore(initialVoiceState);
  const clock = fakeClock();
  const overlay = { setEnabled: vi.fn(), update: vi.fn(), ready() {}, resize() {}, onUpdate: () => () => {} };
  const end = startVoiceOverlayFeed(voice, overlay, clock);
  // `splice(0)` empties the recorded calls as it reads them, so an empty array means nothing was
  // sent since the last check.
  const told = () => overlay.update.mock.calls.splice(0).map(([data]) => data);
  expect(overlay.setEnabled.mock.lastCall).toEqual([true]);
  expect(told()).toEqual([{ connected: false, mode: 'all', editMode: false, members: [] }]);
  // While disconnected no timer runs, so even 5 s bring no repeat.
  await clock.pass(5000);
  expect(told()).toEqual([]);

  // An empty avatar must become the default picture, and `serverMute` alone must count as muted.
  const participants = [{ id: '1', name: '阿飞', avatar: '', isSpeaking: true, serverMute: true }];
  voice.set((now) => ({ ...now, connected: true, participants }));
  const avatar = '/images/default-avatar.png';
  const members = [{ id: '1', name: '阿飞', avatar, isSpeaking: true, isMuted: true }];
  const shown = { connected: true, mode: 'all', editMode: false, members };
  expect(told()).toEqual([shown]);
  // The volume isn't among the fields the feed compares.
  voice.set((now) => ({ ...now, localAudioVolume: 30 }));
  expect(told()).toEqual([]);
  // 4000 ms hold two repeats of 2000 ms, and the focus event adds the third.
  await clock.pass(4000);
  dispatchEvent(new Event('focus'));
  expect(told()).toEqual([shown, shown, shown]);

  // Disabling reports `connected: false` although the voice state is still connected, but the
  // members are still sent.
  saveVoiceOverlayPrefs({ enabled: false, mode: 'speaking', editMode: true });
  expect(overlay.setEnabled.mock.lastCall).toEqual([false]);
  expect(told()).toEqual([{ connected: false, mode: 'speaking', editMode: true, members }]);
  saveVoiceOverlayPrefs({ enabled: true, mode: 'speaking', editMode: false });
  // The preference change sends true, then leaving sends false before `connected` itself changes.
  voice.set((now) => ({ ...now, leaving: true }));
  expect(told().map(({ connected }) => connected)).toEqual([true, false]);

  end();
  expect(told()).toEqual([{ connected: false, mode: 'speaking', editMode: false, members: [] }]);
  expect(clock.waiting).toBe(0);
});
