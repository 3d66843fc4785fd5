import type {
  AIDenoiserOptions,
  AudioMixerOptions,
  ScreenShareConfig,
  TRTC,
  TRTCEventTypes,
  TRTCStreamType,
} from 'trtc-sdk-v5';
import { clamp } from '../../kit/clamp.ts';
import { debug } from '../../kit/debug.ts';
import { serialLane, sleep, Turns } from '../../kit/flow.ts';
import { desktop } from '../../service/desktop.ts';
import { settings } from '../../service/settings.ts';
import { BgmGraph, type BgmMixOptions } from './bgm-graph.ts';
import { DEFAULT_AUDIO_QUALITY } from './formats.ts';

export const isDesktopShell = desktop.ipc !== undefined;
export const isMac = /mac/i.test(globalThis.navigator?.userAgent ?? '');

export type StreamType = 'main' | 'sub';

/** Room events; only those of the latest client are delivered. */
export interface TRTCCallbacks {
  onConnectionStateChanged?(state: string, isReconnecting: boolean): void;
  onRemoteUserEnter?(userId: string): void;
  onRemoteUserExit?(userId: string): void;
  onRemoteAudioAvailable?(userId: string): void;
  onRemoteAudioUnavailable?(userId: string): void;
  onRemoteVideoAvailable?(userId: string, streamType: StreamType): void;
  onRemoteVideoUnavailable?(userId: string, streamType: StreamType): void;
  onScreenShareStopped?(): void;
  onScreenSharePublishState?(state: string, reason: string | undefined, error: unknown): void;
  onKickedOut?(reason: string): void;
  /** Every 300 ms, 0 to 100. */
  onLocalAudioVolume?(volume: number): void;
  onRemoteAudioVolume?(userId: string, volume: number): void;
  onError?(code: number, extraCode: number | undefined): void;
  onCustomMessage?(cmdId: number, payload: unknown, userId: string): void;
}

export interface RoomCredentials {
  sdkAppId: number;
  userId: string;
  userSig: string;
}

type Sdk = typeof TRTC;
type Streams = { userId: string; streamType: StreamType };

const toAudioProfile = (audioQuality: number) =>
  audioQuality === 40 ? 'standard' : audioQuality === 192 ? 'high' : 'standard-stereo';

/** `true` would silence mixed music too. */
const MUTED = 'microphone';

const REPUBLISH_AFTER = 1000;

const ignore = (error: unknown) => debug('[TRTC]', error);

/**
 * In the SDK's fallback mode, with a connection for each peer in place of a single one, the end of a screen's sound also
 * unpublishes the microphone.
 */
function losesMicrophone(client: TRTC): boolean {
  const { room } = client as TRTC & { room?: { singlePC?: object | null } };
  if (room?.singlePC !== null) return false;
  return Boolean(client.getAudioTrack() && client.getAudioTrack({ streamType: 'sub' as TRTCStreamType }));
}

/** The part of the SDK's local audio that it doesn't declare. */
interface LocalAudio {
  /** Takes a newly captured microphone. */
  setInputMediaStreamTrack(track: MediaStreamTrack): unknown;
  /** Sends another track. */
  setOutputMediaStreamTrack(track: MediaStreamTrack): unknown;
  listenDeviceChange(): void;
}

const localAudioOf = (client: TRTC | undefined) =>
  (client as { room?: { capturedLocalMainAudioTrack?: LocalAudio } } | undefined)?.room?.capturedLocalMainAudioTrack;

/**
 * If the SDK is just capturing the microphone again, it would go on, keep the device even after the call, and mix the
 * new track into a share's sound.
 */
async function stopLocalAudio(client: TRTC): Promise<void> {
  const audio = localAudioOf(client);
  if (audio) {
    audio.setInputMediaStreamTrack = (late) => late.stop();
    audio.listenDeviceChange = () => {};
  }
  await client.stopLocalAudio();
}

/** Publishes the microphone anew, after `work`. */
async function republishMicrophone(client: TRTC, work?: () => Promise<void>): Promise<void> {
  await client.updateLocalAudio({ publish: false }).catch(ignore);
  await work?.();
  await client.updateLocalAudio({ publish: true }).catch(ignore);
}

/** Doesn't await stopping the microphone: one that is still starting can take seconds to stop. */
async function leave(client: TRTC): Promise<void> {
  stopLocalAudio(client).catch(ignore);
  await client.exitRoom();
}

