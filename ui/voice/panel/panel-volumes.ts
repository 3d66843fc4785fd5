import { createStore, type Observable } from '../../kit/store.ts';
import { shouldAutoRestoreMicFromSlider } from '../shortcuts.ts';
import type { VoiceContextValue, VoiceState } from '../voice.ts';
import { logFailure } from './log-failure.ts';

/** For a device that is switched on: one that was turned down to 0 would stay silent. */
const restoreVolumeOrDefault = (volume: number): number => (volume > 0 ? volume : 70);

/** What the sliders show: 0 for a device that the user has switched off. */
export function shownVolumes(voice: VoiceState, micToggling: boolean) {
  const { micOn, serverMuted, voiceMode, micVolume, speakerOn, speakerVolume } = voice;
  const isMicOff = !micOn && !micToggling && !serverMuted && voiceMode === 'voice-activity';
  return { mic: isMicOff ? 0 : micVolume, speaker: speakerOn ? speakerVolume : 0 };
}

/** The actions of the panel's microphone and speaker buttons and their sliders. The volumes are never stored. */
export class PanelVolumes {
  /** Opening the microphone takes a while, during which its slider is already dragged. */
  readonly micToggling = createStore(false);
  readonly #voice: Observable<VoiceContextValue>;

  constructor(voice: Observable<VoiceContextValue>) {
    this.#voice = voice;
  }

  async #toggleMic(failure: string): Promise<void> {
    this.micToggling.set(true);
    await this.#voice.get().toggleMic().catch(logFailure(failure));
    this.micToggling.set(false);
  }

  readonly pressMic = (): void => {
    const { voiceMode, micOn, micVolume, setMicVolume } = this.#voice.get();
    const byKey = voiceMode === 'push-to-talk';
    if (!byKey && !micOn) setMicVolume(restoreVolumeOrDefault(micVolume));
    void this.#toggleMic(byKey ? '切换按键说话待命失败:' : '切换麦克风失败:');
  };

  readonly pressSpeaker = (): void => {
    const { speakerOn, speakerVolume, toggleSpeaker, setSpeakerVolume } = this.#voice.get();
    const audible = speakerOn && speakerVolume > 0;
    if (!audible) setSpeakerVolume(restoreVolumeOrDefault(speakerVolume));
    if (audible || !speakerOn) toggleSpeaker().catch(logFailure('切换扬声器失败:'));
  };

  readonly slideMic = (volume: number): void => {
    const { voiceMode: mode, micOn, setMicVolume } = this.#voice.get();
    setMicVolume(volume);
    if (shouldAutoRestoreMicFromSlider({ mode, volume, micOn, restoring: this.micToggling.get() })) {
      void this.#toggleMic('滑块恢复麦克风失败:');
    }
  };

  readonly slideSpeaker = (volume: number): void => {
    const { speakerOn, toggleSpeaker, setSpeakerVolume } = this.#voice.get();
    setSpeakerVolume(volume);
    if (volume > 0 && !speakerOn) toggleSpeaker().catch(logFailure('滑块恢复扬声器失败:'));
  };
}
