import { debug } from '../../kit/debug.ts';
import { serialLane } from '../../kit/flow.ts';
import type { Notices } from '../deps.ts';
import type { RoomAdapter } from '../rtc/adapter.ts';
import type { Connection } from './connection.ts';
import type { Speaking } from './speaking.ts';
import type { VoiceStore } from './state.ts';

export interface MicrophoneChoices {
  micVolume: number;
  /** Empty for the system's own. */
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

/**
 * Local audio of one client: none, a muted carrier, or live. Its steps run one after another, and an opening that was
 * taken back meanwhile never gets as far as being heard.
 */
export class Microphone {
  readonly #deps: MicrophoneDeps;
  readonly #lane = serialLane();
  #running = false;
  #device = '';
  #volume = 0;
  /** Warmed up for push-to-talk: the carrier stays although nobody uses it. */
  #warm = false;
  #denoising = false;
  #wanted = false;

  constructor(deps: MicrophoneDeps) {
    this.#deps = deps;
  }

  /** The user's own switch; closing gives the device back unless music goes out with it. */
  turn(open: boolean): Promise<boolean> {
    this.#wanted = open;
    return this.#do('麦克风操作失败:', async () => {
      if (open && !(await this.#deps.connection.until(() => this.#hasInput()))) {
        this.#deps.notices.toast('info', '未检测到麦克风设备，请连接后重试');
        return false;
      }
      return open ? this.#open() : this.#close(this.#deps.state.get().bgmOn);
    });
  }

  /** For push-to-talk and managers: without questions, and the carrier stays when the microphone closes. */
  force(muted: boolean): Promise<boolean> {
    this.#wanted = !muted;
    return this.#do('forceMute 失败:', () => (muted ? this.#close(true) : this.#open()));
  }

  /** Gets everything ready, so that the first press of the key only has to unmute. */
  prepare(): Promise<boolean> {
    return this.#do('[TRTC] 预热麦克风失败:', async () => {
      await this.#ensureCarrier();
      this.#warm = true;
      await this.#makeReady();
      return true;
    });
  }

  /** Opens what was open on the client before this one. */
  restore(): Promise<boolean> {
    const { state } = this.#deps;
    if (!state.get().micOn) return Promise.resolve(true);
    state.patch({ micOn: false });
    this.#wanted = true;
    return this.#do('[TRTC] 重连恢复麦克风失败:', () => this.#open());
  }

  /** Local audio for music to be mixed into, whether or not the microphone is open. */
  async requireCarrier(): Promise<void> {
    const ready = await this.#do('[TRTC] 预热麦克风失败:', async () => {
      await this.#ensureCarrier();
      return true;
    });
    if (!ready) throw new Error('麦克风音频载体初始化失败');
  }

  releaseCarrierIfIdle(): Promise<boolean> {
    return this.#do('[TRTC]', async () => {
      const { micOn, bgmOn } = this.#deps.state.get();
      if (!micOn && !bgmOn && !this.#warm) await this.#stop();
      return true;
    });
  }

  /** Out of line: while a slider moves, only the last volume counts. */
  changeVolume(): void {
    if (this.#deps.state.get().micOn) this.#takeVolume().catch(debug);
  }

  changeDevice(): Promise<boolean> {
    return this.#do('[TRTC]', async () => {
      if (this.#deps.state.get().micOn) await this.#takeDevice();
      return true;
    });
  }

  /** Fails as the plugin does: what to say of it is the caller's. */
  startDenoiser(): Promise<void> {
    return this.#lane(() => this.#denoise());
  }

  stopDenoiser(): Promise<void> {
    return this.#lane(async () => {
      this.#denoising = false;
      await this.#deps.connection.until(() => this.#deps.rtc.stopAIDenoiser());
    });
  }

  #do(failure: string, work: () => Promise<boolean>): Promise<boolean> {
    return this.#lane(async () => {
      const { connection, state } = this.#deps;
      if (connection.over || !state.get().connected) return false;
      try {
        return await work();
      } catch (error) {
        if (!connection.over) console.error(failure, error);
        return false;
      }
    });
  }

  async #hasInput(): Promise<boolean> {
    const devices = await this.#deps.devices?.enumerateDevices().catch(() => undefined);
    return devices?.some((device) => device.kind === 'audioinput') ?? true;
  }

  async #open(): Promise<boolean> {
    const { rtc, state, connection } = this.#deps;
    if (state.get().micOn) return true;
    await this.#ensureCarrier();
    await this.#takeDevice();
    await this.#takeVolume();
    await this.#makeReady();
    if (!this.#wanted) return false;
    await connection.until(() => rtc.setMicrophoneMuted(false));
    this.#tell(true);
    return true;
  }

  async #close(keepCarrier: boolean): Promise<boolean> {
    const { rtc, state, connection } = this.#deps;
    if (!state.get().micOn) return true;
    if (keepCarrier) await connection.until(() => rtc.setMicrophoneMuted(true));
    else await this.#stop();
    this.#tell(false);
    return true;
  }

  async #ensureCarrier(): Promise<void> {
    const { rtc, connection, choices } = this.#deps;
    if (this.#running) return;
    const { micDevice, micVolume, audioQuality } = choices;
    await connection.until(() => rtc.startMutedBgmCarrier(micDevice, audioQuality, micVolume));
    this.#running = true;
    this.#device = micDevice;
    this.#volume = micVolume;
  }

  async #stop(): Promise<void> {
    const { rtc, connection } = this.#deps;
    if (this.#running) await connection.until(() => rtc.stopMic());
    this.#running = false;
    this.#denoising = false;
  }

  async #takeDevice(): Promise<void> {
    const { rtc, connection, choices } = this.#deps;
    const { micDevice } = choices;
    if (!this.#running || micDevice === this.#device) return;
    await connection.until(() => rtc.updateMicDevice(micDevice || 'default'));
    this.#device = micDevice;
  }

  /** Only a new one: whoever presses the talk key speaks at once. */
  async #takeVolume(): Promise<void> {
    const { rtc, connection, choices } = this.#deps;
    if (choices.micVolume === this.#volume) return;
    this.#volume = choices.micVolume;
    await connection.until(() => rtc.setLocalAudioVolume(choices.micVolume));
  }

  async #makeReady(): Promise<void> {
    const { state, connection } = this.#deps;
    if (!state.get().aiDenoiseOn) return;
    // A voice with noise is better than none.
    await this.#denoise().catch((error) => connection.over || console.error('[TRTC] 恢复 AI 降噪失败:', error));
  }

  async #denoise(): Promise<void> {
    const { rtc, connection } = this.#deps;
    const { credentials } = connection;
    if (this.#denoising || !credentials) return;
    await connection.until(() => rtc.startAIDenoiser(credentials));
    this.#denoising = true;
  }

  #tell(open: boolean): void {
    const { state, speaking } = this.#deps;
    state.patch(open ? { micOn: true } : { micOn: false, localAudioVolume: 0 });
    if (!open) speaking.silence(state.ownId);
    state.refreshParticipant(state.ownId);
  }
}
