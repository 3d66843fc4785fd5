// Stand-in for the voice SDK in the pages: the part that the application uses, over the browser's own WebRTC.
import type { TRTC as Real, TRTCEventTypes, TRTCStreamType } from 'trtc-sdk-v5';
import { serialLane, sleep } from '../../ui/kit/flow.ts';
import { ERROR_CODE, RtcError } from './failure.ts';
import { LocalAudio, type LocalAudioConfig } from './local-audio.ts';
import { Peer } from './peer.ts';
import { PlayedPeer } from './played-peer.ts';
import type { FromPage, Other, ToPage } from './protocol.ts';
import { Signalling } from './signalling.ts';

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
/**
 * Both classes offer the same members, so the code below rarely needs to know which one it holds.
 */
type Remote = Peer | PlayedPeer;
type Handler = (event: object) => void;
type PluginOptions = { id?: string; track?: MediaStreamTrack; volume?: number };
/**
 * The members of the real class that this one has to match; `implements Pick<Real, Used>` lets the
 * compiler check their signatures.
 */
type Used =
  | ('enterRoom' | 'exitRoom' | 'destroy' | 'enableAudioVolumeEvaluation' | 'sendCustomMessage')
  | ('startLocalAudio' | 'updateLocalAudio' | 'stopLocalAudio' | 'muteRemoteAudio' | 'setRemoteAudioVolume')
  | ('startScreenShare' | 'stopScreenShare' | 'startRemoteVideo' | 'stopRemoteVideo')
  | ('getAudioTrack' | 'getVideoTrack' | 'getVideoSnapshot');

/** Signalling fails harmlessly when a peer leaves during negotiation and closes the connection. */
const ignore = () => {};

const aborted = (call: string, why: string) => new RtcError(ERROR_CODE.OPERATION_ABORT, `${call} abort: ${why}`);

/** The real SDK reports a kick 20 to 85 ms after its "DISCONNECTED". */
const KICK_TOLD_AFTER = 50;

