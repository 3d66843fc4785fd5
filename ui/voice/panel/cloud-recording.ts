import { clockText } from '../../kit/display/time-text.ts';
import { type Clock, Turns, withTimeOut } from '../../kit/flow.ts';
import { textOf } from '../../kit/record.ts';
import { createStore } from '../../kit/store.ts';
import { getErrorMessage } from '../../service/client.ts';
import type { RecordingRequest } from '../../service/operations/recordings.ts';
import type { Notices } from '../deps.ts';
import { computeTRTCRoomId } from '../rtc/formats.ts';

export interface RecordingDeps {
  service: {
    start(body: RecordingRequest): Promise<{ id?: unknown } | null | undefined>;
    stop(id: string): Promise<unknown>;
  };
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
  /** Recordings whose stop request failed, and which may still be running. */
  readonly #unstopped = new Set<string>();
  readonly #starts = new Turns();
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
    const id = this.recordingId.get();
    if (id && !this.#running) this.#unstopped.add(id);
    this.#starts.end();
    this.#forget();
    await Promise.all([this.#stopSilently(), this.#running]);
    await this.#stopSilently();
  }

  async startRecording(guildId: string, channelId: string, channelName: string): Promise<void> {
    if (this.recordingId.get()) return;
    const { toast, clock } = this.#deps;
    const room_id = computeTRTCRoomId(guildId, channelId);
    const body = { guild_id: guildId, channel_id: channelId, room_id, channel_name: channelName };
    await this.#unlessRunning(async () => {
      const turn = this.#starts.next();
      try {
        await this.#stopSilently();
        if (!this.#attached || turn.stale) return;
        await withTimeOut(ANSWER_WAIT, (late) => this.#start(body, () => late.aborted || turn.stale), clock);
      } catch (error) {
        console.error('[CloudRecording] 启动录音失败:', error);
        if (this.#attached) toast('error', getErrorMessage(error, '启动录音失败'));
      }
    });
  }

  async stopRecording(): Promise<void> {
    const id = this.recordingId.get();
    if (!id) return;
    const { toast } = this.#deps;
    await this.#unlessRunning(async () => {
      try {
        await this.#stop(id);
        toast('success', '录音已结束，文件生成中（约 30 秒）');
      } catch (error) {
        console.error('[CloudRecording] 停止录音失败:', error);
        toast('error', getErrorMessage(error, '停止录音失败'));
        this.#unstopped.add(id);
        if (!this.#attached) void this.#stopSilently();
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

  /** The request is never aborted: if it completes late, its response has the id needed to stop the recording. */
  async #start(body: RecordingRequest, isLate: () => boolean): Promise<void> {
    const { service, clock } = this.#deps;
    const id = textOf((await service.start(body))?.id);
    if (!id) throw new TypeError('The answer names no recording');
    if (isLate() || !this.#attached) {
      this.#unstopped.add(id);
      return this.#stopSilently();
    }
    // Computed from the clock, since a hidden window's timers are throttled.
    const began = clock.now();
    this.#stopTicking = clock.every(1000, () => this.elapsed.set(Math.round((clock.now() - began) / 1000)));
    this.elapsed.set(0);
    this.recordingId.set(id);
  }

  #stop(id: string): Promise<unknown> {
    return withTimeOut(ANSWER_WAIT, () => this.#deps.service.stop(id), this.#deps.clock);
  }

  async #stopSilently(): Promise<void> {
    const stops = [...this.#unstopped].map((id) =>
      this.#stop(id).then(
        () => this.#unstopped.delete(id),
        (error) => console.error('[CloudRecording] 卸载时停止录音失败:', error),
      ),
    );
    await Promise.all(stops);
  }

  #forget(): void {
    this.#stopTicking();
    this.recordingId.set(null);
  }
}
