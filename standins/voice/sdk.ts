// Stand-in for the voice SDK in the pages: the part that the application uses, over the browser's own WebRTC.
import type { TRTC as Real, TRTCEventTypes, TRTCStreamType } from 'trtc-sdk-v5';
import { serialLane, sleep } from '../../ui/kit/flow.ts';
import { settings } from '../../ui/service/settings.ts';
import { ERROR_CODE, RtcError } from './failure.ts';
import { LocalAudio, type LocalAudioConfig } from './local-audio.ts';
import { Peer } from './peer.ts';
import { type FromPage, type Other, PATH, type ToPage } from './protocol.ts';

const EVENT = {
  ERROR: 'error',
  KICKED_OUT: 'kicked-out',
  REMOTE_USER_ENTER: 'remote-user-enter',
  REMOTE_USER_EXIT: 'remote-user-exit',
  REMOTE_AUDIO_AVAILABLE: 'remote-audio-available',
  REMOTE_AUDIO_UNAVAILABLE: 'remote-audio-unavailable',
  REMOTE_VIDEO_AVAILABLE: 'remote-video-available',
  REMOTE_VIDEO_UNAVAILABLE: 'remote-video-unavailable',
  AUDIO_VOLUME: 'audio-volume',
  CONNECTION_STATE_CHANGED: 'connection-state-changed',
  SCREEN_SHARE_STOPPED: 'screen-share-stopped',
  PUBLISH_STATE_CHANGED: 'publish-state-changed',
  CUSTOM_MESSAGE: 'custom-message',
} as const;

type Name = keyof TRTCEventTypes;
type Handler = (event: object) => void;
type Used =
  | ('enterRoom' | 'exitRoom' | 'destroy' | 'enableAudioVolumeEvaluation' | 'sendCustomMessage')
  | ('startLocalAudio' | 'updateLocalAudio' | 'stopLocalAudio' | 'muteRemoteAudio' | 'setRemoteAudioVolume')
  | ('startScreenShare' | 'stopScreenShare' | 'startRemoteVideo' | 'stopRemoteVideo')
  | ('getVideoTrack' | 'getVideoSnapshot');

/** Whoever leaves while two pages find each other closes the line between them. */
const ignore = () => {};

const clients = new Set<TRTC>();
let speaker = '';

export default class TRTC implements Pick<Real, Used> {
  static readonly EVENT = EVENT;
  static readonly ERROR_CODE = ERROR_CODE;

  static create(options: { assetsPath?: string } = {}): TRTC {
    return new TRTC(options.assetsPath ?? '');
  }

  static setLogLevel(): void {}

