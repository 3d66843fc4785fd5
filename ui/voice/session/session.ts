import { debug } from '../../kit/debug.ts';
import { withTimeOut } from '../../kit/flow.ts';
import type { UserSigCredentials } from '../../service/session/user-sig.ts';
import type { VoiceDeps } from '../deps.ts';
import type { TRTCCallbacks } from '../rtc/adapter.ts';
import {
  computeTRTCRoomId,
  DEFAULT_AUDIO_QUALITY,
  type PersistedVoice,
  TRTC_CUSTOM_CMD_BGM_STATE,
  TRTC_CUSTOM_CMD_BGM_STATE_REQUEST,
  TRTC_CUSTOM_CMD_SHARE_STOPPED,
} from '../rtc/formats.ts';
import { outside } from '../voice.ts';
import { Connection, Overtaken } from './connection.ts';
import { Microphone, type MicrophoneChoices } from './microphone.ts';
import { Playback, percent } from './playback.ts';
import { Speaking } from './speaking.ts';
import type { VoiceStore } from './state.ts';

/** Codes of the SDK with which the connection is lost. */
const TRTC_DISCONNECT_CODES = [5500, 16386, 16387, 16390, 16391, 16392, 16449];
/** With code 5500: the credentials ran out inside the room. */
const USER_SIG_EXPIRED = 5502;
/** With code 5400: the room refused the credentials. */
const USER_SIG_INVALID_CODES = [70001, 70052];

/** An orderly exit waits for the network; the client is let go anyway. */
const EXIT_WAIT = 2000;
/** Who was there before us comes with a burst of events, which is no news. */
const QUIET_START = 2000;

const isRefusal = (error: unknown): boolean => {
  const { code, extraCode } = Object(error);
  return code === 5400 && USER_SIG_INVALID_CODES.includes(extraCode);
};

type SessionDeps = Pick<VoiceDeps, 'rtc' | 'credentials' | 'notices' | 'prefs' | 'devices' | 'clock'>;

/**
 * The window's stay in one real-time room. Every step that waits belongs to a `Connection`; whoever lets that go
 * (a leave, another room, new credentials) ends the step too, and nothing of it reaches the state afterwards.
 */
export class VoiceSession {
  /** The connection is gone, the user wants to be in the room: whoever owns the session brings it back. */
  onLost = () => {};
  /** The stay ended from outside: removed from the room, or no credentials to go on with. */
  onEnded = (_kicked: boolean) => {};

  readonly #deps: SessionDeps;
  readonly #state: VoiceStore;
  readonly #speaking: Speaking;
  readonly #playback: Playback;
  readonly #choices: MicrophoneChoices = { micVolume: 100, micDevice: '', audioQuality: DEFAULT_AUDIO_QUALITY };
  #target?: PersistedVoice;
  #connection?: Connection;
  #microphone?: Microphone;

