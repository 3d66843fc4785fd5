// The state and actions that screens get from the window's voice connection.
import type { VoicePrefs } from '../service/preferences/voice-prefs.ts';
import type { VoiceParticipant } from './participants.ts';

/** In voice activity the microphone stays open; in push-to-talk it is open while the shortcut is held. */
export type VoiceMode = 'voice-activity' | 'push-to-talk';

/** A user in the RTC room, whether or not the service lists them. */
export interface RemoteUser {
  readonly userId: string;
  readonly audioAvailable: boolean;
}

export interface ScreenShareOptions {
  /** A window or screen from the picker; without one the browser asks. */
  sourceId?: string;
  resolution: '720p' | '1080p' | 'original';
  frameRate: 15 | 30 | 60;
  shareAudio: boolean;
}

export interface VoiceState {
  readonly guildId: string | null;
  /** The channel, or the room for team-up and order rooms. */
  readonly channelId: string | null;
  readonly channelName: string | null;
  readonly connected: boolean;
  readonly connecting: boolean;
  /** The connection is lost but the user hasn't left; mutes are kept for the next connection. */
  readonly interrupted: boolean;
  readonly leaving: boolean;
  /** The desired microphone state, independent of the client. A server mute overrides it. */
  readonly micWanted: boolean;
  /** The actual state: the microphone is live in the room. */
  readonly micOn: boolean;
  /** 0 to 100. At 0 an open microphone is silent, and is shown as muted. */
  readonly micVolume: number;
  readonly speakerOn: boolean;
  /** 0 to 100. */
  readonly speakerVolume: number;
  readonly localSpeaking: boolean;
  /** 0 to 100, updated every 300 ms: select it only where the level is rendered. */
  readonly localAudioVolume: number;
  readonly remoteUsers: readonly RemoteUser[];
  readonly participants: readonly VoiceParticipant[];
  /** Users whom the local user has muted. */
  readonly remoteMutedIds: ReadonlySet<string>;
  /** Per-user volumes in this room, 0 to 100; the default is 100. */
  readonly userVolumes: ReadonlyMap<string, number>;
  readonly aiDenoiseOn: boolean;

  readonly voiceMode: VoiceMode;
  readonly pttShortcut: string;
  /** In push-to-talk: the shortcut will open the microphone. */
  readonly pttArmed: boolean;
  /** The microphone is open because the shortcut is held. */
  readonly pushToTalkActive: boolean;
  readonly manualMute: boolean;
  readonly serverMuted: boolean;

  readonly screenSharing: boolean;
  /** The options of the user's running share. */
  readonly screenProfile: ScreenShareOptions | null;
  readonly remoteScreenSharers: readonly string[];
  readonly subscribedScreenSharers: readonly string[];
  /** How often each user's share has become available: a new number is a new stream. */
  readonly shareStreamVersions: ReadonlyMap<string, number>;

  readonly bgmOn: boolean;
  readonly bgmVolume: number;
  readonly bgmPid: number | null;
}

export interface VoiceOperations {
  /** Rejects with the join's error, or with one for which `isVoiceSwitchCancelled` is true. */
  joinVoice(guildId: string, channelId: string, name: string, password?: string, audioQuality?: number): Promise<void>;
  leaveVoice(): Promise<void>;
  toggleMic(): Promise<void>;
  toggleSpeaker(): Promise<void>;
  /** Resolves to whether the microphone reached that state. In push-to-talk only the key opens it. */
  forceMute(muted: boolean): Promise<boolean>;
  forceDeaf(deafened: boolean): Promise<void>;
  setServerMuted(muted: boolean): void;
  /** Refetches the members, and with them the user's server mute, in case updates were missed. */
  renewPresence(): void;
  setVoiceMode(mode: VoiceMode): void;
  /** Applies every field to the running session and stores the record. */
  applyVoicePrefs(prefs: VoicePrefs): void;
  setMicVolume(volume: number): void;
  setSpeakerVolume(volume: number): void;
  setUserVolume(userId: string, volume: number): void;
  toggleRemoteMute(userId: string): Promise<void>;
  /** An empty id is the system's default device. */
  setMicDevice(deviceId: string): void;
  setSpeakerDevice(deviceId: string): void;
  toggleAIDenoise(): Promise<void>;
  startBgm(pid: number): Promise<void>;
  startBgmAll(): Promise<void>;
  stopBgm(): Promise<void>;
  setBgmVolume(volume: number): Promise<void>;
  startScreenShare(options: ScreenShareOptions): Promise<void>;
  stopScreenShare(): Promise<void>;
  notifyShareStopped(): Promise<void>;
  subscribeScreenSharer(userId: string): void;
  unsubscribeScreenSharer(userId: string): void;
}

export type VoiceContextValue = VoiceState & VoiceOperations;

/** The per-room state while not in a room. */
export const outside = {
  guildId: null,
  channelId: null,
  channelName: null,
  connected: false,
  connecting: false,
  interrupted: false,
  micWanted: false,
  micOn: false,
  speakerOn: true,
  localSpeaking: false,
  localAudioVolume: 0,
  remoteUsers: [],
  participants: [],
  remoteMutedIds: new Set(),
  userVolumes: new Map(),
  aiDenoiseOn: false,
  screenSharing: false,
  screenProfile: null,
  remoteScreenSharers: [],
  subscribedScreenSharers: [],
  bgmOn: false,
  bgmPid: null,
} satisfies Partial<VoiceState>;

export const initialVoiceState: VoiceState = {
  ...outside,
  leaving: false,
  micVolume: 100,
  speakerVolume: 100,
  voiceMode: 'voice-activity',
  pttShortcut: 'F2',
  pttArmed: false,
  pushToTalkActive: false,
  manualMute: false,
  serverMuted: false,
  shareStreamVersions: new Map(),
  bgmVolume: 100,
};

/** Whether the user declined to switch rooms; such an error isn't shown. */
export const isVoiceSwitchCancelled = (error: unknown): boolean =>
  typeof error === 'object' && error !== null && (error as { cancelled?: unknown }).cancelled === true;
