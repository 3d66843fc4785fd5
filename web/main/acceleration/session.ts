import { net } from 'electron';
import { type Event, IpcChannels } from '../../../bridge/channels.ts';
import type {
  AcceleratorRuntimeStatus,
  AcceleratorStopResult,
  AccResult,
  NodeListResult,
} from '../../../bridge/payloads.ts';
import { AccHelperClient } from './client.ts';

const HEARTBEAT_MS = 180_000;

export interface AcceleratorSessionOptions {
  /** Origin of the web service. */
  service: string;
  /** Sends to the main window, if there is one. */
  tell<Payload>(event: Event<Payload>, payload: Payload): void;
  client?: AccHelperClient;
}

/**
 * What must outlive the pages of an acceleration: its session at the web service, kept alive by a heartbeat, and the
 * orderly stop before the application quits, signs out or updates. The methods of the bridge object `accelerator` are
 * answered by those of the same name.
 */
export class AcceleratorSession {
  readonly #client: AccHelperClient;
  readonly #service: string;
  readonly #tell: AcceleratorSessionOptions['tell'];
  #syncedAccessToken = '';
  #pushedStatus: AcceleratorRuntimeStatus;
  #heartbeat: NodeJS.Timeout | undefined;
  #stopping: Promise<boolean> | undefined;

  constructor({ service, tell, client = new AccHelperClient() }: AcceleratorSessionOptions) {
    this.#service = service;
    this.#tell = tell;
    this.#client = client;
    this.#pushedStatus = client.getRuntimeStatus();
    client.setCallbacks(
      (result) => {
        tell(IpcChannels.acc.CALLBACK_RESULT, result);
        this.#pushAcceleratorStatus(true);
      },
      (probe) => {
        tell(IpcChannels.acc.CALLBACK_PROBE, probe);
        this.#pushAcceleratorStatus();
      },
      () => this.#pushAcceleratorStatus(),
    );
  }

  init = (): Promise<boolean> => this.#client.init();

  setUser = (token: string): Promise<AccResult> => this.#client.setUser(token);

  getNodes(serverId: number, more = false): Promise<NodeListResult | AccResult> {
    console.log('[accelerator] pp_get_node server_id:', serverId, 'more:', more);
    return this.#client.getNodes(serverId, more);
  }

  async getStatus(): Promise<AcceleratorRuntimeStatus> {
    await this.#client.refreshRuntimeStatus();
    return this.#pushAcceleratorStatus();
  }

  /** The access token of the pages, for what is sent to the service from here. */
  syncAuthToken(token: string): void {
    if (Boolean(token) !== Boolean(this.#syncedAccessToken)) {
      console.log('[Acc] 主进程 JWT 状态变更:', token ? '已同步' : '已清空');
    }
    this.#syncedAccessToken = token;
  }

  setSession(sessionId: string, userToken: string, serverId: number): void {
    this.#client.setSession(sessionId, userToken, serverId);
    if (this.#heartbeat) return;
    console.log('[Acc] 加速心跳已启动（3min 间隔，与后端加速会话同生命周期）');
    void this.#sendAccHeartbeat();
    this.#heartbeat = setInterval(() => void this.#sendAccHeartbeat(), HEARTBEAT_MS);
  }

  start(serverId: number, nodeId = 0, guid?: string, mode?: number): void {
    console.log('[accelerator] pp_start server_id:', serverId, 'node_id:', nodeId, 'mode:', mode ?? '(auto)');
    this.#client.start(serverId, nodeId, guid, mode);
    this.#pushAcceleratorStatus(true);
  }

  async stop(): Promise<AcceleratorStopResult> {
    const stopped = await this.#client.stop();
    if (stopped.ok) {
      this.#client.clearSession();
      this.#stopAccHeartbeat();
      this.#pushAcceleratorStatus(true);
    } else {
      console.warn('[accelerator] pp_stop 失败:', stopped.error);
    }
    return stopped;
  }

  async dispose(): Promise<void> {
    try {
      await this.#client.dispose();
    } catch (error) {
      console.warn('[accelerator] Helper 释放失败:', error);
    }
    this.#stopAccHeartbeat();
    this.#pushAcceleratorStatus(true);
  }

  /** The system woke up: much can have happened meanwhile. */
  async resume(): Promise<void> {
    if (this.#heartbeat) {
      console.log('[Acc] 系统唤醒，补发加速心跳');
      void this.#sendAccHeartbeat();
    }
    await this.#client.refreshRuntimeStatus();
    this.#pushAcceleratorStatus(true);
  }

  /** True when nothing accelerates any more and the session is closed; calls while one is under way share it. */
  stopAccelerationForExit(): Promise<boolean> {
    this.#stopping ??= this.#stopForExit().finally(() => {
      this.#stopping = undefined;
    });
    return this.#stopping;
  }

