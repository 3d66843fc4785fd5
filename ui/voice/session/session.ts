import { debug } from '../../kit/debug.ts';
import { withTimeOut } from '../../kit/flow.ts';
import type { UserSigCredentials } from '../../service/session/user-sig.ts';
import type { VoiceDeps } from '../deps.ts';
import type { TRTCCallbacks } from '../rtc/adapter.ts';
import {
  computeTRTCRoomId,
  DEFAULT_AUDIO_QUALITY,
  type PersistedVoice,
  samePlace,
  TRTC_CUSTOM_CMD_BGM_STATE,
  TRTC_CUSTOM_CMD_BGM_STATE_REQUEST,
  TRTC_CUSTOM_CMD_SHARE_STOPPED,
  type VoicePlace,
} from '../rtc/formats.ts';
import { outside } from '../voice.ts';
import { Connection, ConnectionLost, Overtaken } from './connection.ts';
import { Media, type MediaDeps } from './media.ts';
import { Microphone, type MicrophoneChoices } from './microphone.ts';
import { Playback, percent } from './playback.ts';
import { Speaking } from './speaking.ts';
import type { VoiceStore } from './state.ts';

/** SDK error codes for a lost connection. A firewall is reported as 5500 with the extra code 5501. */
const TRTC_DISCONNECT_CODES = [5500, 5501, 16386, 16387, 16390, 16391, 16392, 16449];
/** With code 5500: the credentials expired while in the room. */
const USER_SIG_EXPIRED = 5502;
/** With code 5400: the room refused the credentials. */
const USER_SIG_INVALID_CODES = [70001, 70052];

/** The entry timeout: behind a firewall the SDK retries for ever. */
const ENTRY_WAIT = 15_000;
/** How long after "DISCONNECTED" the SDK may take to reconnect or to report a kick. */
const REPAIR_WAIT = 1000;
/** The timeout of a graceful exit; the client is destroyed either way. */
const EXIT_WAIT = 2000;
/** Users who are already in the room arrive as a burst of events, which plays no join sound. */
const QUIET_START = 2000;
/** How long a member without audio is shown as connecting, before they are taken to be muted. */
const AUDIO_WAIT = 2000;

const isRefusal = (error: unknown): boolean => {
  const { code, extraCode } = Object(error);
  return code === 5400 && USER_SIG_INVALID_CODES.includes(extraCode);
};

type SessionDeps = MediaDeps & Pick<VoiceDeps, 'credentials' | 'prefs'>;

/**
 * The window's session in one RTC room. Every async step belongs to a `Connection`; ending that (by a leave, another
 * room or new credentials) aborts the step, which then can't change the state.
 */
export class VoiceSession {
  /** Called when the connection is lost while the user wants to stay; the owner must reconnect. */
  onLost = () => {};
  /** Called when the user was removed from the room, or the credentials couldn't be renewed. */
  onEnded = (_kicked: boolean) => {};

  readonly media: Media;
  readonly #deps: SessionDeps;
  readonly #state: VoiceStore;
  readonly #speaking: Speaking;
  readonly #playback: Playback;
  readonly #choices: MicrophoneChoices = { micDevice: '', audioQuality: DEFAULT_AUDIO_QUALITY };
  #target?: PersistedVoice;
  #connection?: Connection;
  #microphone?: Microphone;
  #exiting?: Promise<void>;