  static async setCurrentSpeaker(deviceId: string): Promise<void> {
    speaker = deviceId;
    for (const client of clients) for (const peer of client.#peers.values()) await peer.setSpeaker(deviceId);
  }

  readonly #assetsPath: string;
  readonly #handlers = new Map<string, Set<Handler>>();
  readonly #peers = new Map<number, Peer>();
  readonly #mutes = new Map<string, boolean>();
  readonly #volumes = new Map<string, number>();
  readonly #views = new Map<string, HTMLVideoElement>();
  #socket?: WebSocket;
  #entering?: Promise<void>;
  #joined = false;
  #audio?: LocalAudio;
  /** A start, an update or a stop waits for the one before. */
  readonly #audioLane = serialLane();
  #screen?: MediaStreamTrack;
  #measuring?: ReturnType<typeof setInterval>;

  private constructor(assetsPath: string) {
    this.#assetsPath = assetsPath;
    clients.add(this);
  }

  on(name: string, handler: (...args: never[]) => void): this {
    const heard = this.#handlers.get(name) ?? new Set();
    this.#handlers.set(name, heard.add(handler as Handler));
    return this;
  }

  off(name: string, handler: (...args: never[]) => void): this {
    if (name === '*') this.#handlers.clear();
    this.#handlers.get(name)?.delete(handler as Handler);
    return this;
  }

  #emit<Event extends Name>(name: `${Event}`, event: object = {}): void {
    for (const handler of this.#handlers.get(name) ?? []) handler(event);
  }

  enterRoom(params: { userId: string; userSig: string; roomId?: number }): Promise<void> {
    this.#entering = this.#enter(params);
    return this.#entering;
  }

  async #enter({ userId, userSig, roomId = 0 }: Parameters<TRTC['enterRoom']>[0]): Promise<void> {
    if (this.#joined) throw new RtcError(ERROR_CODE.INVALID_OPERATION, 'duplicate join() called.');
    const socket = new WebSocket(settings.SERVICE_BASE_URL.replace(/^http/, 'ws') + PATH);
    this.#socket = socket;
    const others = await new Promise<Other[]>((resolve, reject) => {
      socket.onopen = () => this.#tell({ kind: 'enter', userId, userSig, roomId });
      socket.onclose = () => reject(new RtcError(ERROR_CODE.OPERATION_FAILED, 'Failed to join room'));
      socket.onmessage = ({ data }) => {
        const message: ToPage = JSON.parse(data);
        if (message.kind === 'welcome') resolve(message.others);
        if (message.kind !== 'refused') return;
        reject(new RtcError(ERROR_CODE.SERVER_ERROR, 'The signature was refused', message.extraCode));
        socket.close();
      };
    });
    this.#joined = true;
    socket.onmessage = ({ data }) => this.#hear(JSON.parse(data));
    socket.onclose = () => {
      if (this.#socket !== socket) return;
      this.#part();
      this.#emit(EVENT.CONNECTION_STATE_CHANGED, { prevState: 'CONNECTED', state: 'DISCONNECTED' });
    };
    this.#emit(EVENT.CONNECTION_STATE_CHANGED, { prevState: 'CONNECTING', state: 'CONNECTED' });
    this.#publish();
    for (const other of others) this.#meet(other).call().catch(ignore);
  }

  /** As the real one, it waits for an entry that is under way. */
  async exitRoom(): Promise<void> {
    await this.#entering?.catch(() => {});
    const socket = this.#socket;
    this.#socket = undefined;
    socket?.close();
    this.#part();
  }

  destroy(): void {
    if (this.#joined) {
      throw new RtcError(ERROR_CODE.INVALID_OPERATION, 'please call exitRoom() before destroy().');
    }
    clearInterval(this.#measuring);
    clients.delete(this);
  }

  #part(): void {
    this.#joined = false;
    this.#mutes.clear();
    for (const peer of this.#peers.values()) peer.close();
    this.#peers.clear();
  }

  #tell(message: FromPage): void {
    this.#socket?.send(JSON.stringify(message));
  }

  #meet(other: Other): Peer {
    const peer = new Peer(other, this.#tracks, (signal) => this.#tell({ kind: 'signal', to: other.id, signal }));
    this.#peers.set(other.id, peer);
    this.#play(peer);
    if (speaker) void peer.setSpeaker(speaker);
    this.#emit(EVENT.REMOTE_USER_ENTER, { userId: other.userId });
    this.#announce(peer, { audio: false, screen: false });
    return peer;
  }

  #hear(message: ToPage): void {
    const peerOf = (id: number) => this.#peers.get(id);
    if (message.kind === 'entered') this.#meet(message.other);
    if (message.kind === 'signal') peerOf(message.from)?.hear(message.signal).catch(ignore);
    if (message.kind === 'published') {
      const peer = peerOf(message.id);
      const before = peer?.published;
      if (!peer || !before) return;
      peer.published = message.published;
      this.#announce(peer, before);
    }
    if (message.kind === 'left') {
      const peer = peerOf(message.id);
      if (!peer) return;
      const before = peer.published;
      peer.published = { audio: false, screen: false };
      this.#announce(peer, before);
      peer.close();
      this.#peers.delete(message.id);
      this.#emit(EVENT.REMOTE_USER_EXIT, { userId: peer.userId });
    }
    if (message.kind === 'command') {
      const { userId, cmdId, text } = message;
      this.#emit(EVENT.CUSTOM_MESSAGE, { userId, cmdId, seq: 0, data: new TextEncoder().encode(text).buffer });
    }
    if (message.kind === 'expired') this.#emit(EVENT.ERROR, new RtcError(ERROR_CODE.OPERATION_FAILED, 'expired', 5502));
    if (message.kind === 'kicked') {
      void this.exitRoom();
      this.#emit(EVENT.KICKED_OUT, { reason: 'kick' });
    }
  }

  #announce({ userId, published }: Peer, before: Peer['published']): void {
    if (published.audio !== before.audio) {
      this.#emit(published.audio ? EVENT.REMOTE_AUDIO_AVAILABLE : EVENT.REMOTE_AUDIO_UNAVAILABLE, { userId });
    }
    if (published.screen !== before.screen) {
      const event = { userId, streamType: 'sub' };
      this.#emit(published.screen ? EVENT.REMOTE_VIDEO_AVAILABLE : EVENT.REMOTE_VIDEO_UNAVAILABLE, event);
    }
  }

