import { randomUUID } from 'node:crypto';
import type { Socket } from 'node:net';
import type {
  AcceleratorRuntimeStatus,
  AcceleratorStopResult,
  AccResult,
  NodeListResult,
  ProbeData,
} from '../../../bridge/payloads.ts';
import { isWindows } from '../../../helper/platform.ts';
import {
  type AccelerationListeners,
  encodeHelperFrame,
  type HelperAction,
  type HelperActions,
  type HelperMessage,
  type HelperRequest,
  parseHelperMessage,
} from '../../../helper/protocol.ts';
import { shell } from '../shell.ts';
import { launchElevatedHelper } from './launch.ts';
import { type HelperConnection, openHelperConnection } from './open-helper-connection.ts';

const limitOf = (action: HelperAction) => (action === 'getNodes' ? 20_000 : 15_000);

interface PendingHelperRequest {
  resolve(data: unknown): void;
  reject(error: Error): void;
  timer: NodeJS.Timeout;
}

class HelperTimeOut extends Error {}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));
const failure = (error: unknown): AccResult => ({ code: -1, msg: messageOf(error) });

/**
 * The main process's client for the acceleration library, which runs in a separate elevated process. That process
 * starts on first use, with a UAC prompt. On other systems every operation returns at once.
 */
export class AccHelperClient {
  #socket: Socket | undefined;
  #connecting: Promise<void> | undefined;
  #cancelConnecting: (() => void) | undefined;
  #stopPromise: Promise<AcceleratorStopResult> | undefined;
  #disposePromise: Promise<void> | undefined;
  #pendingRequests = new Map<string, PendingHelperRequest>();
  #onResult: (result: AccResult) => void = () => {};
  #onProbe: (probe: ProbeData) => void = () => {};
  #onStatusChange: (status: AcceleratorRuntimeStatus) => void = () => {};
  #runtimeStatus: AcceleratorRuntimeStatus = 'idle';
  #session = { id: '', userToken: '', serverId: 0 };
  /** The acceleration process was told to exit, and none has been started since. */
  #ended = false;