  constructor(deps: SessionDeps, state: VoiceStore) {
    this.#deps = deps;
    this.#state = state;
    this.#playback = new Playback(deps.rtc, state);
    this.#speaking = new Speaking(deps.clock, (userId, speaking) => {
      state.mark('isSpeaking', userId, speaking);
      if (userId === state.ownId) state.patch({ localSpeaking: speaking });
    });
  }

  isIn(target: PersistedVoice): boolean {
    const { connected, guildId, channelId } = this.#state.get();
    return connected && guildId === target.guildId && channelId === target.channelId;
  }

  /** Enters another room. Once the signal aborts, the entry fails and leaves nothing behind. */
  async enter(target: PersistedVoice, signal: AbortSignal): Promise<void> {
    this.#resetState();
    this.#target = target;
    this.#choices.audioQuality = target.audioQuality;
    const { guildId, channelId, channelName } = target;
    const aiDenoiseOn = this.#deps.prefs.getVoicePrefs().aiDenoise;
    this.#state.patch({ guildId, channelId, channelName, aiDenoiseOn });
    await this.#connect(signal).catch((error) => {
      if (this.#target === target) this.#resetState();
      throw error;
    });
  }

  /** Goes back into the room that was lost. What the user had chosen there holds; `openMic`: the microphone too. */
  async enterAgain(signal: AbortSignal, openMic: boolean): Promise<void> {
    if (!openMic) this.#state.patch({ micOn: false });
    await this.#connect(signal);
  }

  /** Out of the room, with everything kept for coming back. */
  drop(): void {
    this.#letGo();
    this.#state.patch({ connected: false, remoteUsers: [], participants: [] });
  }

  async exit(): Promise<void> {
    const target = this.#target;
    await this.#leaveRoom();
    if (this.#target === target) this.#resetState();
  }

  /** Lets everything go at once. */
  dispose(): void {
    this.#resetState();
  }

  async toggleMic(open: boolean): Promise<boolean> {
    return this.#microphone ? this.#microphone.turn(open) : this.#stayClosed(!open);
  }

  async forceMute(muted: boolean): Promise<boolean> {
    return this.#microphone ? this.#microphone.force(muted) : this.#stayClosed(muted);
  }

  /** Between two clients nothing is open; the next one then doesn't open it either. */
  #stayClosed(muted: boolean): boolean {
    if (muted) this.#state.patch({ micOn: false });
    return muted && this.#state.get().connected;
  }

  prepareMic(): Promise<boolean> {
    return this.#microphone?.prepare() ?? Promise.resolve(false);
  }

  toggleSpeaker(on: boolean): Promise<boolean> {
    return this.#turnSpeaker(on, '扬声器操作失败:');
  }

  async forceDeaf(deafened: boolean): Promise<void> {
    await this.#turnSpeaker(!deafened, 'forceDeaf 失败:');
  }

  async #turnSpeaker(on: boolean, failure: string): Promise<boolean> {
    const connection = this.#connection;
    if (!connection || !this.#state.get().connected) return false;
    try {
      await connection.until(() => this.#playback.turn(on));
    } catch (error) {
      if (!connection.over) console.error(failure, error);
      return false;
    }
    this.#state.refreshParticipant(this.#state.ownId);
    return true;
  }

  setMicVolume(volume: number): void {
    this.#choices.micVolume = percent(volume);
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

  /** While the microphone is closed it stays a wish, which the opening microphone grants. */
  async setAIDenoise(wanted: boolean): Promise<void> {
    const { connected, micOn, aiDenoiseOn } = this.#state.get();
    const [connection, microphone] = [this.#connection, this.#microphone];
    if (!connected || !connection || !microphone || aiDenoiseOn === wanted) return;
    this.#state.patch({ aiDenoiseOn: wanted });
    try {
      if (!wanted) await microphone.stopDenoiser();
      else if (micOn) await microphone.startDenoiser();
    } catch (error) {
      if (connection.over) return;
      this.#state.patch({ aiDenoiseOn: false });
      console.error('[TRTC] AI 降噪开启失败:', error);
      const unpaid = /not pay|未开通|套餐|package/i.test(String(Object(error).message ?? error));
      if (unpaid) this.#deps.notices.toast('info', 'AI 降噪功能暂不可用', 5000);
      else this.#deps.notices.toast('error', 'AI 降噪开启失败，请稍后重试');
    }
  }

  /** Makes a client and takes it into the room; credentials that the room refuses are renewed once. */
  async #connect(signal?: AbortSignal): Promise<void> {
    const { rtc, credentials, clock, notices, devices } = this.#deps;
    const [state, speaking, choices] = [this.#state, this.#speaking, this.#choices];
    this.#letGo();
    const connection = new Connection();
    this.#connection = connection;
    const giveUp = () => connection.end();
    signal?.addEventListener('abort', giveUp);
    this.#state.patch({ connecting: true });
    try {
      const { sig } = await connection.until(() => credentials.ensureUserSig());
      try {
        await this.#enterWith(connection, sig);
      } catch (error) {
        if (!isRefusal(error)) throw error;
        console.warn('[TRTC] 进房失败触发 sig 兜底重试:', error);
        credentials.clearCachedUserSig();
        await this.#enterWith(connection, await connection.until(() => credentials.fetchFreshUserSig()));
      }
      this.#microphone = new Microphone({ rtc, state, speaking, notices, devices, connection, choices });
      void this.#microphone.restore();
      this.#state.patch({ connected: true });
      clock.after(QUIET_START, () => this.#forgetMissing(connection));
    } catch (error) {
      if (this.#connection === connection) this.#letGo();
      throw error;
    } finally {
      signal?.removeEventListener('abort', giveUp);
      if (this.#connection === connection || !this.#connection) this.#state.patch({ connecting: false });
    }
  }

  async #enterWith(connection: Connection, sig: UserSigCredentials): Promise<void> {
    const { rtc, clock } = this.#deps;
    const { guildId, channelId } = this.#target as PersistedVoice;
    await connection.until(() => rtc.createTRTC(this.#callbacks));
    connection.since = clock.now();
    const credentials = { sdkAppId: Number(sig.sdk_app_id), userId: String(sig.user_id), userSig: sig.user_sig };
    connection.credentials = credentials;
    this.#state.ownId = credentials.userId;
    await connection.until(() => rtc.enterRoom({ ...credentials, roomId: computeTRTCRoomId(guildId, channelId) }));
    await connection.until(() => this.#playback.begin());
    void rtc.sendCustomMessage(TRTC_CUSTOM_CMD_BGM_STATE_REQUEST, { userId: credentials.userId });
  }

  /** The credentials ran out inside the room: a new client goes on with new ones. */
  async #reconnectWithFreshSig(): Promise<void> {
    const { credentials, notices } = this.#deps;
    const target = this.#target;
    console.warn('[TRTC] UserSig 失效触发重连，房间:', { gid: target?.guildId, cid: target?.channelId });
    credentials.clearCachedUserSig();
    try {
      await this.#connect();
      notices.toast('info', '语音连接已恢复');
    } catch (error) {
      if (error instanceof Overtaken) return;
      console.error('[TRTC] sig 过期自动重连失败:', error);
      this.#resetState();
      this.onEnded(false);
      notices.toast('error', '语音连接已断开，请重新进入');
    }
  }

  async #leaveRoom(): Promise<void> {
    const { rtc, clock } = this.#deps;
    const connection = this.#connection;
    if (!connection || !this.#state.get().connected) return;
    connection.end();
    const userId = this.#state.ownId;
    const goodbye = async (late: AbortSignal) => {
      await rtc.sendCustomMessage(TRTC_CUSTOM_CMD_BGM_STATE, { userId, playing: false });
      await rtc.sendCustomMessage(TRTC_CUSTOM_CMD_SHARE_STOPPED, { userId });
      // By then the client may be another.
      if (!late.aborted) await rtc.exitRoom();
    };
    await withTimeOut(EXIT_WAIT, goodbye, clock).catch(debug);
  }

  /** Ends what waits for the client, and the client. */
  #letGo(): void {
    this.#connection?.end();
    this.#speaking.clear();
    // The next client asks who plays music.
    this.#state.clearMarks();
    this.#connection = undefined;
    this.#microphone = undefined;
    this.#deps.rtc.destroyTRTC();
  }

  #resetState(): void {
    this.#letGo();
    this.#target = undefined;
    this.#playback.forget();
    this.#state.patch(outside);
  }

  #lose(): void {
    // A leaving client reports its end too.
    if (this.#connection?.over || !this.#state.get().connected) return;
    this.drop();
    this.onLost();
  }

  /** Whoever left while one client followed another is announced by neither. */
  #forgetMissing(connection: Connection): void {
    const { remoteUsers } = this.#state.get();
    const here = remoteUsers.filter(({ userId }) => connection.found.has(userId));
    if (!connection.over && here.length < remoteUsers.length) this.#state.patch({ remoteUsers: here });
  }

  /** The cue for who comes and goes, but not for those whom we found here. */
  #announce(cue: 'user-joined' | 'user-left'): void {
    const { clock, notices } = this.#deps;
    if (this.#connection && clock.now() - this.#connection.since > QUIET_START) notices.playSound(cue);
  }

  #setAudioAvailable(userId: string, audioAvailable: boolean): void {
    const remoteUsers = this.#state.get().remoteUsers;
    this.#state.patch({
      remoteUsers: remoteUsers.map((user) => (user.userId === userId ? { ...user, audioAvailable } : user)),
    });
    // Who publishes nothing is shown as muted, and their volume isn't told any more.
    if (!audioAvailable) this.#speaking.silence(userId);
    this.#state.refreshParticipant(userId);
  }

  #obey(cmdId: number, payload: unknown, sender: string): void {
    const { userId, playing } = Object(payload);
    if (cmdId === TRTC_CUSTOM_CMD_BGM_STATE) this.#state.mark('isPlayingBgm', sender, playing === true);
    // Each may only end their own share.
    if (cmdId === TRTC_CUSTOM_CMD_SHARE_STOPPED && userId === sender) {
      const { remoteScreenSharers, shareStreamVersions } = this.#state.get();
      this.#state.patch({
        remoteScreenSharers: remoteScreenSharers.filter((id) => id !== sender),
        shareStreamVersions: new Map([...shareStreamVersions].filter(([id]) => id !== sender)),
      });
    }
  }

  readonly #callbacks: TRTCCallbacks = {
    onConnectionStateChanged: (state) => {
      if (state === 'DISCONNECTED') this.#lose();
    },
    onError: (code, extraCode) => {
      console.error('TRTC error:', { code, extraCode });
      if (code === 5500 && extraCode === USER_SIG_EXPIRED) {
        if (!this.#connection?.over && this.#state.get().connected) void this.#reconnectWithFreshSig();
      } else if (TRTC_DISCONNECT_CODES.includes(code)) this.#lose();
    },
    onKickedOut: () => {
      this.#resetState();
      this.onEnded(true);
    },
    onRemoteUserEnter: (userId) => {
      // Whom the client before had met may have closed the microphone since: this one tells who is heard.
      const others = this.#state.get().remoteUsers.filter((user) => user.userId !== userId);
      this.#state.patch({ remoteUsers: [...others, { userId, audioAvailable: false }] });
      this.#connection?.found.add(userId);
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
      // The last reading comes after the microphone has closed.
      const { micOn, bgmOn } = this.#state.get();
      if (!micOn && !bgmOn) return;
      this.#state.patch({ localAudioVolume: percent(volume) });
      this.#speaking.hear(this.#state.ownId, volume);
    },
    onCustomMessage: (cmdId, payload, sender) => this.#obey(cmdId, payload, sender),
  };
}
