import { debug } from '../../kit/debug.ts';
import { serialLane } from '../../kit/flow.ts';
import type { Notices } from '../deps.ts';
import type { RoomAdapter } from '../rtc/adapter.ts';
import type { Connection } from './connection.ts';
import { Denoiser } from './denoiser.ts';
import type { Speaking } from './speaking.ts';
import type { VoiceStore } from './state.ts';

export interface MicrophoneChoices {
  /** Empty for the system default. */
  micDevice: string;
  audioQuality: number;
}

interface MicrophoneDeps {
  rtc: RoomAdapter;
  state: VoiceStore;
  speaking: Speaking;
  notices: Notices;
  devices: Pick<MediaDevices, 'enumerateDevices'> | undefined;
  connection: Connection;
  choices: Readonly<MicrophoneChoices>;
}

/** Sounds that the SDK mixes into local audio. */
type MixedSound = 'music' | 'share';

/**
 * One client's local audio: off, a muted carrier, or live. Each queued step reads `micWanted` when it runs, so an
 * unmute that was cancelled meanwhile never takes effect.
 */
export class Microphone {
  readonly denoiser: Denoiser;
  /** The last attempt to apply `micWanted` failed. */
  failed = false;
  readonly #deps: MicrophoneDeps;
  readonly #lane = serialLane();
  #running = false;
  #device = '';
  #volume = 0;
  /** The SDK applies a volume only after a while. */
  #volumeTaken = Promise.resolve();
  /** Warmed up for push-to-talk: the carrier is kept even while unused. */
  #warm = false;
  /** The sounds that are mixed in, or are about to be. */
  readonly #mixed = new Set<MixedSound>();

  constructor(deps: MicrophoneDeps) {
    this.#deps = deps;
    this.denoiser = new Denoiser(deps.rtc, deps.connection, () => this.#silence());
  }

  get #wanted(): boolean {
    const { micWanted, serverMuted } = this.#deps.state.get();
    return micWanted && !serverMuted;
  }