  setCallbacks(...listeners: AccelerationListeners): void {
    [this.#onResult, this.#onProbe, this.#onStatusChange] = listeners;
  }

  /** Never rejects. */
  async init(): Promise<boolean> {
    if (!isWindows) return true;
    try {
      return await this.#request('init', {});
    } catch (error) {
      console.error('[AccHelper] 初始化失败:', error);
      this.#leaveIfHanging(error);
      return false;
    }
  }

  /** Never rejects. */
  setUser(token: string): Promise<AccResult> {
    return this.#request('setUser', { token }).catch(failure);
  }

  /** Never rejects. */
  getNodes(serverId: number, more = false): Promise<NodeListResult | AccResult> {
    return this.#request('getNodes', { serverId, more }).catch(failure);
  }

  /** The outcome is reported later, through the result listener. */
  start(serverId: number, nodeId = 0, guid?: string, mode?: number): void {
    if (isWindows) this.#setRuntimeStatus('starting');
    this.#request('start', { serverId, nodeId, guid, mode }).catch((error) => {
      this.#setRuntimeStatus('idle');
      this.#onResult(failure(error));
    });
  }

  /** Never rejects; concurrent calls share one stop. */
  stop(): Promise<AcceleratorStopResult> {
    this.#stopPromise ??= this.#performStop().finally(() => {
      this.#stopPromise = undefined;
    });
    return this.#stopPromise;
  }

  async #performStop(): Promise<AcceleratorStopResult> {
    try {
      // A page still asks when it hears that its run has ended. That must not start the process again.
      if (isWindows && !this.#ended) {
        // Only an initialised library can confirm that acceleration has stopped.
        const ready = await this.#request('init', {});
        if (!ready) return { ok: false, error: '加速器 SDK 初始化失败，无法确认停止' };
        const stopped = await this.#request('stop', {});
        if (!stopped.ok) return stopped;
      }
      this.#setRuntimeStatus('idle');
      return { ok: true };
    } catch (error) {
      this.#leaveIfHanging(error);
      return { ok: false, error: messageOf(error) };
    }
  }

  setSession(id: string, userToken: string, serverId: number): void {
    this.#session = { id, userToken, serverId };
  }
  clearSession(): void {
    this.setSession('', '', 0);
  }
  hasSession = (): boolean => this.#session.id !== '' && this.#session.userToken !== '';
  getSessionID = (): string => this.#session.id;

  getRuntimeStatus = (): AcceleratorRuntimeStatus => this.#runtimeStatus;

  /**
   * Queries the acceleration process if it is connected; never starts it, never rejects. A process that is still
   * starting runs nothing, and waiting for it would mean waiting for the user to answer the UAC prompt.
   */
  async refreshRuntimeStatus(): Promise<AcceleratorRuntimeStatus> {
    if (this.#connected) {
      try {
        this.#setRuntimeStatus(await this.#request('getStatus', {}));
      } catch (error) {
        console.warn('[AccHelper] 刷新 Helper 运行态失败:', error);
        if (this.#runtimeStatus === 'idle') this.#leaveIfHanging(error);
      }
    }
    return this.#runtimeStatus;
  }

  /**
   * Ends the acceleration process; rejects if the stop can't be confirmed. Concurrent calls share one attempt: quitting
   * and installing an update may both call it, and the process responds only once.
   */
  dispose(): Promise<void> {
    this.#disposePromise ??= this.#performDispose().finally(() => {
      this.#disposePromise = undefined;
    });
    return this.#disposePromise;
  }

  async #performDispose(): Promise<void> {
    if (this.#runtimeStatus !== 'idle') {
      const { ok, error } = await this.stop();
      if (!ok) throw new Error(`dispose 前停止失败：${error || '未知错误'}`);
    }
    this.#ended = true;
    let failed: unknown;
    if (this.#connecting) {
      console.log('[AccHelper] 取消尚未完成的 Helper 连接');
      this.#cancelConnecting?.();
    } else if (this.#connected) {
      await this.#request('dispose', {}).catch((error) => {
        failed = error;
      });
    }
    this.#closeHelperTransport();
    this.#setRuntimeStatus('idle');
    this.clearSession();
    if (failed) throw new Error(`Helper 退出确认失败：${messageOf(failed)}`);
  }

  #setRuntimeStatus(status: AcceleratorRuntimeStatus): void {
    if (status === this.#runtimeStatus) return;
    console.log(`[AccHelper] 主进程运行态同步: ${this.#runtimeStatus} -> ${status}`);
    this.#runtimeStatus = status;
    this.#onStatusChange(status);
  }

  async #request<Action extends HelperAction>(
    action: Action,
    payload: HelperActions[Action]['payload'],
  ): Promise<HelperActions[Action]['data']> {
    await this.#ensureHelperConnection();
    const socket = this.#socket;
    if (!socket || socket.destroyed) throw new Error('加速器 Helper 未连接');
    const id = randomUUID();
    const frame = encodeHelperFrame({ type: 'request', id, action, payload } as HelperRequest);
    return new Promise((resolve, reject) => {
      const timeOut = () => this.#forget(id)?.reject(new HelperTimeOut(`Helper 操作超时: ${action}`));
      const timer = setTimeout(timeOut, limitOf(action));
      this.#pendingRequests.set(id, { resolve: resolve as PendingHelperRequest['resolve'], reject, timer });
      socket.write(frame);
    });
  }

  get #connected(): boolean {
    return this.#socket?.destroyed === false;
  }

  /** Concurrent calls share one attempt, and so one UAC prompt. */
  async #ensureHelperConnection(): Promise<void> {
    if (!isWindows) throw new Error('加速器仅支持 Windows');
    if (this.#connected) return;
    // Until the page is gone, its requests still arrive.
    if (this.#ended && shell.quitting) throw new Error('加速器 Helper 未连接');
    if (!this.#connecting) {
      const { connected, cancel } = openHelperConnection(launchElevatedHelper);
      this.#cancelConnecting = cancel;
      this.#connecting = connected
        .then((connection) => this.#attachAuthenticatedSocket(connection))
        .finally(() => {
          this.#connecting = undefined;
        });
    }
    await this.#connecting;
  }

  #attachAuthenticatedSocket({ socket, decoder, frames, helperPid }: HelperConnection): void {
    console.log(`[AccHelper] Helper 握手成功，helperPid=${helperPid}`);
    this.#socket = socket;
    this.#ended = false;
    const receive = (next: () => unknown[]) => {
      try {
        for (const frame of next()) this.#handleMessage(parseHelperMessage(frame));
      } catch (error) {
        console.error('[AccHelper] IPC 消息无效，断开连接:', error);
        socket.destroy();
      }
    };
    socket.on('data', (chunk) => receive(() => decoder.push(chunk)));
    socket.on('error', (error) => console.error('[AccHelper] 命名管道错误:', error));
    socket.on('close', () => {
      if (this.#socket === socket) this.#lost();
    });
    receive(() => frames);
  }

  #handleMessage(message: HelperMessage): void {
    if (message.type === 'hello') throw new Error('Helper 重复发送握手消息');
    if (message.type === 'response') {
      const request = this.#forget(message.id);
      if (message.ok) request?.resolve(message.data);
      else request?.reject(new Error(message.error || 'Helper 操作失败'));
    } else if (message.event === 'result') this.#onResult(message.data);
    else if (message.event === 'probe') this.#onProbe(message.data);
    else this.#setRuntimeStatus(message.data);
  }

  /** On disconnect: rejects the pending requests and notifies the listeners. */
  #lost(): void {
    const error = new Error('加速器 Helper 已断开');
    this.#socket = undefined;
    for (const id of this.#pendingRequests.keys()) this.#forget(id)?.reject(error);
    const accelerated = this.#runtimeStatus !== 'idle';
    this.#setRuntimeStatus('idle');
    if (accelerated) this.#onResult(failure(error));
    console.warn('[AccHelper] Helper 连接已关闭');
  }

  #forget(id: string): PendingHelperRequest | undefined {
    const request = this.#pendingRequests.get(id);
    clearTimeout(request?.timer);
    this.#pendingRequests.delete(id);
    return request;
  }

  /**
   * A process that hangs would refuse every further stop, and with it every sign-out and quit. When it finds the pipe
   * closed, it stops the library and exits; the next stop asks a new process.
   */
  #leaveIfHanging(error: unknown): void {
    if (error instanceof HelperTimeOut) this.#socket?.destroy();
  }

  #closeHelperTransport(): void {
    const socket = this.#socket;
    this.#socket = undefined;
    socket?.destroy();
  }
}
