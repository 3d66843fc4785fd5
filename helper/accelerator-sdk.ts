import type {
  AcceleratorRuntimeStatus,
  AcceleratorStopResult,
  AccResult,
  NodeListResult,
  ProbeData,
} from '../bridge/payloads.ts';
import { type Handle, type Library, loadLibrary } from './library.ts';
import { isWindows } from './platform.ts';
import type { AccelerationListeners } from './protocol.ts';

const PP_CALLBACK_TYPES = { USER: 100, STARTED: 101, PROBE: 103, NODES: 104 };

const USER_LIMIT_MS = 10_000;
const NODES_LIMIT_MS = 15_000;
const START_LIMIT_MS = 45_000;
const SESSION_LIMIT_MS = 24 * 60 * 60 * 1000;

const failure = (msg: string): AccResult => ({ code: -1, msg });

function parse(text: string): AccResult {
  try {
    const value: unknown = JSON.parse(text);
    if (typeof value === 'object' && value !== null) return value as AccResult;
  } catch {
    // Not parseable: the text becomes the error message.
  }
  return failure(text);
}

/** Wraps the vendor library: turns its messages into results, tracks its status and times out calls that hang. */
export class AcceleratorSdk {
  #lib: Library | undefined;
  #handle: Handle | null = null;
  #onResult: (result: AccResult) => void = () => {};
  #onProbe: (probe: ProbeData) => void = () => {};
  #onStatusChange: (status: AcceleratorRuntimeStatus) => void = () => {};
  /** Calls waiting for a message, by message type. */
  #pending = new Map<number, (answer: AccResult) => void>();
  #status: AcceleratorRuntimeStatus = 'idle';
  #startingTimer: NodeJS.Timeout | undefined;
  #sessionTimer: NodeJS.Timeout | undefined;

  constructor(load = loadLibrary) {
    if (!isWindows) return;
    // The library can call back synchronously, so messages are handled after the current call returns.
    this.#lib = load((type, text) => queueMicrotask(() => this.#receive(type, text)));
  }