  /**
   * Opens or closes the microphone to match `micWanted`. With `byHand` (the user's own toggle), a missing device is
   * reported, and closing releases the device unless music needs it. Otherwise the carrier is kept.
   */
  async follow(byHand = false, failure = byHand ? '麦克风操作失败:' : 'forceMute 失败:'): Promise<void> {
    const { connection, notices } = this.#deps;
    this.failed = false;
    const done = await this.#do(failure, async () => {
      if (byHand && this.#wanted && !(await connection.until(() => this.#hasInput()))) {
        notices.toast('info', '未检测到麦克风设备，请连接后重试');
        return false;
      }
      if (this.#wanted) await this.#open();
      else await this.#close(!byHand || this.#mixed.has('music'));
      return true;
    });
    this.failed = !done && !connection.over;
  }

  /** Warms the microphone up, so that the first key press only has to unmute. */
  prepare(): Promise<boolean> {
    return this.#do('[TRTC] 预热麦克风失败:', async () => {
      await this.#ensureCarrier();
      this.#warm = true;
      await this.#makeReady('[TRTC] 预热 AI 降噪失败:');
      return true;
    });
  }

  /** Local audio for music to be mixed into, whether or not the microphone is open. */
  async requireCarrier(): Promise<void> {
    if (!(await this.#admit('music'))) throw new Error('麦克风音频载体初始化失败');
  }

  /** Called when the music stops. */
  releaseCarrierIfIdle(): Promise<boolean> {
    const { state, speaking } = this.#deps;
    this.#mixed.delete('music');
    // No further volume reading would clear the speaking mark that the music set.
    if (!state.get().micOn) {
      state.patch({ localAudioVolume: 0 });
      speaking.silence(state.ownId);
    }
    return this.#do('[TRTC]', async () => {
      if (!state.get().micOn && !this.#mixed.has('music') && !this.#warm) await this.#stop();
      return true;
    });
  }

  /** To be awaited before a screen is shared with its sound, which needs no carrier. */
  async admitSharedSound(): Promise<void> {
    await this.#admit('share');
  }

  /** Called when the SDK has stopped sharing. */
  dismissSharedSound(): void {
    this.#mixed.delete('share');
  }

  /** Bypasses the queue: while a slider moves, only the last volume counts. */
  changeVolume(): void {
    if (this.#deps.state.get().micOn) this.#takeVolume().catch(debug);
  }

  changeDevice(): Promise<boolean> {
    return this.#do('[TRTC]', async () => {
      if (this.#deps.state.get().micOn) await this.#takeDevice();
      return true;
    });
  }

  #do(failure: string, work: () => Promise<boolean>): Promise<boolean> {
    return this.#lane(async () => {
      const { connection } = this.#deps;
      if (connection.over) return false;
      try {
        return await work();
      } catch (error) {
        if (!connection.over) console.error(failure, error);
        return false;
      }
    });
  }

  #admit(sound: MixedSound): Promise<boolean> {
    this.#mixed.add(sound);
    return this.#do('[TRTC] 预热麦克风失败:', async () => {
      if (sound === 'music') await this.#ensureCarrier();
      await this.#silence();
      return true;
    });
  }

  async #hasInput(): Promise<boolean> {
    const devices = await this.#deps.devices?.enumerateDevices().catch(() => undefined);
    return devices?.some((device) => device.kind === 'audioinput') ?? true;
  }

  async #open(): Promise<void> {
    const { rtc, state, connection } = this.#deps;
    if (state.get().micOn) return;
    await this.#ensureCarrier();
    await this.#takeDevice();
    await this.#makeReady();
    if (this.#wanted) await this.#restoreVolume();
    if (!this.#wanted) return;
    await connection.until(() => rtc.setMicrophoneMuted(false));
    this.#tell(true);
    // The slider may have moved meanwhile.
    this.changeVolume();
  }

  async #close(keepCarrier: boolean): Promise<void> {
    const { rtc, state, connection } = this.#deps;
    const mute = () => connection.until(() => rtc.setMicrophoneMuted(true));
    // If muting or stopping fails, fall back to the other.
    if (!keepCarrier) await this.#stop().catch(mute);
    else if (state.get().micOn) await mute().catch(() => this.#stop());
    this.#tell(false);
    this.#silence().catch(debug);
  }

  /**
   * While it mixes in another sound, the SDK loses the mute whenever it captures the microphone again: when noise
   * reduction starts or stops, and when the device is changed or unplugged. It does keep the volume, so that of a closed
   * microphone is 0 meanwhile.
   */
  async #silence(): Promise<void> {
    if (this.#running && this.#mixed.size > 0 && !this.#deps.state.get().micOn) await this.#takeVolume(0);
  }

  /** For a microphone that is about to open. The SDK may have lost the mute while the volume was 0. */
  async #restoreVolume(): Promise<void> {
    const { rtc, state, connection } = this.#deps;
    if (this.#volume === state.get().micVolume) return;
    await connection.until(() => rtc.setMicrophoneMuted(true));
    await this.#takeVolume();
  }

  async #ensureCarrier(): Promise<void> {
    const { rtc, state, connection, choices } = this.#deps;
    if (this.#running) return;
    const { micDevice, audioQuality } = choices;
    const volume = this.#mixed.size > 0 ? 0 : state.get().micVolume;
    await connection.until(() => rtc.startMutedBgmCarrier(micDevice, audioQuality, volume));
    this.#running = true;
    this.#device = micDevice;
    this.#volume = volume;
  }

  async #stop(): Promise<void> {
    const { rtc, connection } = this.#deps;
    if (!this.#running) return;
    await connection.until(() => rtc.stopMic());
    this.#running = false;
    void this.denoiser.stop();
  }

  async #takeDevice(): Promise<void> {
    const { rtc, connection, choices } = this.#deps;
    const { micDevice } = choices;
    if (!this.#running || micDevice === this.#device) return;
    await connection.until(() => rtc.updateMicDevice(micDevice || 'default'));
    this.#device = micDevice;
  }

  /** Skips an unchanged volume: the call is slow, and push-to-talk must open at once. */
  #takeVolume(volume = this.#deps.state.get().micVolume): Promise<void> {
    const { rtc, connection } = this.#deps;
    if (volume !== this.#volume) {
      this.#volume = volume;
      this.#volumeTaken = connection.until(() => rtc.setLocalAudioVolume(volume));
    }
    return this.#volumeTaken;
  }

  async #makeReady(failure = '[TRTC] 恢复 AI 降噪失败:'): Promise<void> {
    const { state, connection } = this.#deps;
    if (!state.get().aiDenoiseOn) return;
    // Continue without noise reduction if it fails.
    await this.denoiser.start().catch((error) => connection.over || console.error(failure, error));
  }

  #tell(open: boolean): void {
    const { state, speaking, connection } = this.#deps;
    if (connection.over || state.get().micOn === open) return;
    state.patch(open ? { micOn: true } : { micOn: false, localAudioVolume: 0 });
    if (!open) speaking.silence(state.ownId);
    state.refreshParticipant(state.ownId);
  }
}