  get #tracks() {
    return { audio: this.#audio?.track ?? null, screen: this.#screen ?? null };
  }

  #publish(): void {
    if (!this.#joined) return;
    for (const peer of this.#peers.values()) void peer.publish(this.#tracks);
    this.#tell({
      kind: 'publish',
      published: { audio: this.#audio?.audible ?? false, screen: this.#screen !== undefined },
    });
  }

  startLocalAudio(config: LocalAudioConfig = {}): Promise<void> {
    return this.#audioLane(async () => {
      if (this.#audio) throw new RtcError(ERROR_CODE.OPERATION_ABORT, 'startLocalAudio abort: already started');
      const audio = new LocalAudio();
      try {
        await audio.update(config);
      } catch (error) {
        audio.stop();
        throw error;
      }
      this.#audio = audio;
      this.#publish();
    });
  }

  async updateLocalAudio(config: LocalAudioConfig): Promise<void> {
    // Whether another volume follows.
    if (config.option?.captureVolume !== undefined) await sleep(200);
    await this.#audioLane(async () => {
      if (!this.#audio) throw new RtcError(ERROR_CODE.OPERATION_ABORT, 'updateLocalAudio abort: not started');
      await this.#audio.update(config);
      this.#publish();
    });
  }

  stopLocalAudio(): Promise<void> {
    return this.#audioLane(() => {
      this.#audio?.stop();
      this.#audio = undefined;
      this.#publish();
    });
  }

  async muteRemoteAudio(userId: string, mute: boolean): Promise<void> {
    this.#mutes.set(userId, mute);
    for (const peer of this.#peers.values()) {
      if (userId === '*') peer.muted = mute;
      else if (userId === peer.userId) this.#play(peer);
    }
  }

  setRemoteAudioVolume(userId: string, volume: number): void {
    if (userId === '*') for (const known of this.#volumes.keys()) this.#volumes.set(known, volume);
    this.#volumes.set(userId, volume);
    for (const peer of this.#peers.values()) if (userId === '*' || userId === peer.userId) this.#play(peer);
  }

  /** What was said of one user goes before what was said of all. */
  #play(peer: Peer): void {
    peer.muted = this.#mutes.get(peer.userId) ?? this.#mutes.get('*') ?? false;
    peer.setVolume(this.#volumes.get(peer.userId) ?? this.#volumes.get('*') ?? 100);
  }

  enableAudioVolumeEvaluation(interval = 2000): void {
    clearInterval(this.#measuring);
    if (interval <= 0) return;
    this.#measuring = setInterval(() => {
      const audible = [...this.#peers.values()].filter(({ published }) => published.audio);
      const result = audible.map(({ userId, level }) => ({ userId, volume: level }));
      if (this.#audio) result.unshift({ userId: '', volume: this.#audio.level() });
      this.#emit(EVENT.AUDIO_VOLUME, { result });
    }, interval);
  }

  async sendCustomMessage({ cmdId, data }: { cmdId: number; data: ArrayBuffer }): Promise<void> {
    if (!this.#joined) throw new RtcError(ERROR_CODE.INVALID_OPERATION, 'you are not enter room yet.');
    if (data.byteLength > 1024) throw new RtcError(ERROR_CODE.INVALID_PARAMETER, 'the message is over 1 kB');
    this.#tell({ kind: 'command', cmdId, text: new TextDecoder().decode(data) });
  }

  async startPlugin(name: string, options: { id?: string; track?: MediaStreamTrack } = {}): Promise<void> {
    if (!this.#audio) throw new RtcError(ERROR_CODE.INVALID_OPERATION, 'the microphone is not turned on.', 5106);
    if (name === 'AudioMixer' && options.id && options.track) {
      this.#audio.addMusic(options.id, options.track);
      this.#publish();
    }
    if (name === 'AIDenoiser') {
      const { ok } = await fetch(`${this.#assetsPath}/denoiser-wasm.js`, { method: 'HEAD' });
      if (!ok) throw new RtcError(ERROR_CODE.INVALID_PARAMETER, 'the denoiser is not there');
    }
  }

  async updatePlugin(): Promise<void> {}

  async stopPlugin(name: string, { id = '' }: { id?: string } = {}): Promise<void> {
    if (name === 'AudioMixer') this.#audio?.removeMusic(id);
    this.#publish();
  }

  async startScreenShare({ option = {} }: Parameters<Real['startScreenShare']>[0] = {}): Promise<void> {
    const { videoTrack, audioTrack, systemAudio } = option;
    const chosen = videoTrack
      ? new MediaStream([videoTrack, ...(audioTrack ? [audioTrack] : [])])
      : await navigator.mediaDevices.getDisplayMedia({ audio: systemAudio ?? false });
    const screen = chosen.getVideoTracks()[0];
    const sound = chosen.getAudioTracks()[0];
    this.#screen = screen;
    if (sound) this.#audio?.addMusic('screen', sound);
    screen?.addEventListener('ended', () => {
      if (this.#screen !== screen) return;
      void this.stopScreenShare();
      this.#emit(EVENT.SCREEN_SHARE_STOPPED);
    });
    this.#publish();
  }

  async stopScreenShare(): Promise<void> {
    this.#screen = undefined;
    this.#audio?.removeMusic('screen');
    this.#publish();
  }

  #sharedBy(userId?: string): MediaStreamTrack | undefined {
    return userId ? [...this.#peers.values()].find((peer) => peer.userId === userId)?.screen : this.#screen;
  }

  async startRemoteVideo({ userId, view }: Parameters<Real['startRemoteVideo']>[0]): Promise<void> {
    const track = this.#sharedBy(userId);
    if (!track || !(view instanceof HTMLElement)) throw new RtcError(ERROR_CODE.INVALID_OPERATION, 'nothing to play');
    await this.stopRemoteVideo({ userId });
    const video = document.createElement('video');
    Object.assign(video, { srcObject: new MediaStream([track]), muted: true, autoplay: true });
    video.style.cssText = 'width:100%;height:100%;object-fit:contain';
    view.append(video);
    this.#views.set(userId, video);
  }

  async stopRemoteVideo({ userId }: { userId: string }): Promise<void> {
    this.#views.get(userId)?.remove();
    this.#views.delete(userId);
  }

  getVideoTrack({ userId }: { userId?: string; streamType?: TRTCStreamType } = {}): MediaStreamTrack | null {
    return this.#sharedBy(userId) ?? null;
  }

  getVideoSnapshot({ userId = '' }: { userId?: string } = {}): string {
    const video = this.#views.get(userId);
    if (!video?.videoWidth) return '';
    const canvas = Object.assign(document.createElement('canvas'), {
      width: video.videoWidth,
      height: video.videoHeight,
    });
    canvas.getContext('2d')?.drawImage(video, 0, 0);
    return canvas.toDataURL();
  }
}
