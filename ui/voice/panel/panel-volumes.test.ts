import { describe, expect, test } from 'vitest';
import { createStore } from '../../kit/store.ts';
import { initialVoiceState, type VoiceContextValue, type VoiceState } from '../voice.ts';
import { PanelVolumes } from './panel-volumes.ts';

type Act = 'pressMic' | 'pressSpeaker' | ['slideMic' | 'slideSpeaker', ...number[]];

const BY_KEY = { voiceMode: 'push-to-talk', pttArmed: true, micOn: false } as const;

describe('the panel’s volume sliders', () => {
  test.each<[string, Partial<VoiceState>, Act[], string[], [mic: number, speaker: number]]>([
    ['are restored after a mute', {}, ['pressMic', 'pressMic'], ['mic', 'mic 80', 'mic'], [80, 60]],
    ['reopen at 70 from 0', {}, [['slideMic', 0], 'pressMic', 'pressMic'], ['mic 0', 'mic', 'mic 70', 'mic'], [70, 60]],
    ['open the microphone once per drag', { micOn: false }, [['slideMic', 5, 9]], ['mic 5', 'mic', 'mic 9'], [9, 60]],
    ['never open the microphone in push-to-talk', BY_KEY, [['slideMic', 5]], ['mic 5'], [5, 60]],
    ['show 0 for a muted speaker', {}, ['pressSpeaker'], ['speaker'], [80, 0]],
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
    const toggle = (name: string, field: 'micOn' | 'speakerOn') => async () => {
      calls.push(name);
      await Promise.resolve();
      voice.set((now) => ({ ...now, [field]: !now[field] }));
    };
    const voice = createStore({
      ...{ ...initialVoiceState, micOn: true, micVolume: 80, ...state },
      toggleMic: toggle('mic', 'micOn'),
      toggleSpeaker: toggle('speaker', 'speakerOn'),
      setMicVolume(micVolume) {
        calls.push(`mic ${micVolume}`);
        voice.set((now) => ({ ...now, micVolume }));
      },
      setSpeakerVolume: (volume) => void calls.push(`speaker ${volume}`),
    } as VoiceContextValue);
    const volumes = new PanelVolumes(voice, { micVolume: 80, speakerVolume: 60 });
    volumes.follow();
    for (const act of acts) {
      if (typeof act === 'string') volumes[act]();
      else for (const volume of act.slice(1)) volumes[act[0]](volume as number);
      await new Promise((resolve) => setTimeout(resolve));
    }
    expect([calls, [volumes.mic.shown.get(), volumes.speaker.shown.get()]]).toEqual([expected, shown]);
  });

  test('show 0 for an open microphone only while its volume is 0', () => {
    const closesNever = { ...initialVoiceState, micOn: true, micVolume: 0, toggleMic: async () => {} };
    const voice = createStore(closesNever as VoiceContextValue);
    const volumes = new PanelVolumes(voice, { micVolume: 80, speakerVolume: 60 });
    volumes.follow();
    expect(volumes.mic.shown.get()).toBe(0);
    voice.set((now) => ({ ...now, micVolume: 40 }));
    volumes.pressMic();
    expect(volumes.mic.shown.get()).toBe(40);
  });
});