  /** The same, and the acceleration process has ended. */
  async stopAndDisposeAccelerator(): Promise<boolean> {
    if (!(await this.stopAccelerationForExit())) return false;
    try {
      await this.#client.dispose();
      return true;
    } catch (error) {
      console.warn('[Acc] Helper 退出确认失败:', error);
      return false;
    }
  }

  async #stopForExit(): Promise<boolean> {
    const client = this.#client;
    const status = await client.refreshRuntimeStatus();
    if (!client.hasSession() && status === 'idle') return true;
    const sessionId = client.getSessionID();
    const stopped = await client.stop();
    if (!stopped.ok) {
      console.warn('[Acc] 退出时 pp_stop 失败，保留会话等待重试:', stopped.error);
      return false;
    }
    client.clearSession();
    this.#stopAccHeartbeat();
    if (sessionId && this.#syncedAccessToken) {
      try {
        const { ok, status } = await this.#post('stop', sessionId, 1500);
        if (!ok) console.warn('[Acc] 退出时后端结算被拒绝:', status, sessionId);
      } catch (error) {
        console.warn('[Acc] 退出时后端结算失败（孤儿会话靠心跳巡检兜底）:', error);
      }
    }
    return true;
  }

  async #sendAccHeartbeat(): Promise<void> {
    const sessionId = this.#client.getSessionID();
    if (!sessionId || !this.#syncedAccessToken) return;
    try {
      const { ok, status } = await this.#post('heartbeat', sessionId, 5000);
      if (ok) return;
      console.warn('[Acc] 加速心跳被后端拒绝:', status, sessionId);
    } catch (error) {
      console.warn('[Acc] 加速心跳上报失败:', error);
      return;
    }
    if (this.#client.getSessionID() !== sessionId || (await this.stopAccelerationForExit())) return;
    console.warn('[Acc] 心跳被拒绝后未能确认原生 SDK 已停止:', sessionId);
  }

  #stopAccHeartbeat(): void {
    if (!this.#heartbeat) return;
    clearInterval(this.#heartbeat);
    this.#heartbeat = undefined;
    console.log('[Acc] 加速心跳已停止');
  }

  /** Takes the system's own road to the service, as the pages do, its proxy included. */
  #post(action: 'heartbeat' | 'stop', sessionId: string, limit: number): Promise<Response> {
    return net.fetch(`${this.#service}/api/accelerator/${action}`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${this.#syncedAccessToken}`, 'Content-Type': 'application/json' },
      body: JSON.stringify({ session_id: sessionId }),
      signal: AbortSignal.timeout(limit),
    });
  }

  #pushAcceleratorStatus(forced = false): AcceleratorRuntimeStatus {
    const status = this.#client.getRuntimeStatus();
    if (forced || status !== this.#pushedStatus) {
      this.#pushedStatus = status;
      this.#tell(IpcChannels.acc.STATUS_CHANGED, status);
    }
    return status;
  }
}
