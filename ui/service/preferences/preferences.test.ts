// @vitest-environment happy-dom
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { signInAs } from '../session/test-sign-in.ts';
import { followPreferences } from './preferences.ts';
import { applySoundPrefs, getSoundPrefs, loadSoundPrefs, playSound, SOUND_NAMES } from './sound.ts';
import { applyVoicePrefs, getVoicePrefs, loadVoicePrefs, onVoicePrefsReloaded } from './voice-prefs.ts';

const store = (key: string, record: unknown) => localStorage.setItem(key, JSON.stringify(record));
const played: string[] = [];

beforeEach(() => {
  localStorage.clear();
  sessionStorage.clear();
  loadSoundPrefs();
  loadVoicePrefs();
  played.length = 0;
  vi.useFakeTimers({ now: Date.now() + 1000 });
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    played.push(`${/[\w-]+(?=\.mp3)/.exec(this.src)} ${this.volume}`);
  });
});

describe('sound preferences', () => {
  it('plays the cues whose category is on, and the two that have none', () => {
    const categories = Object.fromEntries(Object.keys(getSoundPrefs().categories).map((name) => [name, false]));
    applySoundPrefs({ volume: 150, categories: { ...getSoundPrefs().categories, ...categories, micMute: true } });
    for (const cue of SOUND_NAMES) playSound(cue);
    expect(played).toEqual(['message-sent 1', 'mic-on 1', 'mic-off 1', 'mic-muted 1', 'error 1']);
    expect(getSoundPrefs().volume).toBe(150);
  });

  it('plays a cue once when it comes twice within 120 ms, unless forced', () => {
    playSound('message-received');
    vi.advanceTimersByTime(50);
    playSound('message-received');
    playSound('message-sent');
    playSound('message-received', { force: true, volumeOverride: 0.2 });
    expect(played.splice(0)).toEqual(['message-received 0.7', 'message-sent 0.7', 'message-received 0.2']);
    vi.setSystemTime(Date.now() - 3_600_000);
    playSound('message-received');
    expect(played).toHaveLength(1);
  });

  it('keeps the valid fields of a stored record', () => {
    store('zovo_sound_prefs', { volume: '80', categories: { micMute: false, userLeft: 3 } });
    loadSoundPrefs();
    expect(getSoundPrefs()).toMatchObject({ volume: 70, categories: { micMute: false, userConnect: true } });
  });
});

describe('voice preferences', () => {
  it.each([
    [
      { voiceMode: 'push-to-talk', pttShortcut: '  ' },
      { voiceMode: 'voice-activity', pttShortcut: 'F2' },
    ],
    [
      { voiceMode: 'push-to-talk', pttShortcut: ' F4 ', version: 3 },
      { voiceMode: 'push-to-talk', pttShortcut: 'F4' },
    ],
    [
      { micVolume: 60, speakerVolume: '60', aiDenoise: 1 },
      { micVolume: 60, speakerVolume: 100, aiDenoise: false },
    ],
  ])('repairs the stored voice record %j', (stored, repaired) => {
    store('zovo_voice_prefs', stored);
    loadVoicePrefs();
    expect(getVoicePrefs()).toMatchObject(repaired);
    expect(JSON.parse(localStorage.getItem('zovo_voice_prefs') ?? '')).toEqual({ ...getVoicePrefs(), version: 4 });
  });

  it('keeps a record per user, and notifies on a reload but not on a change', () => {
    const heard: number[] = [];
    const stop = onVoicePrefsReloaded(({ micVolume }) => heard.push(micVolume));
    signInAs(7);
    applyVoicePrefs({ ...getVoicePrefs(), micVolume: 30 });
    signInAs(8);
    loadVoicePrefs();
    signInAs(7);
    loadVoicePrefs();
    localStorage.setItem('zovo_voice_prefs:7', '{broken');
    loadVoicePrefs();
    stop();
    loadVoicePrefs();
    expect(heard).toEqual([100, 100, 30, 100]);
    expect(localStorage.getItem('zovo_voice_prefs:7')).toBe('{broken');
  });

  it('follows another window’s save for the same user, and notifies only if it differs', () => {
    signInAs(7);
    followPreferences();
    const heard: number[] = [];
    const stop = onVoicePrefsReloaded(({ micVolume }) => heard.push(micVolume));
    for (const [key, record] of [
      ['zovo_voice_prefs:7', { micVolume: 30 }],
      ['zovo_voice_prefs:7', { micVolume: 30, version: 4 }],
      ['zovo_voice_prefs:8', { micVolume: 80 }],
      ['zovo_sound_prefs:7', { volume: 15 }],
    ] as const) {
      store(key, record);
      dispatchEvent(new StorageEvent('storage', { key }));
    }
    stop();
    expect(heard).toEqual([100, 30]);
    expect([getVoicePrefs().micVolume, getSoundPrefs().volume]).toEqual([30, 15]);
  });
});