  setCallbacks(...listeners: AccelerationListeners): void {
    [this.#onResult, this.#onProbe, this.#onStatusChange] = listeners;
  }

  getRuntimeStatus = (): AcceleratorRuntimeStatus => this.#status;

  init(): boolean {
    if (!isWindows) return true;
    if (!this.#lib) {
      console.error('[accelerator] SDK 初始化失败：原生库未加载');
      return false;
    }
    this.#handle ??= this.#lib.init();
    return this.#handle !== null;
  }

  async setUser(token: string): Promise<AccResult> {
    const [lib, handle] = [this.#lib, this.#handle];
    if (!lib || !handle) return failure('SDK 未初始化');
    const answer = this.#answer(PP_CALLBACK_TYPES.USER, USER_LIMIT_MS, () => failure('设置用户信息超时'));
    lib.setUser(handle, JSON.stringify({ token }));
    return answer;
  }

  async getNodes(serverId: number, more = false): Promise<NodeListResult | AccResult> {
    const [lib, handle] = [this.#lib, this.#handle];
    if (!lib || !handle) {
      console.warn('[accelerator] getNodes aborted: SDK not ready');
      return failure('SDK 未初始化');
    }
    if (this.#pending.has(PP_CALLBACK_TYPES.NODES)) {
      console.warn('[accelerator] getNodes rejected: previous request still pending');
      return failure('正在获取节点列表，请稍候');
    }
    console.log('[accelerator] getNodes call server_id=', serverId, 'more=', more);
    const answer = this.#answer(PP_CALLBACK_TYPES.NODES, NODES_LIMIT_MS, () => {
      console.warn('[accelerator] getNodes timeout for server_id=', serverId);
      return failure('获取节点列表超时');
    });
    lib.getNode(handle, JSON.stringify({ server_id: serverId, more }));
    return answer;
  }

  /** The outcome is reported later, through the result listener. */
  start(serverId: number, nodeId = 0, guid = '', mode?: number): void {
    if (!this.#lib || !this.#handle) throw new Error('SDK 未初始化');
    this.#setStatus('starting');
    clearInterval(this.#startingTimer);
    this.#startingTimer = this.#stopAfter(START_LIMIT_MS, 'starting', {
      warning: '[accelerator] 启动回调超时，执行 pp_stop',
      stopped: '加速器启动超时',
      failed: '加速器启动超时且停止失败：',
    });
    const options = { server_id: serverId, guid, node_id: nodeId, mode: mode || undefined };
    this.#lib.start(this.#handle, JSON.stringify(options));
  }

  stop(): AcceleratorStopResult {
    if (this.#lib && this.#handle) {
      try {
        this.#lib.stop(this.#handle);
      } catch (error) {
        return { ok: false, error: error instanceof Error ? error.message : String(error) };
      }
      console.log('[accelerator] SDK 运行态变更: idle（已停止）');
    }
    // Only now: after a failed stop the run continues, and its time limit with it.
    this.#clearRuntimeTimers();
    this.#setStatus('idle');
    return { ok: true };
  }

  /** Final: the library has no way to release its handle. */
  dispose(): void {
    this.#clearRuntimeTimers();
    this.#handle = null;
    this.#lib = undefined;
    this.#pending.clear();
    this.#setStatus('idle');
  }

  #setStatus(status: AcceleratorRuntimeStatus): void {
    if (status === this.#status) return;
    this.#status = status;
    this.#onStatusChange(status);
  }

  #clearRuntimeTimers(): void {
    clearInterval(this.#startingTimer);
    clearInterval(this.#sessionTimer);
  }

  #markRunning(): void {
    this.#clearRuntimeTimers();
    this.#setStatus('running');
    this.#sessionTimer = this.#stopAfter(SESSION_LIMIT_MS, 'running', {
      warning: '[accelerator] 会话达到 24 小时上限，执行 pp_stop',
      stopped: '加速会话已达到 24 小时上限',
      failed: '加速器自动停止失败：',
    });
  }

  /** Stops the library and reports a failure if the status is unchanged after `limit` ms. A failed stop is repeated. */
  #stopAfter(
    limit: number,
    status: AcceleratorRuntimeStatus,
    texts: Record<'warning' | 'stopped' | 'failed', string>,
  ): NodeJS.Timeout {
    return setInterval(() => {
      if (this.#status !== status) return;
      console.warn(texts.warning);
      const { ok, error } = this.stop();
      this.#onResult(failure(ok ? texts.stopped : texts.failed + (error || '未知错误')));
    }, limit).unref();
  }

  /** Waits for a message of this type, with a timeout: the library may never send it. */
  #answer(type: number, limit: number, late: () => AccResult): Promise<AccResult> {
    return new Promise((resolve) => {
      const settle = (answer: AccResult) => {
        clearTimeout(timer);
        this.#pending.delete(type);
        resolve(answer);
      };
      const timer = setTimeout(() => settle(late()), limit).unref();
      this.#pending.set(type, settle);
    });
  }

  #receive(type: number, text: string): void {
    if (type === PP_CALLBACK_TYPES.STARTED) this.#started(parse(text));
    else if (type === PP_CALLBACK_TYPES.PROBE) this.#probed(parse(text).data as ProbeData | undefined);
    else if (type === PP_CALLBACK_TYPES.USER) this.#pending.get(type)?.(parse(text));
    else if (type === PP_CALLBACK_TYPES.NODES) this.#listed(text);
  }

  #started(result: AccResult): void {
    if (this.#status !== 'starting') {
      console.warn('[accelerator] 忽略非 starting 状态的启动结果:', this.#status, result.code);
      return;
    }
    if (result.code === 0) {
      this.#markRunning();
    } else {
      this.#clearRuntimeTimers();
      this.#setStatus('idle');
    }
    console.log('[accelerator] SDK 运行态变更:', this.#status, 'code=', result.code);
    this.#onResult(result);
  }

  #probed(probe: ProbeData | undefined): void {
    if (!probe) return;
    if (this.#status === 'idle') {
      console.warn('[accelerator] 忽略 idle 状态下迟到的网络探测');
      return;
    }
    if (this.#status === 'starting') this.#markRunning();
    this.#onProbe(probe);
  }

  #listed(text: string): void {
    const settle = this.#pending.get(PP_CALLBACK_TYPES.NODES);
    if (!settle) return;
    console.log('[accelerator] callback msgType=104 raw:', text);
    const list = parse(text);
    const data = list.data as Partial<NodeListResult['data']> | undefined;
    const count = data?.nodesinfo?.length ?? 0;
    console.log('[accelerator] getNodes callback code=', list.code, 'count=', count, 'more=', data?.more);
    settle(list);
  }
}
