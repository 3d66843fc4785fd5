import { clockText } from '../../kit/display/time-text.ts';
import { type Clock, Turns, withTimeOut } from '../../kit/flow.ts';
import { createStore } from '../../kit/store.ts';
import { getErrorMessage } from '../../service/client.ts';
import type { RecordingRequest } from '../../service/operations/recordings.ts';
import { untilSessionEnds } from '../../service/session/session-end.ts';
import type { Notices } from '../deps.ts';
import { computeTRTCRoomId } from '../rtc/formats.ts';
import type { StartedRecordings } from './started-recordings.ts';

interface RecordingDeps {
  started: Pick<StartedRecordings, 'start' | 'stop' | 'hide' | 'stopRest'>;
  toast: Notices['toast'];
  clock: Clock;
}

const ANSWER_WAIT = 15_000;

/** "mm:ss"; the minutes get more digits after 99. */
export const formatElapsed = (seconds: number): string => clockText(seconds / 60, seconds % 60);

/** A cloud recording of a room. It continues when the user leaves the call. */
export class CloudRecording {
  readonly recordingId = createStore<string | null>(null);
  /** Whole seconds since the service confirmed the start. */
  readonly elapsed = createStore(0);
  readonly #deps: RecordingDeps;
  readonly #starts = new Turns();
  /** The channel or room of the running recording. */
  #channelId = '';
  /** The user's request that is still waiting for its answer. */
  #running?: Promise<void>;
  #attached = false;
  #stopTicking = () => {};

  constructor(deps: RecordingDeps) {
    this.#deps = deps;
  }

  /** Call while a stop button is available. The returned function stops a running recording. */
  attach(): () => void {
    this.#attached = true;
    return () => {
      this.#attached = false;
      void this.abandon();
    };
  }

  /** Stops a running recording, without a notice, and one whose start or stop is still waiting for its answer. */
  async abandon(): Promise<void> {
    const { started } = this.#deps;
    if (this.recordingId.get()) started.hide(this.#channelId);
    this.#starts.end();
    this.#forget();
    await Promise.all([started.stopRest(), this.#running]);
    await started.stopRest();
  }

  async startRecording(guildId: string, channelId: string, channelName: string): Promise<void> {
    if (this.recordingId.get() || untilSessionEnds().aborted) return;
    const { started, toast, clock } = this.#deps;
    const room_id = computeTRTCRoomId(guildId, channelId);
    const body = { guild_id: guildId, channel_id: channelId, room_id, channel_name: channelName };
    await this.#unlessRunning(async () => {
      const turn = this.#starts.next();
      try {
        await started.stopRest();
        if (!this.#attached || turn.stale) return;
        await withTimeOut(ANSWER_WAIT, (late) => this.#start(body, () => late.aborted || turn.stale), clock);
      } catch (error) {
        console.error('[CloudRecording] 启动录音失败:', error);
        if (this.#attached) toast('error', getErrorMessage(error, '启动录音失败'));
      }
    });
  }

  async stopRecording(): Promise<void> {
    if (!this.recordingId.get()) return;
    const { started, toast } = this.#deps;
    await this.#unlessRunning(async () => {
      try {
        await started.stop(this.#channelId);
        toast('success', '录音已结束，文件生成中（约 30 秒）');
      } catch (error) {
        console.error('[CloudRecording] 停止录音失败:', error);
        toast('error', getErrorMessage(error, '停止录音失败'));
      }
      this.#forget();
    });
  }

  async #unlessRunning(work: () => Promise<void>): Promise<void> {
    this.#running ??= work().finally(() => {
      this.#running = undefined;
    });
    await this.#running;
  }

  async #start(body: RecordingRequest, isLate: () => boolean): Promise<void> {
    const { started, clock } = this.#deps;
    const id = await started.start(body);
    if (isLate() || !this.#attached) return started.stop(body.channel_id);
    // Computed from the clock, since a hidden window's timers are throttled.
    const began = clock.now();
    this.#stopTicking = clock.every(1000, () => this.elapsed.set(Math.round((clock.now() - began) / 1000)));
    this.elapsed.set(0);
    this.#channelId = body.channel_id;
    this.recordingId.set(id);
  }

  #forget(): void {
    this.#stopTicking();
    this.recordingId.set(null);
  }
}
