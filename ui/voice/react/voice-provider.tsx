import type { ReactNode } from 'react';
import { initialVoiceState, type VoiceContextValue } from '../voice.ts';
import { VoiceContext } from './use-voice.ts';

const done = async () => {};
const nothing = () => {};

const notConnected: VoiceContextValue = {
  ...initialVoiceState,
  joinVoice: done,
  leaveVoice: done,
  toggleMic: done,
  toggleSpeaker: done,
  forceMute: async () => false,
  forceDeaf: done,
  setServerMuted: nothing,
  setVoiceMode: nothing,
  applyVoicePrefs: nothing,
  setMicVolume: nothing,
  setSpeakerVolume: nothing,
  setUserVolume: nothing,
  toggleRemoteMute: done,
  setMicDevice: nothing,
  setSpeakerDevice: nothing,
  toggleAIDenoise: done,
  startBgm: done,
  startBgmAll: done,
  stopBgm: done,
  setBgmVolume: done,
  startScreenShare: done,
  stopScreenShare: done,
  notifyShareStopped: done,
  subscribeScreenSharer: nothing,
  unsubscribeScreenSharer: nothing,
};
const source = { get: () => notConnected, subscribe: () => nothing };

/** The window's one voice connection, for everything inside. */
export function VoiceProvider({ children }: { children: ReactNode }) {
  return <VoiceContext value={source}>{children}</VoiceContext>;
}
