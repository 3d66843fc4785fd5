import type { CapturedSound } from '../../../bridge/payloads.ts';
import { debug } from '../../kit/debug.ts';
import { type Disposables, disposables } from '../../kit/disposables.ts';
import { serialLane, withTimeOut } from '../../kit/flow.ts';
import type { VoiceDeps } from '../deps.ts';
import { isMac } from '../rtc/adapter.ts';
import type { BgmMixOptions } from '../rtc/bgm-graph.ts';
import { captureDesktop, stopTracks } from '../rtc/capture-desktop.ts';
import { TRTC_CUSTOM_CMD_BGM_STATE } from '../rtc/formats.ts';
import { Overtaken } from '../session/connection.ts';
import type { Microphone } from '../session/microphone.ts';
import { percent } from '../session/playback.ts';
import type { VoiceStore } from '../session/state.ts';
import { DESKTOP_ONLY, isPermitted, isSupported, NOT_PERMITTED, UNSUPPORTED } from './capture-access.ts';

type MusicDeps = Pick<VoiceDeps, 'rtc' | 'notices' | 'devices' | 'desktop' | 'clock'>;

const CAPTURE_WAIT = 10_000;

/** An error that aborts a start and is shown to the user. */
class Refusal extends Error {
  readonly type: 'info' | 'error';

  constructor(type: 'info' | 'error', text: string) {
    super(text);
    this.type = type;
  }
}

/** One step of a start. `failure` is the notice if it fails; also aborts the start once `run` is disposed. */
async function step<T>(run: Disposables, failure: string, work: Promise<T>): Promise<T> {
  const result = await work.catch((error) => {
    debug('[BGM]', error);
    throw new Refusal('error', failure);
  });
  if (run.disposed) throw new Overtaken();
  return result;
}

/** Background music mixed into the room: the audio of one program, or of the whole system. */
export class Music {
  readonly #deps: MusicDeps;
  readonly #state: VoiceStore;
  /** The shell has a single capture, so calls are serialised: a late stop must not end the next start. */
  readonly #captureLane = serialLane();
  /** The current client's microphone. */
  #microphone?: Microphone;
  /** The resources of the running or starting music. */
  #run?: Disposables;

  constructor(deps: MusicDeps, state: VoiceStore) {
    this.#deps = deps;
    this.#state = state;
  }

