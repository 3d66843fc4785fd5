/**
 * Start, stop, settlement and restore of an acceleration, for one opening of the screen. The run itself lives in the
 * desktop process and outlasts the screen. A session is settled at the service only once the library has stopped.
 */
import type { Bridge } from '../../../bridge/channels.ts';
import type { AcceleratorRuntimeStatus, AccResult, ProbeData } from '../../../bridge/payloads.ts';
import { disposables } from '../../kit/disposables.ts';
import { backOff, type Clock, singleFlight } from '../../kit/flow.ts';
import { textOf } from '../../kit/record.ts';
import { createStore } from '../../kit/store.ts';
import type { AcceleratorRemain, AcceleratorServer } from '../../service/accelerator.ts';
import { getErrorMessage } from '../../service/client.ts';
import { untilSessionEnds } from '../../service/session/session-end.ts';
import type { AcceleratorService } from '../accelerator-service.ts';
import type { GameSelection } from '../games/game-selection.ts';
import type { AcceleratorGame } from '../games/games.ts';
import type { AcceleratorNode } from '../nodes/node-list.ts';
import type { PaidSessions } from './paid-sessions.ts';
import { computeRemainingSeconds, isQuotaShortageMessage } from './remaining-time.ts';
import { createRunClock, type RunClock } from './run-clock.ts';
import { STOP_RETRY_DELAYS_MS, stopWithRetry } from './stop-with-retry.ts';

const MIN_STARTING_DISPLAY_MS = 3000;
const RECHECK_WAIT = backOff(2000, 60_000);

export type AcceleratorScreenStatus = AcceleratorRuntimeStatus | 'error';
export type AcceleratorBridge = Bridge['accelerator'];

export interface SessionState {
  status: AcceleratorScreenStatus;
  /** The name of the game being accelerated. */
  game: string;
  route: string;
  error: string;
  probe?: ProbeData;
  /** A start was requested but hasn't been passed to the library yet. */
  startInFlight: boolean;
  noTimeDialog: boolean;
}

interface SessionDeps {
  /** Missing in a plain browser. */
  bridge?: AcceleratorBridge;
  isWindows: boolean;
  service: Pick<AcceleratorService, 'token'>;
  /** Shared by all openings of the screen, like `lane`. */
  sessions: PaidSessions;
  selection: GameSelection;
  clock: Clock;
  toast(type: 'info' | 'error', message: string): void;
  /**
   * Serialises all commands to the library, so that a late retry of a stop can't end the next run. All openings of the
   * screen share this queue: a start continues after its screen closes.
   */
  lane<T>(work: () => Promise<T> | T): Promise<T>;
}

interface Run {
  game: AcceleratorGame;
  region: AcceleratorServer;
  node?: AcceleratorNode;
  /** Aborts when the user signs out. */
  signal: AbortSignal;
}

export const isActive = (status: AcceleratorScreenStatus | undefined) => status === 'starting' || status === 'running';

/** The status belongs to the accelerated game: any other one shows as idle. */
export const displayedStatus = ({ status, game }: SessionState, selected?: AcceleratorGame): AcceleratorScreenStatus =>
  isActive(status) && game !== selected?.name ? 'idle' : status;

const ignore = () => {};

