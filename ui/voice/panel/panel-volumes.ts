import { createStore, type Observable } from '../../kit/store.ts';
import type { VoicePrefs } from '../../service/preferences/voice-prefs.ts';
import { shouldAutoRestoreMicFromSlider } from '../shortcuts.ts';
import type { VoiceContextValue } from '../voice.ts';
import { logFailure } from './log-failure.ts';

const restoreVolumeOrDefault = (remembered: number): number => (remembered > 0 ? remembered : 70);

const MIC_FACTS = ['micOn', 'micVolume', 'pttArmed', 'voiceMode'] as const;

/** One device's slider: shows 0 while the device is off, and remembers the volume to restore. */
class DeviceSlider {
  readonly shown;
  /** The slider is turning the device on. */
  restoring = false;
  #remembered: number;

  constructor(volume: number) {
    this.shown = createStore(volume);
    this.#remembered = volume;
  }

  set(volume: number): void {
    this.#remembered = volume;
    this.shown.set(volume);
  }

  lower(): void {
    this.#remembered = this.shown.get();
    this.shown.set(0);
  }

  raise(): number {
    this.shown.set(restoreVolumeOrDefault(this.#remembered));
    return this.shown.get();
  }

  follow(on: boolean): void {
    if (on && this.shown.get() === 0) this.raise();
    if (!on && this.shown.get() > 0) this.lower();
  }

  async restore(turnOn: () => Promise<void>, failure: string): Promise<void> {
    this.restoring = true;
    await turnOn().catch(logFailure(failure));
    this.restoring = false;
  }
}

/** The panel's microphone and speaker buttons with their sliders. The values are never stored. */
export class PanelVolumes {
  readonly mic: DeviceSlider;
  readonly speaker: DeviceSlider;
  readonly #voice: Observable<VoiceContextValue>;

  constructor(voice: Observable<VoiceContextValue>, prefs: Pick<VoicePrefs, 'micVolume' | 'speakerVolume'>) {
    this.#voice = voice;
    this.mic = new DeviceSlider(prefs.micVolume);
    this.speaker = new DeviceSlider(prefs.speakerVolume);
  }

  /** Syncs the sliders with changes from shortcuts and other screens, until the returned function is called. */
  follow(): () => void {
    let before: VoiceContextValue | undefined;
    const look = () => {
      const now = this.#voice.get();
      if (before && now.micVolume !== before.micVolume) this.mic.set(now.micVolume);
      if (MIC_FACTS.some((fact) => now[fact] !== before?.[fact])) this.#followMic();
      if (now.speakerOn !== before?.speakerOn) this.speaker.follow(now.speakerOn);
      before = now;
    };
    look();
    return this.#voice.subscribe(look);
  }

  /** A slider at 0 looks muted, so with an open microphone it shows 0 only if the volume really is 0. */
  #followMic(): void {
    const { micOn, micVolume, pttArmed, voiceMode } = this.#voice.get();
    if (voiceMode === 'voice-activity' && !micOn) {
      if (!this.mic.restoring) this.mic.follow(false);
    } else if (micOn || pttArmed) this.mic.follow(micVolume > 0);
  }

  readonly pressMic = (): void => {
    const { voiceMode, micOn, toggleMic, setMicVolume } = this.#voice.get();
    const byKey = voiceMode === 'push-to-talk';
    // The slider drops only after the microphone has closed: until then the user is still audible.
    if (!byKey && !micOn) setMicVolume(this.mic.raise());
    toggleMic().catch(logFailure(byKey ? '切换按键说话待命失败:' : '切换麦克风失败:'));
  };

  readonly pressSpeaker = (): void => {
    const { speakerOn, toggleSpeaker, setSpeakerVolume } = this.#voice.get();
    const onlyTurnedDown = speakerOn && this.speaker.shown.get() === 0;
    if (speakerOn && !onlyTurnedDown) this.speaker.lower();
    else setSpeakerVolume(this.speaker.raise());
    if (!onlyTurnedDown) toggleSpeaker().catch(logFailure('切换扬声器失败:'));
  };

  readonly slideMic = (volume: number): void => {
    const { voiceMode: mode, micOn, toggleMic, setMicVolume } = this.#voice.get();
    setMicVolume(volume);
    this.mic.set(volume);
    if (shouldAutoRestoreMicFromSlider({ mode, volume, micOn, restoring: this.mic.restoring })) {
      void this.mic.restore(toggleMic, '滑块恢复麦克风失败:');
    }
  };

  readonly slideSpeaker = (volume: number): void => {
    const { speakerOn, toggleSpeaker, setSpeakerVolume } = this.#voice.get();
    this.speaker.set(volume);
    setSpeakerVolume(volume);
    if (volume > 0 && !speakerOn && !this.speaker.restoring) {
      void this.speaker.restore(toggleSpeaker, '滑块恢复扬声器失败:');
    }
  };
}