  /** Plays one program, or the whole system for null, replacing the current source. Errors become toasts. */
  async start(pid: number | null): Promise<void> {
    const { toast } = this.#deps.notices;
    const microphone = this.#microphone;
    if (!microphone) return void toast('info', '请先连接语音房间');
    this.#release();
    const run = disposables();
    this.#run = run;
    try {
      await (pid === null ? this.#playSystem(run, microphone) : this.#playProgram(run, microphone, pid));
    } catch (error) {
      if (run.disposed) return;
      if (error instanceof Refusal) toast(error.type, error.message);
      else toast('error', '伴奏混音启动失败');
      if (this.#state.get().bgmOn) await this.stop();
      else this.#release();
      return;
    }
    if (run.disposed) return;
    this.#state.patch({ bgmOn: true, bgmPid: pid });
    this.announce();
  }

  async stop(): Promise<void> {
    this.end();
    this.announce();
    await this.#captureLane(() => {});
  }

  setVolume(volume: number): void {
    this.#state.patch({ bgmVolume: percent(volume) });
    this.#deps.rtc.setBgmVolume(percent(volume));
  }

  /** Broadcasts to the room whether music is playing. */
  announce(): void {
    const { bgmOn: playing } = this.#state.get();
    const userId = this.#state.ownId;
    if (!this.#microphone) return;
    this.#state.mark('isPlayingBgm', userId, playing);
    void this.#deps.rtc.sendCustomMessage(TRTC_CUSTOM_CMD_BGM_STATE, { userId, playing });
  }

  /** Called when a new client has entered the room: restarts the music that was playing. */
  resume(microphone: Microphone): void {
    this.#microphone = microphone;
    const { bgmOn, bgmPid } = this.#state.get();
    if (bgmOn) void this.start(bgmPid);
  }

  /** Called before the client is destroyed. `bgmOn` is kept for the next client. */
  suspend(): void {
    this.#microphone = undefined;
    this.#release();
  }

  /** Releases the capture and the mix at once, without notifying the room. */
  end(): void {
    this.#release();
    this.#state.patch({ bgmOn: false, bgmPid: null });
  }

  #release(): void {
    this.#run?.dispose();
    this.#run = undefined;
  }

  async #playProgram(run: Disposables, microphone: Microphone, pid: number): Promise<void> {
    const { desktop, clock } = this.#deps;
    const capture = desktop.processAudioCapture;
    if (!capture) throw new Refusal('info', DESKTOP_ONLY);
    if (!(await step(run, UNSUPPORTED, isSupported(capture)))) throw new Refusal('info', UNSUPPORTED);
    if (!(await step(run, '伴奏权限检查失败', isPermitted(capture)))) throw new Refusal('info', NOT_PERMITTED);
    const processes = await step(run, '获取音源进程列表失败', capture.getProcessList());
    if (!processes.some((one) => one.pid === pid)) {
      throw new Refusal('info', '所选进程已不在播放音频的列表中，请重新选择');
    }
    await this.#takeCarrier(run, microphone);
    const inLane = <T>(call: () => Promise<T>) => this.#captureLane(() => withTimeOut(CAPTURE_WAIT, call, clock));
    run.add(capture.on('audio-data', this.#chunkHandler(run)));
    run.add(() => void inLane(() => capture.stopCapture()).catch(debug));
    const starting = inLane(() => capture.startCapture(pid));
    if (!(await step(run, '开始采集伴奏失败', starting))) throw new Refusal('error', '开始采集伴奏失败');
  }

  /** The first chunk sets the format and starts the mix; chunks that arrive during the start are dropped. */
  #chunkHandler(run: Disposables): (chunk: CapturedSound) => Promise<void> {
    const { rtc, notices } = this.#deps;
    let mix: 'none' | 'starting' | 'ready' = 'none';
    return async ({ buffer, sampleRate, channels }) => {
      if (!buffer?.length || mix === 'starting' || run.disposed) return;
      if (mix === 'none') {
        mix = 'starting';
        try {
          await this.#mix(run, { sampleRate, channels });
        } catch {
          if (run.disposed) return;
          notices.toast('error', '伴奏混音启动失败，请稍后重试');
          return this.stop();
        }
        mix = 'ready';
      }
      rtc.feedBgmPcm(buffer);
    };
  }

  async #playSystem(run: Disposables, microphone: Microphone): Promise<void> {
    const { desktop, devices } = this.#deps;
    if (!desktop.ipc) throw new Refusal('info', DESKTOP_ONLY);
    if (isMac) throw new Refusal('info', '全部音源需 Windows 系统（macOS 不支持系统音频 loopback）');
    if (!desktop.screenShare) throw new Refusal('error', '无法枚举屏幕源');
    const sources = await step(run, '枚举屏幕源失败', desktop.screenShare.listSources());
    const source = sources.find(({ type }) => type === 'screen') ?? sources[0];
    if (!source) throw new Refusal('info', '未发现可用的屏幕源');
    // System audio can only be captured together with video.
    const wanted = { sourceId: source.id, width: 320, height: 180, frameRate: 1, withAudio: true };
    const capturing = captureDesktop(devices, wanted).then((stream) => {
      run.add(() => stopTracks(stream));
      return stream;
    });
    const stream = await step(run, '系统音频采集失败，请检查权限', capturing);
    for (const video of stream.getVideoTracks()) video.stop();
    const [track] = stream.getAudioTracks();
    if (!track) throw new Refusal('error', '未拿到系统音频轨道');
    await this.#takeCarrier(run, microphone);
    await this.#mix(run, { track });
  }

  #takeCarrier(run: Disposables, microphone: Microphone): Promise<void> {
    // Only while there is a client: destroying it releases its carrier anyway.
    run.add(() => void (this.#microphone && microphone.releaseCarrierIfIdle()));
    return step(run, '伴奏音频通道启动失败', microphone.requireCarrier());
  }

  #mix(run: Disposables, source: BgmMixOptions): Promise<void> {
    const { rtc } = this.#deps;
    run.add(() => void rtc.stopBgmMix());
    return step(run, '伴奏混音启动失败', rtc.startBgmMix({ ...source, volume: this.#state.get().bgmVolume }));
  }
}