export class AcceleratorSession {
  readonly #deps: SessionDeps;
  readonly #owned = disposables();
  readonly #store = createStore<SessionState>({
    status: 'idle',
    game: '',
    route: '',
    error: '',
    startInFlight: false,
    noTimeDialog: false,
  });
  readonly get = this.#store.get;
  readonly subscribe = this.#store.subscribe;
  readonly time: RunClock;

  #sessionId = '';
  /** Set once this instance has started, stopped, restored or settled a run; the restore check is then ignored. */
  #decided = false;
  /** A live session to restore once the game list has loaded. */
  #restoreInfo?: AcceleratorRemain;
  #failedChecks = 0;
  #cancelRecheck = ignore;
  #stopInFlight = false;
  /** The library's error message for the current run. */
  #failure = '';
  #startingSince = Number.NEGATIVE_INFINITY;
  #pendingRecentGame?: AcceleratorGame;
  #cancelPendingChange = ignore;

  constructor(deps: SessionDeps) {
    this.#deps = deps;
    const { bridge, clock, selection, toast } = deps;
    this.time = createRunClock(clock, {
      lastMinute: () => toast('info', '剩余加速时长不足 1 分钟，将自动停止'),
      exhausted: async () => {
        toast('info', '加速时长已耗尽，正在停止加速');
        if (await this.stopAcceleration()) toast('info', '加速时长已耗尽，已自动停止加速');
      },
    });
    if (bridge) {
      this.#owned.add(bridge.onResult((result) => this.#onResult(result)));
      this.#owned.add(bridge.onStatusChange((status) => this.#onStatusChange(status)));
      this.#owned.add(bridge.onProbe((probe) => this.#sessionId && this.#active && this.#set({ probe })));
    }
    this.#owned.add(selection.subscribe(() => this.#restoreInfo && deps.lane(() => this.#applyRestoredSession())));
    this.#checkForSession();
  }

  close(): void {
    this.#owned.dispose();
    this.#cancelPendingChange();
    this.#cancelRecheck();
    this.time.setTicking(false);
  }

  closeNoTimeDialog = () => this.#set({ noTimeDialog: false });

  /** Refetches the remaining time after a purchase or redemption, and syncs a running countdown to it. */
  async refreshRemaining(): Promise<number | undefined> {
    const remain = await this.#deps.sessions.remain();
    const seconds = remain && computeRemainingSeconds(remain);
    if (seconds !== undefined) this.time.sync(seconds);
    return seconds;
  }

  /** Without a node the library chooses one. */
  async startAcceleration(given?: AcceleratorServer, node?: AcceleratorNode): Promise<void> {
    const { bridge, isWindows, selection, toast, lane } = this.#deps;
    if (!bridge) return toast('info', '请下载 Zovo 客户端使用加速功能');
    if (!isWindows) return toast('info', '加速功能仅支持 Windows 系统');
    const { game, region: selected } = selection.get();
    const region = given ?? selected;
    const signal = untilSessionEnds();
    if (!game || !region || this.get().startInFlight) return;
    this.#set({ startInFlight: true });
    selection.selectRegion(region);
    console.log('[accelerator-panel] handleStart server_id=', region.id, 'node_id=', node?.id ?? 0);
    try {
      await lane(async () => {
        if (signal.aborted || !(await this.#makeWayForStart(bridge))) return;
        await this.#start(bridge, { game, region, node, signal });
      });
    } finally {
      this.#set({ startInFlight: false });
    }
    // An idle status during the start was ignored. After the screen has closed, the desktop process settles the run.
    if (!this.#active || this.#owned.disposed) return;
    if ((await bridge.getStatus()) === 'idle') this.#onStatusChange('idle');
  }

  /** True once the library has stopped and the session is settled. */
  stopAcceleration = (): Promise<boolean> =>
    this.#asOnlyStop(async () => {
      if (!(await this.#confirmNativeStop())) return false;
      await this.#settleHeldSession().catch(ignore);
      this.#endRun();
      return true;
    });

  /** Gives the library a fresh credential, without which it lists no nodes. */
  ensureSdkReady = singleFlight(async (): Promise<boolean> => {
    const { bridge, isWindows, service, lane } = this.#deps;
    if (this.#active) return true;
    if (!bridge || !isWindows) return false;
    const refuse = (reason: string, ...details: unknown[]) => {
      console.warn(`[accelerator-panel] ensureSdkReady: ${reason}`, ...details);
      return false;
    };
    return lane(async () => {
      if (this.#active) return true;
      console.log('[accelerator-panel] ensureSdkReady: 刷新 SDK 凭证');
      if (!(await bridge.init())) return refuse('SDK init 失败');
      const token = await service.token();
      if (!token) return refuse('后端未返回 token');
      const { code, msg } = await bridge.setUser(token);
      return code === 0 || refuse('setUser 失败 code=', code, msg);
    }).catch((error) => {
      console.error('[accelerator-panel] ensureSdkReady 异常:', error);
      return false;
    });
  });

  get #active(): boolean {
    return isActive(this.get().status);
  }

  #set(changes: Partial<SessionState>): void {
    const before = this.get().status;
    this.#store.set((state) => ({ ...state, ...changes }));
    const { status } = this.get();
    this.time.setTicking(status === 'running' && !this.#owned.disposed);
    if (status !== before) this.#checkForSession();
  }

  // Starting

  /** False when there is no time left, or an earlier run can't be stopped. */
  async #makeWayForStart(bridge: AcceleratorBridge): Promise<boolean> {
    if ((await this.refreshRemaining()) === 0) {
      this.#set({ noTimeDialog: true, ...(!this.#active && { status: 'idle', error: '' }) });
      return false;
    }
    // After a failed restore check the library may be running while the screen shows idle.
    const running = this.#sessionId || this.#active || (!this.#decided && isActive(await bridge.getStatus()));
    return !running || this.#confirmNativeStop();
  }

  async #start(bridge: AcceleratorBridge, { game, region, node, signal }: Run): Promise<void> {
    const { sessions, clock, toast, lane } = this.#deps;
    this.#cancelPendingChange();
    this.#decided = true;
    this.#failure = '';
    this.#startingSince = clock.now();
    this.#pendingRecentGame = game;
    this.#set({ status: 'starting', game: game.name, route: node?.name ?? '智能优选', error: '', probe: undefined });
    this.time.reset();
    let ready = false;
    let handedOver = false;
    try {
      signal.throwIfAborted();
      const { token, sessionId } = await sessions.start(region);
      this.#sessionId = sessionId;
      signal.throwIfAborted();
      ready = await bridge.init();
      if (!ready) throw new Error('SDK 初始化失败');
      const { code, msg } = await bridge.setUser(token);
      signal.throwIfAborted();
      if (code !== 0) throw new Error(msg || `设置用户信息失败 (code: ${code})`);
      bridge.setSession(sessionId, token, region.id);
      sessions.handOver(sessionId);
      handedOver = true;
      bridge.start(region.id, node?.id ?? 0);
      await this.refreshRemaining();
    } catch (failure) {
      this.#pendingRecentGame = undefined;
      if (signal.aborted && !handedOver) {
        this.#sessionId = '';
        this.#set({ status: 'idle', game: '' });
        return sessions.settleAll();
      }
      void lane(sessions.settleUnanswered).catch(ignore);
      // Without a library there is nothing to stop, and asking would prompt for administrator rights again.
      if (ready && !handedOver) await bridge.stop().catch(ignore);
      if (!handedOver || (await this.#confirmNativeStop())) await this.#settleHeldSession().catch(ignore);
      this.#cancelPendingChange();
      const error = getErrorMessage(failure instanceof Error && failure, '加速启动失败');
      if (isQuotaShortageMessage(error)) return this.#set({ status: 'idle', game: '', error: '', noTimeDialog: true });
      this.#set({ status: 'error', game: '', error });
      toast('error', error);
    }
  }

  /** Delays a state change so that "加速中..." stays long enough to be read. */
  #changeLater(changes: Partial<SessionState>): void {
    const { clock } = this.#deps;
    this.#cancelPendingChange();
    const wait = Math.max(0, MIN_STARTING_DISPLAY_MS - (clock.now() - this.#startingSince));
    this.#cancelPendingChange = clock.after(wait, () => this.#set(changes));
  }

  #onResult({ code, msg }: AccResult): void {
    const game = this.#pendingRecentGame;
    this.#pendingRecentGame = undefined;
    if (code === 0) {
      if (game) this.#deps.selection.recordRecentGame(game);
      if (this.#active) this.#changeLater({ status: 'running' });
      return;
    }
    const error = msg || '加速失败';
    this.#failure = error;
    console.error('[Accelerator] SDK 异步启动失败:', error);
    this.#deps.toast('error', error);
    const failed = this.#sessionId;
    if (failed) {
      void this.#asOnlyStop(async () => {
        // A start queued earlier may have replaced the failed run.
        if (failed !== this.#sessionId || !(await this.#confirmNativeStop())) return false;
        await this.#settleHeldSession().catch(ignore);
        return true;
      });
    }
    this.#changeLater({ status: 'error', game: '', error });
  }

  #onStatusChange(native: AcceleratorRuntimeStatus): void {
    const { status, startInFlight } = this.get();
    if (native === 'running' && status === 'starting' && this.#sessionId) this.#changeLater({ status: 'running' });
    // Checked again when dequeued: the event may come from a stop that was still in progress.
    const unsettled = () => this.get().status !== 'idle' || this.#sessionId !== '';
    if (native === 'idle' && !startInFlight && unsettled()) {
      void this.#asOnlyStop(async () => unsettled() && this.#settleAfterNativeIdle('native-status-idle'));
    }
  }

  // Stopping

  /** Returns false at once while another stop is queued or running. */
  async #asOnlyStop(stop: () => Promise<boolean>): Promise<boolean> {
    if (this.#stopInFlight) return false;
    this.#stopInFlight = true;
    try {
      return await this.#deps.lane(stop);
    } finally {
      this.#stopInFlight = false;
    }
  }

  async #confirmNativeStop(): Promise<boolean> {
    const { bridge, isWindows, sessions, clock, toast } = this.#deps;
    if (!isWindows) return true;
    const retries = STOP_RETRY_DELAYS_MS.length - 1;
    const { ok, error } = bridge
      ? await stopWithRetry(() => bridge.stop(), {
          clock,
          onRetry: ({ attempt, delayMs }) =>
            toast('info', `停止加速失败，${Math.ceil(delayMs / 1000)} 秒后自动重试（${attempt}/${retries}）`),
        })
      : { ok: false, error: '客户端桥接不可用' };
    if (ok) {
      sessions.takeBack(this.#sessionId);
      return true;
    }
    this.#set({ error: `加速器停止失败：${error}` });
    toast('error', this.get().error);
    return false;
  }

  async #settleHeldSession(): Promise<void> {
    const id = this.#sessionId;
    this.#sessionId = '';
    if (id) await this.#deps.sessions.settle(id);
  }

  #endRun(changes?: Partial<SessionState>): void {
    this.#cancelPendingChange();
    this.#decided = true;
    this.#set({ status: 'idle', game: '', route: '', probe: undefined, ...changes });
    this.time.reset();
  }

  async #settleAfterNativeIdle(reason: string): Promise<boolean> {
    if (!(await this.#confirmNativeStop())) {
      // "加速中..." has no button to try again with.
      if (this.get().status === 'starting') this.#set({ status: 'error', game: '' });
      return false;
    }
    // After a timeout or the loss of its process the library reports idle first, and then the reason.
    this.#endRun({ status: this.#failure ? 'error' : 'idle', error: this.#failure });
    if (!this.#sessionId) return true;
    console.warn('[Accelerator] 已确认 pp_stop，结算残留加速会话:', reason, this.#sessionId);
    await this.#settleHeldSession().catch((error) =>
      console.warn('[Accelerator] 残留加速会话结算失败，等待后端兜底:', error),
    );
    await this.refreshRemaining();
    return true;
  }

  // Restoring

  get #mayRestore(): boolean {
    return !this.#decided && !this.#owned.disposed;
  }

  #checkForSession(): void {
    if (this.#mayRestore) this.#deps.lane(() => this.#restoreAcceleratorSession()).catch(ignore);
  }

  #recheckLater(): void {
    this.#failedChecks += 1;
    this.#cancelRecheck();
    this.#cancelRecheck = this.#deps.clock.after(RECHECK_WAIT(this.#failedChecks), () => this.#checkForSession());
  }

  async #restoreAcceleratorSession(): Promise<void> {
    const { bridge, sessions } = this.#deps;
    if (!this.#mayRestore) return;
    const [remain, native] = await Promise.all([sessions.remain(), bridge?.getStatus()]);
    if (!this.#mayRestore) return;
    if (!remain) {
      // Without the session the screen can't show the run, nor a button to stop it.
      if (isActive(native)) this.#recheckLater();
      return;
    }
    this.time.sync(computeRemainingSeconds(remain));
    const sessionId = textOf(remain.current_session);
    this.#restoreInfo = sessionId && isActive(native) ? remain : undefined;
    if (sessionId && bridge && native === 'idle') await this.#settleStaleSession(bridge, sessionId);
    else await this.#applyRestoredSession();
  }

  async #settleStaleSession(bridge: AcceleratorBridge, sessionId: string): Promise<void> {
    console.warn('[Accelerator] 检测到后端残留会话，先确认停止原生 SDK:', sessionId);
    const { ok, error } = await stopWithRetry(() => bridge.stop(), { clock: this.#deps.clock });
    this.#decided = true;
    this.#sessionId = sessionId;
    if (!ok) {
      console.warn('[Accelerator] 无法确认原生 SDK 已停止，保留后端会话:', error);
      const reason = error || '未知错误';
      return this.#set({
        status: 'error',
        error: `检测到上次加速仍可能运行，停止失败：${reason}。请重试停止或重新加速。`,
      });
    }
    await this.#settleHeldSession().catch((failure) =>
      console.warn('[Accelerator] 后端残留会话结算失败，等待孤儿巡检兜底:', failure),
    );
    await this.refreshRemaining();
  }

  async #applyRestoredSession(): Promise<void> {
    const { bridge, selection } = this.#deps;
    const [live, { games }] = [this.#restoreInfo, selection.get()];
    if (!live || !bridge || games.length === 0) return;
    this.#restoreInfo = undefined;
    if (!this.#mayRestore) return;
    this.#decided = true;
    const named = textOf(live.current_game);
    const game = games.find(({ game_en, name, game_name }) => named && [game_en, name, game_name].includes(named));
    if (game) void selection.selectGame(game, live.current_server_id);
    await this.refreshRemaining();
    // Read the status again: events since the restore check were ignored, as there was no session yet.
    const status = await bridge.getStatus();
    this.#sessionId = textOf(live.current_session);
    if (status === 'idle') return void (await this.#settleAfterNativeIdle('restore-status-idle'));
    this.time.continueFrom(Date.parse(textOf(live.current_start_time)));
    this.#set({ status, game: game?.name ?? '' });
  }
}