  constructor(deps: SessionDeps, state: VoiceStore) {
    this.#deps = deps;
    this.#state = state;
    this.media = new Media(deps, state);
    this.#playback = new Playback(deps.rtc, state);
    this.#speaking = new Speaking(deps.clock, (userIds, speaking) => {
      state.mark('isSpeaking', userIds, speaking);
      if (userIds.includes(state.ownId)) state.patch({ localSpeaking: speaking });
    });
  }

  /** Connected to the target, and not leaving. */
  isIn(target: VoicePlace): boolean {
    return this.staysIn(target) && this.#state.get().connected;
  }

  /** Connected to the target or in an outage there, and not leaving. */
  staysIn(target: VoicePlace): boolean {
    return this.inCall && samePlace(this.#target, target);
  }

  /** From the end of the first entry until the user leaves, outages included. */
  get inCall(): boolean {
    const { connected, interrupted } = this.#state.get();
    return (connected || interrupted) && !this.#exiting;
  }

  /** The current client couldn't open or close the microphone as requested. */
  get micFailed(): boolean {
    return this.#microphone?.failed ?? false;
  }

  /**
   * Enters another room; `onBegun` may set its initial state. If the signal aborts, the entry rejects and cleans up.
   */
  async enter(target: PersistedVoice, signal: AbortSignal, onBegun: () => void): Promise<void> {
    this.#resetState();
    this.#target = target;
    this.#choices.audioQuality = target.audioQuality;
    const { guildId, channelId, channelName } = target;
    const aiDenoiseOn = this.#deps.prefs.getVoicePrefs().aiDenoise;
    this.#state.patch({ guildId, channelId, channelName, aiDenoiseOn });
    onBegun();
    await this.#connect(signal).catch((error) => {
      if (this.#target === target) this.#resetState();
      throw error;
    });
  }

  /** Re-enters the room after a lost connection, keeping the user's settings. */
  enterAgain(signal: AbortSignal): Promise<void> {
    return this.#connect(signal);
  }

  /** Disconnects from the room, but keeps the state for reconnecting. */
  drop(): void {
    if (!this.inCall) return;
    this.media.interrupt();
    this.#letGo();
    this.#state.patch({ connected: false, connecting: false, interrupted: true, remoteUsers: [], participants: [] });
  }

  /** The microphone closes at once; exiting the room may take a while. */
  exit(): Promise<void> {
    if (this.#exiting) return this.#exiting;
    const { connected, connecting } = this.#state.get();
    if (!connected || connecting) {
      this.#resetState();
      return Promise.resolve();
    }
    this.#exiting = this.#leaveRoom().then(() => {
      this.#exiting = undefined;
      this.#resetState();
    });
    return this.#exiting;
  }

  /** Releases everything at once. */
  dispose(): void {
    this.#resetState();
  }

  /** Call after `micWanted` or `serverMuted` changes. Without a client, the next one applies them. */
  async followMicWish(byHand = false): Promise<void> {
    await this.#microphone?.follow(byHand);
  }

  prepareMic(): Promise<boolean> {
    return this.#microphone?.prepare() ?? Promise.resolve(false);
  }

  async toggleSpeaker(on: boolean): Promise<boolean> {
    return this.inCall && this.#turnSpeaker(on, '扬声器操作失败:');
  }

  async forceDeaf(deafened: boolean): Promise<void> {
    if (this.#target) await this.#turnSpeaker(!deafened, 'forceDeaf 失败:');
  }

  async #turnSpeaker(on: boolean, failure: string): Promise<boolean> {
    try {
      await this.#playback.turn(on);
      return true;
    } catch (error) {
      console.error(failure, error);
      return false;
    }
  }

  setMicVolume(volume: number): void {
    this.#state.patch({ micVolume: percent(volume) });
    this.#microphone?.changeVolume();
  }

  setMicDevice(deviceId: string): void {
    this.#choices.micDevice = deviceId;
    void this.#microphone?.changeDevice();
  }

  setSpeakerVolume = (volume: number) => this.#playback.setVolume(volume);
  setUserVolume = (userId: string, volume: number) => this.#playback.setUserVolume(userId, volume);
  toggleRemoteMute = (userId: string) => this.#playback.toggleMute(userId);
  setSpeakerDevice = (deviceId: string) => void this.#playback.setDevice(deviceId);

  async toggleAIDenoise(): Promise<void> {
    const { connected, micOn, aiDenoiseOn } = this.#state.get();
    const { toast } = this.#deps.notices;
    if (!connected) return;
    if (aiDenoiseOn) await this.setAIDenoise(false);
    else if (!micOn) toast('info', '请先开启麦克风');
    else if (!this.#connection?.credentials) toast('info', '语音凭证未就绪，请稍后再试');
    else await this.setAIDenoise(true);
  }

  /**
   * While the microphone is closed, the setting is stored and applied when it opens. After a refusal the plugin is
   * retried only if the user has switched it on `anew`.
   */
  async setAIDenoise(wanted: boolean, anew = true): Promise<void> {
    const { micOn, aiDenoiseOn } = this.#state.get();
    const [connection, denoiser] = [this.#connection, this.#microphone?.denoiser];
    if (!this.inCall || aiDenoiseOn === wanted || (wanted && !anew && denoiser?.refused)) return;
    this.#state.patch({ aiDenoiseOn: wanted });
    if (!connection || !denoiser) return;
    if (!wanted) return denoiser.stop();
    denoiser.refused = false;
    try {
      if (micOn) await denoiser.start();
    } catch (error) {
      if (connection.over) return;
      this.#state.patch({ aiDenoiseOn: false });
      console.error('[TRTC] AI 降噪开启失败:', error);
      const unpaid = /not pay|未开通|套餐|package/i.test(String(Object(error).message ?? error));
      if (unpaid) this.#deps.notices.toast('info', 'AI 降噪功能暂不可用', 5000);
      else this.#deps.notices.toast('error', 'AI 降噪开启失败，请稍后重试');
    }
  }

  /** Creates a client and enters the room; refused credentials are renewed once. */
  async #connect(signal?: AbortSignal): Promise<void> {
    const { rtc, credentials, clock, notices, devices } = this.#deps;
    const [state, speaking, choices] = [this.#state, this.#speaking, this.#choices];
    this.#letGo();
    const connection = new Connection(clock);
    this.#connection = connection;
    const giveUp = () => connection.end();
    signal?.addEventListener('abort', giveUp);
    state.patch({ connecting: true });
    try {
      const { sig } = await this.#entryStep(connection, () => credentials.ensureUserSig());
      try {
        await this.#enterWith(connection, sig);
      } catch (error) {
        if (!isRefusal(error)) throw error;
        console.warn('[TRTC] 进房失败触发 sig 兜底重试:', error);
        credentials.clearCachedUserSig();
        await this.#enterWith(connection, await this.#entryStep(connection, () => credentials.fetchFreshUserSig()));
      }
      connection.throwIfOver();
    } catch (error) {
      if (this.#connection === connection) {
        this.#letGo();
        state.patch({ connecting: false });
      }
      throw error;
    } finally {
      signal?.removeEventListener('abort', giveUp);
    }
    const microphone = new Microphone({ rtc, state, speaking, notices, devices, connection, choices });
    this.#microphone = microphone;
    const { connected: replacesClient, voiceMode } = state.get();
    state.patch({ connected: true, connecting: false, interrupted: false });
    if (replacesClient && voiceMode === 'push-to-talk') void microphone.prepare();
    void microphone.follow(false, replacesClient ? '[TRTC] 重连恢复麦克风失败:' : undefined);
    if (!connection.over) this.media.resume(connection, microphone);
    connection.after(QUIET_START, () => this.#forgetMissing(connection));
    if (connection.expired) void this.#reconnectWithFreshSig();
  }

  async #entryStep<T>(connection: Connection, begin: () => Promise<T>): Promise<T> {
    const cancel = connection.after(ENTRY_WAIT, () => connection.end(new ConnectionLost()));
    try {
      return await connection.until(begin);
    } finally {
      cancel();
    }
  }

  async #enterWith(connection: Connection, sig: UserSigCredentials): Promise<void> {
    const { rtc, clock } = this.#deps;
    const { guildId, channelId } = this.#target as PersistedVoice;
    await this.#entryStep(connection, () => rtc.createTRTC({ ...this.#callbacks, ...this.media.callbacks }));
    const credentials = { sdkAppId: Number(sig.sdk_app_id), userId: String(sig.user_id), userSig: sig.user_sig };
    Object.assign(connection, { credentials, since: clock.now(), down: false, expired: false });
    this.#state.ownId = credentials.userId;
    const roomId = computeTRTCRoomId(guildId, channelId);
    await this.#entryStep(connection, () => rtc.enterRoom({ ...credentials, roomId }));
    connection.entered = true;
    this.#watchSocket(connection);
    await this.#entryStep(connection, () => this.#playback.begin(connection));
    void rtc.sendCustomMessage(TRTC_CUSTOM_CMD_BGM_STATE_REQUEST, { userId: credentials.userId });
  }

  /** Reconnects with a new client and new credentials after the old ones expired in the room. */
  async #reconnectWithFreshSig(): Promise<void> {
    const { credentials, notices } = this.#deps;
    const target = this.#target;
    console.warn('[TRTC] UserSig 失效触发重连，房间:', { gid: target?.guildId, cid: target?.channelId });
    credentials.clearCachedUserSig();
    try {
      await this.#connect();
      notices.toast('info', '语音连接已恢复');
    } catch (error) {
      if (error instanceof Overtaken || !this.inCall) return;
      if (error instanceof ConnectionLost) return this.#interrupt();
      console.error('[TRTC] sig 过期自动重连失败:', error);
      this.#resetState();
      this.onEnded(false);
      notices.toast('error', '语音连接已断开，请重新进入');
    }
  }

  async #leaveRoom(): Promise<void> {
    const { rtc, clock } = this.#deps;
    this.media.end();
    this.#endConnection();
    rtc.stopMic().catch(debug);
    const userId = this.#state.ownId;
    const goodbye = async (late: AbortSignal) => {
      await rtc.sendCustomMessage(TRTC_CUSTOM_CMD_BGM_STATE, { userId, playing: false });
      await rtc.sendCustomMessage(TRTC_CUSTOM_CMD_SHARE_STOPPED, { userId });
      // After the timeout the client may already be a new one.
      if (!late.aborted) await rtc.exitRoom();
    };
    await withTimeOut(EXIT_WAIT, goodbye, clock).catch(debug);
  }

  /** Aborts the client's pending steps. From here on its connection events, errors and kicks are ignored. */
  #endConnection(): void {
    this.#connection?.end();
    this.#connection = undefined;
    this.#microphone = undefined;
    this.#state.patch({ micOn: false, localAudioVolume: 0 });
  }

  /** Also destroys the client. */
  #letGo(): void {
    this.media.suspend();
    this.#deps.rtc.destroyTRTC();
    this.#endConnection();
    this.#speaking.clear();
    // The next client asks the room who is playing music.
    this.#state.clearMarks();
  }

  #resetState(): void {
    this.media.end();
    this.#letGo();
    this.#target = undefined;
    this.#playback.forget();
    this.#state.audioSettled.clear();
    this.#state.patch(outside);
  }

  /**
   * "DISCONNECTED" alone isn't a loss: the SDK also emits it before reconnecting its socket, before a kick, and between
   * the attempts of an entry.
   */
  #watchSocket(connection: Connection): void {
    if (!connection.entered) return;
    if (connection.down) {
      connection.cancelLoss ??= connection.after(REPAIR_WAIT, () => this.#lose(connection));
    } else {
      connection.cancelLoss?.();
      connection.cancelLoss = undefined;
    }
  }

  /** Fails a pending entry, or hands an established connection to recovery. */
  #lose(connection: Connection): void {
    if (this.#state.get().connecting) connection.end(new ConnectionLost());
    else this.#interrupt();
  }

  #interrupt(): void {
    this.drop();
    this.onLost();
  }

  /** Removes users who left between two clients, since neither client reports them. */
  #forgetMissing(connection: Connection): void {
    const { remoteUsers } = this.#state.get();
    const here = remoteUsers.filter(({ userId }) => connection.found.has(userId));
    if (!connection.over && here.length < remoteUsers.length) this.#state.patch({ remoteUsers: here });
  }

  /** Plays the join or leave sound, except for users who were already in the room. */
  #announce(cue: 'user-joined' | 'user-left'): void {
    const { clock, notices } = this.#deps;
    if (this.#connection && clock.now() - this.#connection.since > QUIET_START) notices.playSound(cue);
  }

  #setAudioAvailable(userId: string, audioAvailable: boolean): void {
    if (audioAvailable) this.#state.audioSettled.add(userId);
    const remoteUsers = this.#state.get().remoteUsers;
    this.#state.patch({
      remoteUsers: remoteUsers.map((user) => (user.userId === userId ? { ...user, audioAvailable } : user)),
    });
    // A user who publishes no audio is shown as muted, and gets no further volume readings.
    if (!audioAvailable) this.#speaking.silence(userId);
    this.#state.refreshParticipant(userId);
  }

  readonly #callbacks: TRTCCallbacks = {
    onConnectionStateChanged: (state) => {
      if (!this.#connection) return;
      this.#connection.down = state === 'DISCONNECTED';
      this.#watchSocket(this.#connection);
    },
    onError: (code, extraCode) => {
      console.error('TRTC error:', { code, extraCode });
      const connection = this.#connection;
      if (!connection || !TRTC_DISCONNECT_CODES.includes(code)) return;
      if (code !== 5500 || extraCode !== USER_SIG_EXPIRED) this.#lose(connection);
      else if (this.#state.get().connecting) connection.expired = true;
      else void this.#reconnectWithFreshSig();
    },
    onKickedOut: () => {
      if (!this.#connection || this.#connection.over) return;
      this.#resetState();
      this.onEnded(true);
    },
    onRemoteUserEnter: (userId) => {
      // Reset the audio flag: the user may have muted since the previous client, and this one reports it again.
      const others = this.#state.get().remoteUsers.filter((user) => user.userId !== userId);
      this.#state.patch({ remoteUsers: [...others, { userId, audioAvailable: false }] });
      this.#connection?.found.add(userId);
      // The SDK reports existing audio at once.
      this.#connection?.after(AUDIO_WAIT, () => {
        this.#state.audioSettled.add(userId);
        this.#state.refreshParticipant(userId);
      });
      this.#playback.userEntered(userId);
      this.#announce('user-joined');
    },
    onRemoteUserExit: (userId) => {
      const { remoteUsers } = this.#state.get();
      this.#state.patch({ remoteUsers: remoteUsers.filter((user) => user.userId !== userId) });
      this.#speaking.silence(userId);
      this.#state.mark('isPlayingBgm', userId, false);
      this.#announce('user-left');
    },
    onRemoteAudioAvailable: (userId) => this.#setAudioAvailable(userId, true),
    onRemoteAudioUnavailable: (userId) => this.#setAudioAvailable(userId, false),
    onRemoteAudioVolume: (userId, volume) => this.#speaking.hear(userId, volume),
    onLocalAudioVolume: (volume) => {
      // A last reading can arrive after the microphone has closed.
      const { micOn, bgmOn } = this.#state.get();
      if (!micOn && !bgmOn) return;
      this.#state.patch({ localAudioVolume: percent(volume) });
      this.#speaking.hear(this.#state.ownId, volume);
    },
  };
}