/**
 * Clients that are not destroyed yet, so that the static speaker choice can reach their peers.
 */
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
    // Stored before the first await, so a peer that is met while the loop runs picks up the new
    // device in `#meet`.
    speaker = deviceId;
    for (const client of clients) for (const peer of client.#peers.values()) await peer.setSpeaker(deviceId);
  }

  readonly #assetsPath: string;
  readonly #handlers = new Map<string, Set<Handler>>();
  /**
   * Keyed by connection id, not by user, because a user who reconnects gets a new id. Lookups by
   * user therefore search the values.
   */
  readonly #peers = new Map<number, Remote>();
  readonly #mutes = new Map<string, boolean>();
  readonly #volumes = new Map<string, number>();
  readonly #views = new Map<string, HTMLVideoElement>();
  readonly #plugins = new Set<string>();
  #signalling?: Signalling;
  /**
   * Kept so that `exitRoom` can wait for the join to settle.
   */
  #entering?: Promise<void>;
  #joined = false;
  readonly #audio = new LocalAudio();
  /** Serialises the starts, updates and stops of local audio. */
  readonly #audioLane = serialLane();
  #screen?: MediaStreamTrack;
  /** The stream that the client captured itself, and so must stop itself. */
  #ownCapture?: MediaStream;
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
    // The name '*' removes the handlers of all events, whatever handler is passed.
    if (name === '*') this.#handlers.clear();
    this.#handlers.get(name)?.delete(handler as Handler);
    return this;
  }

  /**
   * Handlers run synchronously and may call back into the client, so callers update their state
   * before they emit.
   */
  #emit<Event extends Name>(name: `${Event}`, event: object = {}): void {
    for (const handler of this.#handlers.get(name) ?? []) handler(event);
  }

  enterRoom(params: { userId: string; userSig: string; roomId?: number }): Promise<void> {
    this.#entering = this.#enter(params);
    return this.#entering;
  }

  /**
   * Being async, it reports a duplicate join as a rejected promise. `#joined` is not set here but
   * in `#welcome`, once the service has accepted the user.
   */
  async #enter({ userId, userSig, roomId = 0 }: Parameters<TRTC['enterRoom']>[0]): Promise<void> {
    if (this.#joined) throw new RtcError(ERROR_CODE.INVALID_OPERATION, 'duplicate join() called.');
    this.#signalling = new Signalling(
      { kind: 'enter', userId, userSig, roomId },
      {
        state: (state) => this.#emit(EVENT.CONNECTION_STATE_CHANGED, { state }),
        error: (error) => this.#emit(EVENT.ERROR, error),
        welcome: (others) => this.#welcome(others),
        message: (message) => this.#hear(message),
      },
    );
    await this.#signalling.connect();
  }

  /** After a reconnect all peer connections are new, but only users who joined or left meanwhile are announced. */
  #welcome(others: Other[]): void {
    // Matches old peers to new ones by user: someone who had id 4 before the reconnect and has id
    // 9 now is the same user, and gets no second enter event. On a first join the map is empty.
    const known = new Map([...this.#peers.values()].map((peer) => [peer.userId, peer]));
    for (const [id, peer] of this.#peers) {
      if (others.some(({ userId }) => userId === peer.userId)) peer.close();
      else this.#hear({ kind: 'left', id });
    }
    this.#peers.clear();
    // Has to precede `#publish`, which does nothing before the join. As the peer map is empty
    // here, that call only tells the service which streams exist; the new peers get their tracks
    // in `#meet`.
    this.#joined = true;
    this.#publish();
    // This side is the newcomer, so it calls each of the others. Users who enter later call this
    // client instead.
    for (const other of others) this.#meet(other, known.get(other.userId)).call().catch(ignore);
  }

  /** Like the real SDK, waits for a join in progress. */
  async exitRoom(): Promise<void> {
    // A failed join is swallowed here, since its caller already gets the error, and leaving goes
    // ahead regardless.
    await this.#entering?.catch(() => {});
    this.#part();
  }

  /** Like the real SDK, aborts a join in progress. */
  destroy(): void {
    if (this.#joined) {
      throw new RtcError(ERROR_CODE.INVALID_OPERATION, 'please call exitRoom() before destroy().');
    }
    this.#part();
    this.#handlers.clear();
    // Queued behind any running start or update, so that the audio context is not closed in the
    // middle of one.
    void this.#audioLane(() => this.#audio.close());
    clearInterval(this.#measuring);
    clients.delete(this);
  }

  /**
   * Emits nothing. Mutes of remote users are forgotten, but their volumes, the local audio and the
   * screen share survive, so `#welcome` publishes the local streams again after the next join.
   */
  #part(): void {
    this.#signalling?.close();
    this.#joined = false;
    this.#mutes.clear();
    for (const peer of this.#peers.values()) peer.close();
    this.#peers.clear();
  }

  #tell(message: FromPage): void {
    this.#signalling?.send(message);
  }

  #meet(other: Other, before?: Remote): Remote {
    const peer = other.played
      ? new PlayedPeer(other, other.played)
      : new Peer(other, this.#tracks, (signal) => this.#tell({ kind: 'signal', to: other.id, signal }));
    // The peer is stored and has its mute and volume before any event goes out, so a handler can
    // already act on it.
    this.#peers.set(other.id, peer);
    this.#play(peer);
    if (speaker) void peer.setSpeaker(speaker);
    if (!before) this.#emit(EVENT.REMOTE_USER_ENTER, { userId: other.userId });
    // A share that continues across a reconnect is announced as a new stream.
    const { audio = false, screen = false } = before?.published ?? {};
    // If the share went on, the earlier state is passed as false, which yields "available". If it
    // ended during the gap, true is passed, which yields "unavailable". Audio that went on yields
    // no event.
    this.#announce(peer, { audio, screen: screen && !other.published.screen });
    return peer;
  }

  /**
   * Handles messages from the service, and also the departures that `#welcome` makes up. Messages
   * about an unknown connection id are dropped.
   */
  #hear(message: ToPage): void {
    const peerOf = (id: number) => this.#peers.get(id);
    if (message.kind === 'entered') this.#meet(message.other);
    if (message.kind === 'signal') peerOf(message.from)?.hear(message.signal).catch(ignore);
    if (message.kind === 'published') {
      const peer = peerOf(message.id);
      const before = peer?.published;
      if (!peer || !before) return;
      // The new state goes in first, because `#announce` compares the peer's current state with
      // the one passed to it.
      peer.published = message.published;
      this.#announce(peer, before);
    }
    if (message.kind === 'left') {
      const peer = peerOf(message.id);
      if (!peer) return;
      const before = peer.published;
      // Treats leaving as publishing nothing, so the "unavailable" events come before the exit
      // event.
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
    if (message.kind === 'share-timeout' && this.#screen) {
      // It contains no await, so the share is already gone and the change published when the next
      // line emits.
      void this.stopScreenShare();
      this.#emit(EVENT.PUBLISH_STATE_CHANGED, { mediaType: 'screen', state: 'stopped', reason: 'timeout' });
    }
    if (message.kind === 'kicked') {
      this.#part();
      this.#emit(EVENT.CONNECTION_STATE_CHANGED, { state: 'DISCONNECTED' });
      // `#part` keeps the handlers, so they still get this event. If the client is destroyed
      // during the delay, nobody hears it.
      setTimeout(() => this.#emit(EVENT.KICKED_OUT, { reason: message.reason }), KICK_TOLD_AFTER);
    }
  }

  /**
   * Emits an event only for a stream whose state changed: audio going from false to true gives one
   * event, and equal states give none.
   */
  #announce({ userId, published }: Remote, before: Peer['published']): void {
    if (published.audio !== before.audio) {
      this.#emit(published.audio ? EVENT.REMOTE_AUDIO_AVAILABLE : EVENT.REMOTE_AUDIO_UNAVAILABLE, { userId });
    }
    if (published.screen !== before.screen) {
      const event = { userId, streamType: 'sub' };
      this.#emit(published.screen ? EVENT.REMOTE_VIDEO_AVAILABLE : EVENT.REMOTE_VIDEO_UNAVAILABLE, event);
    }
  }

  /**
   * The audio is the mixer's output, which exists even in silence, so only the screen can be null.
   */
  get #tracks() {
    return { audio: this.#audio.track, screen: this.#screen ?? null };
  }

  /**
   * Hands the tracks to the peers and the flags to the service. The flags are needed because a
   * silent mix still has a track. Before a join it does nothing, as `#welcome` catches up later.
   */
  #publish(): void {
    if (!this.#joined) return;
    for (const peer of this.#peers.values()) void peer.publish(this.#tracks);
    this.#tell({
      kind: 'publish',
      published: { audio: this.#audio.audible, screen: this.#screen !== undefined },
    });
  }

  startLocalAudio(config: LocalAudioConfig = {}): Promise<void> {
    return this.#audioLane(async () => {
      // Checked inside the lane, so the second of two quick starts sees the result of the first
      // and is rejected.
      if (this.#audio.capturing) throw aborted('startLocalAudio', 'already started');
      // Starts unmuted unless the config says otherwise.
      await this.#audio.update({ mute: false, ...config });
      this.#publish();
    });
  }

  async updateLocalAudio(config: LocalAudioConfig): Promise<void> {
    // A volume change waits briefly, in case another one follows.
    if (config.option?.captureVolume !== undefined) await sleep(200);
    await this.#audioLane(async () => {
      if (!this.#audio.capturing) throw aborted('updateLocalAudio', 'not started');
      await this.#audio.update(config);
      this.#publish();
    });
  }

  /**
   * Also works when nothing was started. Music that is still playing keeps the audio published.
   */
  stopLocalAudio(): Promise<void> {
    return this.#audioLane(() => {
      this.#audio.stopMicrophone();
      this.#publish();
    });
  }

  async muteRemoteAudio(userId: string, mute: boolean): Promise<void> {
    // Stored even if the user is absent, so that `#meet` applies it when they arrive.
    this.#mutes.set(userId, mute);
    for (const peer of this.#peers.values()) {
      if (userId === '*') peer.muted = mute;
      else if (userId === peer.userId) this.#play(peer);
    }
  }

  setRemoteAudioVolume(userId: string, volume: number): void {
    // The common volume replaces the individual ones set so far: after 80 for one user, '*' with
    // 30 brings that user to 30. A later individual value wins again.
    if (userId === '*') for (const known of this.#volumes.keys()) this.#volumes.set(known, volume);
    this.#volumes.set(userId, volume);
    for (const peer of this.#peers.values()) if (userId === '*' || userId === peer.userId) this.#play(peer);
  }

  /** A per-user mute takes precedence over the mute for all users. */
  #play(peer: Remote): void {
    peer.muted = this.#mutes.get(peer.userId) ?? this.#mutes.get('*') ?? false;
    peer.setVolume(this.#volumes.get(peer.userId) ?? this.#volumes.get('*') ?? 100);
  }

  enableAudioVolumeEvaluation(interval = 2000): void {
    // A new interval replaces the old one, and zero or less just switches the reports off.
    clearInterval(this.#measuring);
    if (interval <= 0) return;
    this.#measuring = setInterval(() => {
      const audible = [...this.#peers.values()].filter(({ published }) => published.audio);
      const result = audible.map(({ userId, level }) => ({ userId, volume: level }));
      // The local user comes first, under an empty id. A muted microphone is still listed, with a
      // level of 0, because the level is measured behind the gains.
      if (this.#audio.capturing || this.#audio.audible) result.unshift({ userId: '', volume: this.#audio.level() });
      this.#emit(EVENT.AUDIO_VOLUME, { result });
    }, interval);
  }

  /**
   * The data has to be UTF-8 text, since it travels as a string in a JSON message. Exactly 1,000
   * bytes still pass.
   */
  async sendCustomMessage({ cmdId, data }: { cmdId: number; data: ArrayBuffer }): Promise<void> {
    if (!this.#joined) throw new RtcError(ERROR_CODE.INVALID_OPERATION, 'you are not enter room yet.');
    if (data.byteLength > 1000) throw new RtcError(ERROR_CODE.INVALID_PARAMETER, 'the message is over 1,000 bytes');
    this.#tell({ kind: 'command', cmdId, text: new TextDecoder().decode(data) });
  }

  /** The mixer needs no microphone, and ignores `volume` for a track. */
  async startPlugin(name: string, { id = '', track }: PluginOptions = {}): Promise<void> {
    // The id is part of the key, so several mixer tracks can run side by side under different ids.
    if (this.#plugins.has(name + id)) throw aborted('startPlugin', 'already started');
    if (name === 'AIDenoiser') {
      if (!this.#audio.capturing) throw new RtcError(ERROR_CODE.INVALID_OPERATION, 'the microphone is not on.', 5106);
      // Asks whether the asset exists without downloading it. A failure leaves the plugin
      // unrecorded, so it can be started again.
      const { ok } = await fetch(`${this.#assetsPath}/denoiser-wasm.js`, { method: 'HEAD' });
      if (!ok) throw new RtcError(ERROR_CODE.INVALID_PARAMETER, 'the denoiser is not there');
    }
    this.#plugins.add(name + id);
    if (name === 'AudioMixer' && track) {
      this.#audio.addMusic(id, track);
      this.#publish();
    }
  }

  async updatePlugin(name: string, { id = '' }: PluginOptions = {}): Promise<void> {
    if (!this.#plugins.has(name + id)) throw aborted('updatePlugin', 'not started');
  }

  /**
   * Stopping a plugin that is not running is allowed. The state is published again because the
   * music may have been the only audible sound.
   */
  async stopPlugin(name: string, { id = '' }: PluginOptions = {}): Promise<void> {
    this.#plugins.delete(name + id);
    if (name === 'AudioMixer') this.#audio.removeMusic(id);
    this.#publish();
  }

  async startScreenShare({ option = {} }: Parameters<Real['startScreenShare']>[0] = {}): Promise<void> {
    if (this.#screen) throw aborted('startScreenShare', 'already started');
    const { videoTrack, audioTrack, systemAudio } = option;
    // Either the caller's own tracks or a capture that the browser asks the user for; cancelling
    // that prompt rejects the call before any state changes.
    const chosen = videoTrack
      ? new MediaStream([videoTrack, ...(audioTrack ? [audioTrack] : [])])
      : await navigator.mediaDevices.getDisplayMedia({ audio: systemAudio ?? false });
    const screen = chosen.getVideoTracks()[0];
    const sound = chosen.getAudioTracks()[0];
    this.#screen = screen;
    // Tracks supplied by the caller are left out here, so `stopScreenShare` does not end them.
    if (!videoTrack) this.#ownCapture = chosen;
    // The shared sound goes into the mix and reaches the peers through the one audio track.
    if (sound) this.#audio.addMusic('screen', sound);
    screen?.addEventListener('ended', () => {
      // Ignores a late event from a share that has since been stopped or replaced. Calling
      // `stop()` on a track fires no such event, so this covers shares that end from outside, such
      // as from the browser's own controls.
      if (this.#screen !== screen) return;
      void this.stopScreenShare();
      this.#emit(EVENT.SCREEN_SHARE_STOPPED);
    });
    this.#publish();
  }

  async stopScreenShare(): Promise<void> {
    for (const track of this.#ownCapture?.getTracks() ?? []) track.stop();
    this.#ownCapture = undefined;
    this.#screen = undefined;
    this.#audio.removeMusic('screen');
    this.#publish();
  }

  /**
   * Without a user id this is the client's own share.
   */
  #sharedBy(userId?: string): MediaStreamTrack | undefined {
    return userId ? [...this.#peers.values()].find((peer) => peer.userId === userId)?.screen : this.#screen;
  }

  async startRemoteVideo({ userId, view }: Parameters<Real['startRemoteVideo']>[0]): Promise<void> {
    const track = this.#sharedBy(userId);
    if (!track || !(view instanceof HTMLElement)) throw new RtcError(ERROR_CODE.INVALID_OPERATION, 'nothing to play');
    // Keeps one view per user. It comes after the check, so a failed call leaves the earlier view
    // playing.
    await this.stopRemoteVideo({ userId });
    const video = document.createElement('video');
    // Muted because the shared sound arrives with the user's audio; browsers also let muted video
    // start without a user gesture.
    Object.assign(video, { srcObject: new MediaStream([track]), muted: true, autoplay: true });
    video.style.cssText = 'width:100%;height:100%;object-fit:contain';
    view.append(video);
    this.#views.set(userId, video);
  }

  async stopRemoteVideo({ userId }: { userId: string }): Promise<void> {
    const video = this.#views.get(userId);
    if (!video) return;
    // Only the element lets go of the track. The share itself goes on and can be shown again.
    video.srcObject = null;
    video.remove();
    this.#views.delete(userId);
  }

  getAudioTrack(): MediaStreamTrack | null {
    // The raw microphone, not the mix that is sent, or null when nothing is captured.
    return this.#audio.captured;
  }

  getVideoTrack({ userId }: { userId?: string; streamType?: TRTCStreamType } = {}): MediaStreamTrack | null {
    return this.#sharedBy(userId) ?? null;
  }

  getVideoSnapshot({ userId = '' }: { userId?: string } = {}): string {
    const video = this.#views.get(userId);
    // A snapshot needs a view that `startRemoteVideo` has opened for this user.
    if (!video) return '';
    // Before the first frame the canvas is empty, which gives "data:," as the real one does.
    const canvas = Object.assign(document.createElement('canvas'), {
      width: video.videoWidth,
      height: video.videoHeight,
    });
    canvas.getContext('2d')?.drawImage(video, 0, 0);
    return canvas.toDataURL();
  }
}