/** Leaves first: the SDK refuses to destroy a client that is in a room. */
async function close(client: TRTC): Promise<void> {
  await leave(client).catch(ignore);
  client.destroy();
}

/** Only `destroy` aborts a pending entry: `exitRoom` waits for it, and it would complete when the network returns. */
async function abandon(client: TRTC): Promise<void> {
  try {
    client.destroy();
  } catch {
    // The entry has just completed.
    await close(client);
  }
}

/**
 * The only wrapper of the RTC SDK, with at most one client per window. Without a client its methods do nothing, unless
 * they are documented to fail.
 */
export class RoomAdapter {
  readonly #load: () => Promise<Sdk>;
  readonly #creations = new Turns();
  #sdk?: Sdk;
  #client?: TRTC;
  /** The client whose entry has succeeded. */
  #entered?: TRTC;
  #muted = false;
  #mix?: BgmGraph;
  /** Serialises the current client's mixer starts and stops. */
  #mixerLane = serialLane();

  constructor(load: () => Promise<Sdk> = async () => (await import('trtc-sdk-v5')).default) {
    this.#load = load;
  }

  /** Whether the SDK is already loaded, so that a call won't trigger its download. */
  get loaded(): boolean {
    return this.#sdk !== undefined;
  }

  async #loadSdk(): Promise<Sdk> {
    if (!this.#sdk) {
      this.#sdk = await this.#load();
      // Errors only, and no upload of the log to the vendor.
      this.#sdk.setLogLevel(4, false);
    }
    return this.#sdk;
  }

  #required(): TRTC {
    if (!this.#client) throw new Error('TRTC 未初始化');
    return this.#client;
  }

  /** Replaces the client. Rejects if another creation or `destroyTRTC` supersedes it. */
  async createTRTC(callbacks: TRTCCallbacks): Promise<void> {
    this.destroyTRTC();
    const turn = this.#creations.next();
    const sdk = await this.#loadSdk();
    if (turn.stale) throw new Error('Overtaken');
    const client = sdk.create({ assetsPath: settings.TRTC_ASSETS_PATH });
    this.#client = client;

    const on = <Name extends keyof TRTCEventTypes>(name: Name, tell: (event: TRTCEventTypes[Name][0]) => void) =>
      client.on(name, (...[event]: TRTCEventTypes[Name]) => {
        if (this.#client === client) tell(event);
      });
    const { EVENT } = sdk;
    on(EVENT.CONNECTION_STATE_CHANGED, (e) => callbacks.onConnectionStateChanged?.(e.state, e.isReconnecting ?? false));
    on(EVENT.REMOTE_USER_ENTER, (e) => callbacks.onRemoteUserEnter?.(e.userId));
    on(EVENT.REMOTE_USER_EXIT, (e) => callbacks.onRemoteUserExit?.(e.userId));
    on(EVENT.REMOTE_AUDIO_AVAILABLE, (e) => callbacks.onRemoteAudioAvailable?.(e.userId));
    on(EVENT.REMOTE_AUDIO_UNAVAILABLE, (e) => callbacks.onRemoteAudioUnavailable?.(e.userId));
    on(EVENT.REMOTE_VIDEO_AVAILABLE, (e) => callbacks.onRemoteVideoAvailable?.(e.userId, e.streamType));
    on(EVENT.REMOTE_VIDEO_UNAVAILABLE, (e) => callbacks.onRemoteVideoUnavailable?.(e.userId, e.streamType));
    on(EVENT.SCREEN_SHARE_STOPPED, () => callbacks.onScreenShareStopped?.());
    on(EVENT.PUBLISH_STATE_CHANGED, (e) => {
      if (e.mediaType === 'screen') callbacks.onScreenSharePublishState?.(e.state, e.reason, e.error);
      if (e.mediaType === 'audio' && e.state === 'stopped' && e.error) void this.#publishMicrophoneAgain(client);
    });
    on(EVENT.KICKED_OUT, (e) => callbacks.onKickedOut?.(e.reason));
    on(EVENT.AUDIO_VOLUME, ({ result }) => {
      for (const { userId, volume } of result) {
        if (userId === '') callbacks.onLocalAudioVolume?.(volume);
        else callbacks.onRemoteAudioVolume?.(userId, volume);
      }
    });
    on(EVENT.ERROR, (e) => callbacks.onError?.(e.code, e.extraCode));
    on(EVENT.CUSTOM_MESSAGE, ({ cmdId, data, userId }) => {
      try {
        callbacks.onCustomMessage?.(cmdId, JSON.parse(new TextDecoder().decode(data)), userId);
      } catch (error) {
        ignore(error);
      }
    });
    // Also in the background: the overlay shows who is speaking while the window is hidden.
    client.enableAudioVolumeEvaluation(300, true);
  }

  /** The SDK gives up publishing the microphone if it has to change to its fallback mode meanwhile. */
  async #publishMicrophoneAgain(client: TRTC): Promise<void> {
    // A microphone that was stopped while it was being published reports the same error.
    if (!client.getAudioTrack()) return;
    await sleep(REPUBLISH_AFTER);
    if (client === this.#client && client.getAudioTrack()) await republishMicrophone(client);
  }

  /** Forgets the client at once; it leaves its room in the background. */
  destroyTRTC(): void {
    this.#creations.end();
    const client = this.#client;
    const end = client === this.#entered ? close : abandon;
    this.#client = undefined;
    this.#entered = undefined;
    this.#mixerLane = serialLane();
    if (client) end(client).catch(ignore);
  }

  async enterRoom(params: RoomCredentials & { roomId: number }): Promise<void> {
    const client = this.#required();
    await client.enterRoom({ ...params, enableAutoPlayDialog: false });
    if (client === this.#client) this.#entered = client;
  }

  /** Leaves the room gracefully, which waits for the network. */
  async exitRoom(): Promise<void> {
    if (this.#client) await leave(this.#client);
  }

  /**
   * Starts the microphone muted, so that it publishes silence. This "carrier" is the track that music is mixed into,
   * and only needs unmuting once noise reduction runs.
   */
  async startMutedBgmCarrier(microphoneId = '', audioQuality = DEFAULT_AUDIO_QUALITY, volume = 100): Promise<void> {
    const client = this.#client;
    this.#muted = true;
    const option = { profile: toAudioProfile(audioQuality), captureVolume: volume } as const;
    try {
      await client?.startLocalAudio({ mute: MUTED, option: microphoneId ? { ...option, microphoneId } : option });
    } catch (error) {
      if (!microphoneId) throw error;
      await client?.startLocalAudio({ mute: MUTED, option });
    }
    // The permission may have been granted after the client was destroyed.
    if (client !== this.#client) await client?.stopLocalAudio();
    else this.#keepMuted(localAudioOf(client));
  }

  /**
   * While its audio context stands still, as after an audio device has failed, the SDK sends the microphone's own track
   * and enables it for the music that it takes it to carry.
   */
  #keepMuted(audio: LocalAudio | undefined): void {
    const send = audio?.setOutputMediaStreamTrack;
    if (!send) return;
    audio.setOutputMediaStreamTrack = (track) => {
      const sent = send.call(audio, track);
      this.#disableMuted();
      return sent;
    };
    this.#disableMuted();
  }

  #disableMuted(): void {
    const track = this.#muted && this.#client?.getAudioTrack();
    if (track) track.enabled = false;
  }

  async setMicrophoneMuted(muted: boolean): Promise<void> {
    this.#muted = muted;
    await this.#client?.updateLocalAudio({ mute: muted && MUTED });
    this.#disableMuted();
  }

  async updateMicDevice(deviceId: string): Promise<void> {
    const take = (microphoneId: string) => this.#client?.updateLocalAudio({ option: { microphoneId } });
    try {
      await take(deviceId);
    } catch (error) {
      if (deviceId === 'default') throw error;
      await take('default');
    }
  }

  async stopMic(): Promise<void> {
    if (this.#client) await stopLocalAudio(this.#client);
  }

  /** Takes 200 ms, because the SDK debounces volume changes. */
  async setLocalAudioVolume(volume: number): Promise<void> {
    await this.#client?.updateLocalAudio({ option: { captureVolume: volume } }).catch(ignore);
  }

  /** Applies to every client of the window, including later ones. */
  async setSpeakerDevice(deviceId: string): Promise<void> {
    await (await this.#loadSdk()).setCurrentSpeaker(deviceId);
  }

  /** Overrides per-user mutes, as the overall volume overrides per-user volumes. */
  async muteAllRemote(muted: boolean): Promise<void> {
    await this.#client?.muteRemoteAudio('*', muted);
  }

  async muteRemoteAudio(userId: string, muted: boolean): Promise<void> {
    if (userId) await this.#client?.muteRemoteAudio(userId, muted);
  }

  setAllRemoteAudioVolume(volume: number): void {
    this.#client?.setRemoteAudioVolume('*', volume);
  }

  setRemoteAudioVolume(userId: string, volume: number): void {
    if (userId) this.#client?.setRemoteAudioVolume(userId, clamp(Math.round(volume), 0, 100));
  }

  async startAIDenoiser({ mode = 0, ...credentials }: AIDenoiserOptions): Promise<void> {
    await this.#required().startPlugin('AIDenoiser', { ...credentials, mode });
  }

  async stopAIDenoiser(): Promise<void> {
    await this.#client?.stopPlugin('AIDenoiser').catch(ignore);
  }

  /** One mix at a time. A failed start releases everything, including a track that was passed in. */
  async startBgmMix(options: BgmMixOptions): Promise<void> {
    const client = this.#required();
    if (this.#mix) throw new Error('伴奏混音已在运行，请先 stopBgmMix 再 start');
    const mix = new BgmGraph(options);
    this.#mix = mix;
    try {
      await this.#mixerLane(async () => {
        // The SDK accepts a track instead of a URL, although its types don't declare that.
        const music: Partial<AudioMixerOptions> & { track: unknown } = { id: 'bgm', track: await mix.open() };
        await client.startPlugin('AudioMixer', music as AudioMixerOptions);
      });
    } catch (error) {
      mix.close();
      if (this.#mix === mix) this.#mix = undefined;
      throw error;
    }
  }

  feedBgmPcm(samples: Float32Array | readonly number[]): void {
    this.#mix?.feed(samples);
  }

  setBgmVolume(volume: number): void {
    this.#mix?.setVolume(volume);
  }

  /** The music is silent at once, however long the SDK takes. */
  async stopBgmMix(): Promise<void> {
    const client = this.#client;
    if (!this.#mix) return;
    this.#mix.close();
    this.#mix = undefined;
    await this.#mixerLane(() => client?.stopPlugin('AudioMixer', { id: 'bgm' })).catch(ignore);
  }

  /** Published beside the microphone. Without a video track the browser asks what to show. */
  async startScreenShare(option: NonNullable<ScreenShareConfig['option']>): Promise<void> {
    const client = this.#required();
    await client.startScreenShare({ option });
    // The user may have confirmed the browser's picker after the client was destroyed.
    if (client !== this.#client) await client.stopScreenShare();
  }

  async stopScreenShare(): Promise<void> {
    const client = this.#client;
    if (!client) return;
    const stop = () => client.stopScreenShare().catch(ignore);
    await (losesMicrophone(client) ? republishMicrophone(client, stop) : stop());
  }

  async startRemoteVideo({ userId, streamType, view }: Streams & { view: HTMLElement }): Promise<void> {
    await this.#client?.startRemoteVideo({ userId, streamType: streamType as TRTCStreamType, view });
  }

  async stopRemoteVideo({ userId, streamType }: Streams): Promise<void> {
    await this.#client?.stopRemoteVideo({ userId, streamType: streamType as TRTCStreamType }).catch(ignore);
  }

  getLocalScreenVideoTrack(): MediaStreamTrack | null {
    try {
      return this.#client?.getVideoTrack({ streamType: 'sub' as TRTCStreamType }) ?? null;
    } catch (error) {
      ignore(error);
      return null;
    }
  }

  /** The current frame as a data URL, or an empty string. */
  getVideoSnapshot({ userId, streamType }: Streams): string {
    try {
      const snapshot = this.#client?.getVideoSnapshot({ userId, streamType: streamType as TRTCStreamType }) ?? '';
      // Before the first frame the SDK returns an empty canvas.
      return snapshot === 'data:,' ? '' : snapshot;
    } catch (error) {
      ignore(error);
      return '';
    }
  }

  /** Best effort; at most 1,000 bytes. */
  async sendCustomMessage(cmdId: number, payload: object): Promise<void> {
    try {
      const data = new TextEncoder().encode(JSON.stringify(payload)).buffer;
      await this.#client?.sendCustomMessage({ cmdId, data });
    } catch (error) {
      ignore(error);
    }
  }
}

/** The window's adapter. Screens use it only to display screen shares. */
export const rtc = new RoomAdapter();
