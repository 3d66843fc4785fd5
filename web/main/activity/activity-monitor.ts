// Detects the user's activity: the running game, or else the music that is playing.
import { isDeepStrictEqual } from 'node:util';
import { app } from 'electron';
import { IpcChannels } from '../../../bridge/channels.ts';
import type { DetectedActivity, WatchedGame } from '../../../bridge/payloads.ts';
import { listen, sendTo } from '../ipc.ts';
import { lifecycle, shell } from '../shell.ts';
import { DetectionWorker } from './detection-worker.ts';

/**
 * At worst a scan uses up both limits of each worker, 3 + 5 seconds for the processes and as much
 * for the music: 16 of these 30 seconds.
 */
const SCAN_PERIOD_MS = 30_000;

/** A worker that can't be started counts as finding nothing, and the scan continues. */
const logAsNone = (step: string) => (error: unknown) => {
  console.error(`[ActivityMonitor] ${step} 异常:`, error);
  // Null lets the scan go on: from the processes to the music, or from the music to a report of no
  // activity.
  return null;
};

/**
 * Scans at once and then on a timer, and calls onActivity only when the outcome differs from the
 * last one reported. A scan asks the music worker only if no listed game is found. After each wait
 * it compares its generation with the current one, and ends without a report if a stop came in
 * between.
 */
export class ActivityMonitor {
  readonly #onActivity: (activity: DetectedActivity | null) => void;
  readonly #procWorker = new DetectionWorker<{ name: string }>('proc worker', 'activity-proc-worker.cjs');
  readonly #smtcWorker = new DetectionWorker<{ title: string; artist?: string; icon?: string }>(
    'smtc worker',
    'smtc-worker.cjs',
  );
  /** Keyed by process name, in lower case. */
  #gameProcessMap = new Map<string, WatchedGame>();
  /** Undefined until the first report. */
  #lastActivity: DetectedActivity | null | undefined;
  #timer: NodeJS.Timeout | undefined;
  #suspended = false;
  /**
   * Keeps scans from overlapping, for example when the system resumes while an earlier scan still
   * waits for its worker.
   */
  #scanInFlight = false;
  #scanSeq = 0;
  /** Incremented by a stop, which makes earlier scans stale. */
  #generation = 0;

  constructor(onActivity: (activity: DetectedActivity | null) => void) {
    this.#onActivity = onActivity;
  }

  start(games: WatchedGame[]): void {
    // Ends an earlier run first, so a second start swaps the list of games and reports the current
    // activity afresh.
    this.stop();
    // If two games share a process name, the later game is kept.
    this.#gameProcessMap = new Map(
      games.flatMap((game) => game.processNames.map((name) => [name.toLowerCase(), game])),
    );
    console.log(`[ActivityMonitor] 启动，游戏列表 ${games.length} 条，进程映射 ${this.#gameProcessMap.size} 条`);
    this.#keepScanning('start');
  }

  stop(): void {
    clearInterval(this.#timer);
    this.#generation += 1;
    // A stale scan doesn't clear this flag, so without this line the next start could skip its
    // first scan.
    this.#scanInFlight = false;
    // Makes the next run report its first outcome, even if that is null.
    this.#lastActivity = undefined;
    this.#procWorker.stop();
    this.#smtcWorker.stop();
  }

  handleSuspend(): void {
    this.#suspended = true;
    console.log('[ActivityMonitor] 系统休眠，暂停扫描');
    clearInterval(this.#timer);
  }

  handleResume(): void {
    this.#suspended = false;
    console.log('[ActivityMonitor] 系统唤醒，恢复扫描');
    this.#keepScanning('resume');
  }

  #keepScanning(reason: string): void {
    // Clears a timer that still runs, or two of them would tick after a second call.
    clearInterval(this.#timer);
    void this.#scan(reason);
    this.#timer = setInterval(() => this.#scan('timer'), SCAN_PERIOD_MS);
  }

  async #scan(reason: string): Promise<void> {
    if (this.#suspended) return;
    if (this.#scanInFlight) {
      console.log(`[ActivityMonitor] 跳过扫描，上一轮仍在执行 reason=${reason}`);
      return;
    }
    const generation = this.#generation;
    const superseded = () => generation !== this.#generation;
    this.#scanInFlight = true;
    this.#scanSeq += 1;
    console.log(`[ActivityMonitor] 扫描开始 #${this.#scanSeq} reason=${reason}`);
    try {
      const game = await this.#scanProcesses().catch(logAsNone('scanProcesses'));
      if (superseded()) return;
      // Undefined, for no match, and null, for a failed scan, both lead on to the music.
      const activity = game ?? (await this.#scanMusic().catch(logAsNone('scanMusic')));
      if (superseded()) return;
      if (activity) {
        const { name, detail } = activity;
        console.log(`[ActivityMonitor] 检测到${game ? '游戏' : '音乐'}: ${name}${detail ? ` - ${detail}` : ''}`);
      } else console.log(`[ActivityMonitor] 扫描结束 #${this.#scanSeq}: 无活动`);
      this.#emit(activity);
    } catch (error) {
      console.error('[ActivityMonitor] scan 异常:', error);
    } finally {
      // A stale scan leaves the flag alone, since it may by now belong to a scan of the next run.
      if (!superseded()) this.#scanInFlight = false;
    }
  }

  async #scanProcesses(): Promise<DetectedActivity | undefined> {
    if (this.#gameProcessMap.size === 0) return undefined;
    // The worker answers with the first of these names that is running, so the order of the map
    // decides between several games. It returns the name as given here, in lower case, which is
    // why the lookup below fits.
    const found = await this.#procWorker.detect({ processNames: [...this.#gameProcessMap.keys()] });
    const game = found && this.#gameProcessMap.get(found.name);
    if (!game) return undefined;
    console.log(`[ActivityMonitor] 进程匹配: ${game.gameName} (${found.name})`);
    return { type: 'playing', name: game.gameName, icon: game.icon ?? undefined };
  }

  async #scanMusic(): Promise<DetectedActivity | null> {
    const media = await this.#smtcWorker.detect();
    if (!media) return null;
    // The worker's script turns a missing artist into an empty string, which becomes undefined
    // here.
    return { type: 'listening', name: media.title, detail: media.artist || undefined, icon: media.icon };
  }

  #emit(activity: DetectedActivity | null): void {
    // Each scan builds a new object, so only a comparison by content recognises an unchanged
    // activity.
    if (isDeepStrictEqual(activity, this.#lastActivity)) return;
    this.#lastActivity = activity;
    console.log('[ActivityMonitor] 活动变化:', activity ? `${activity.type} → ${activity.name}` : '无活动');
    this.#onActivity(activity);
  }
}

export function registerActivityMonitor(): void {
  if (!shell.isWindows) return;
  const { START, STOP, DETECTED } = IpcChannels.activity;
  const monitor = new ActivityMonitor((activity) => sendTo(shell.windows.MainWindow, DETECTED, activity));
  listen(START, (_event, games) => monitor.start(games));
  listen(STOP, () => monitor.stop());
  lifecycle.on('suspend', () => monitor.handleSuspend());
  lifecycle.on('resume', () => monitor.handleResume());
  // The page of a closed window can't stop it.
  lifecycle.on('main-closed', () => monitor.stop());
  app.on('will-quit', () => monitor.stop());
}
