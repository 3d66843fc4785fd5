import { describe, expect, test } from 'vitest';
import { createStore } from '../../kit/store.ts';
import { initialVoiceState, type VoiceContextValue, type VoiceState } from '../voice.ts';
import { PanelVolumes, shownVolumes } from './panel-volumes.ts';

type Act = 'pressMic' | 'pressSpeaker' | ['slideMic' | 'slideSpeaker', ...number[]];

const BY_KEY = { voiceMode: 'push-to-talk', pttArmed: true, micOn: false } as const;

describe('the panel’s volume sliders', () => {
  test.each<[string, Partial<VoiceState>, Act[], string[], [mic: number, speaker: number]]>([
    ['are restored after a mute', {}, ['pressMic', 'pressMic'], ['mic', 'mic 80', 'mic'], [80, 60]],
    ['reopen at 70 from 0', {}, [['slideMic', 0], 'pressMic', 'pressMic'], ['mic 0', 'mic', 'mic 70', 'mic'], [70, 60]],
    ['open the microphone once per drag', { micOn: false }, [['slideMic', 5, 9]], ['mic 5', 'mic', 'mic 9'], [9, 60]],
    ['never open the microphone in push-to-talk', BY_KEY, [['slideMic', 5]], ['mic 5'], [5, 60]],
    ['can be set during a server mute', { micOn: false, serverMuted: true }, [], [], [80, 60]],
    ['show 0 for a muted speaker', {}, ['pressSpeaker'], ['speaker'], [80, 0]],
    ['are kept by a deafen', {}, ['pressSpeaker', 'pressSpeaker'], ['speaker', 'speaker 60', 'speaker'], [80, 60]],
    ['turn a silent speaker up', {}, [['slideSpeaker', 0], 'pressSpeaker'], ['speaker 0', 'speaker 70'], [80, 70]],
    [
      'unmute the speaker once per drag',
      { speakerOn: false },
      [['slideSpeaker', 0, 5, 9]],
      ['speaker 0', 'speaker 5', 'speaker', 'speaker 9'],
      [80, 9],
    ],
  ])('%s', async (_, state, acts, expected, shown) => {
    const calls: string[] = [];
    const voice = createStore({
      ...{ ...initialVoiceState, micOn: true, micVolume: 80, speakerVolume: 60, ...state },
      async toggleMic() {
        calls.push('mic');
        await Promise.resolve();
        voice.set((now) => ({ ...now, micOn: !now.micOn }));
      },
      async toggleSpeaker() {
        calls.push('speaker');
        voice.set((now) => ({ ...now, speakerOn: !now.speakerOn }));
      },
      setMicVolume(micVolume) {
        calls.push(`mic ${micVolume}`);
        voice.set((now) => ({ ...now, micVolume }));
      },
      setSpeakerVolume(speakerVolume) {
        calls.push(`speaker ${speakerVolume}`);
        voice.set((now) => ({ ...now, speakerVolume }));
      },
    } as VoiceContextValue);
    const volumes = new PanelVolumes(voice);
    for (const act of acts) {
      if (typeof act === 'string') volumes[act]();
      else for (const volume of act.slice(1)) volumes[act[0]](volume as number);
      await new Promise((resolve) => setTimeout(resolve));
    }
    const { mic, speaker } = shownVolumes(voice.get(), volumes.micToggling.get());
    expect([calls, [mic, speaker]]).toEqual([expected, shown]);
  });

  test('show 0 for an open microphone only while its volume is 0', () => {
    const closesNever = { ...initialVoiceState, micOn: true, micVolume: 0, toggleMic: async () => {} };
    const voice = createStore(closesNever as VoiceContextValue);
    const volumes = new PanelVolumes(voice);
    const shown = () => shownVolumes(voice.get(), volumes.micToggling.get()).mic;
    expect(shown()).toBe(0);
    voice.set((now) => ({ ...now, micVolume: 40 }));
    volumes.pressMic();
    expect(shown()).toBe(40);
  });
});
