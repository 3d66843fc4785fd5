// The accelerator's IPC handlers, and the heartbeat of its session at the service.
import { IpcChannels } from '../../../bridge/channels.ts';
import type { AcceleratorRuntimeStatus, AcceleratorStopResult } from '../../../bridge/payloads.ts';
import { answer, listen, MAIN_ONLY, sendTo } from '../ipc.ts';
import { postToService } from '../service.ts';
import { lifecycle, shell } from '../shell.ts';
import { AccHelperClient } from './client.ts';

const HEARTBEAT_MS = 180_000;
const SETTLE_LIMIT_MS = 1500;

const client = new AccHelperClient();
let toldStatus = client.getRuntimeStatus();
let heartbeat: NodeJS.Timeout | undefined;
/** The last session whose run was passed to the library. */
let startedSession = '';
/** The last session that the service has closed at this process's request. */
let settledSession = '';
/** The signed-in user's token, as last synced by a page. */
let syncedAccessToken = '';
let stopping: Promise<boolean> | undefined;

function pushAcceleratorStatus({ force }: { force: boolean }): AcceleratorRuntimeStatus {
  const status = client.getRuntimeStatus();
  if (force || status !== toldStatus) {
    toldStatus = status;
    sendTo(shell.windows.MainWindow, IpcChannels.acc.STATUS_CHANGED, status);
  }
  return status;
}

function stopAccHeartbeat(): void {
  if (!heartbeat) return;
  clearInterval(heartbeat);
  heartbeat = undefined;
  console.log('[Acc] 加速心跳已停止');
}

/** Settles the session of a run that has ended while no page was open to do so; heartbeats would keep it billed. */
async function keepAlive(): Promise<void> {
  const status = await client.refreshRuntimeStatus();
  const session = client.getSessionID();
  // The client keeps the session: if its process was lost, the next stop or exit must confirm that nothing runs.
  if (status === 'idle' && session === startedSession) await settle(session);
  else await sendAccHeartbeat();
}

/** Ends the billing of a session. If it may still be open afterwards, the next call tries again. */
async function settle(session: string): Promise<void> {
  if (!session || !syncedAccessToken || session === settledSession) return;
  try {
    const { ok, status } = await postToService('/api/accelerator/stop', syncedAccessToken, SETTLE_LIMIT_MS, {
      session_id: session,
    });
    if (!ok) console.warn('[Acc] 退出时后端结算被拒绝:', status, session);
    // Any other refusal means that the service has no such session.
    if (status !== 401 && status < 500) settledSession = session;
  } catch (failure) {
    console.warn('[Acc] 退出时后端结算失败（孤儿会话靠心跳巡检兜底）:', failure);
  }
}

async function sendAccHeartbeat(): Promise<void> {
  const session = client.getSessionID();
  if (!syncedAccessToken || !session) return;
  try {
    const { ok, status } = await postToService('/api/accelerator/heartbeat', syncedAccessToken, 5000, {
      session_id: session,
    });
    if (ok) return;
    console.warn('[Acc] 加速心跳被后端拒绝:', status, session);
    if (client.getSessionID() !== session || (await stopAccelerationForExit())) return;
    console.warn('[Acc] 心跳被拒绝后未能确认原生 SDK 已停止:', session);
  } catch (error) {
    console.warn('[Acc] 加速心跳上报失败:', error);
  }
}

/**
 * Resolves once the session has been settled, or that has failed; to false if acceleration may still run. Concurrent
 * calls share one stop.
 */
export function stopAccelerationForExit(): Promise<boolean> {
  stopping ??= stopSession().finally(() => {
    stopping = undefined;
  });
  return stopping;
}

async function stopSession(): Promise<boolean> {
  const isIdle = !client.hasSession() && (await client.refreshRuntimeStatus()) === 'idle';
  // A page may have passed on a run meanwhile.
  if (isIdle && !client.hasSession()) return true;
  const session = client.getSessionID();
  const { ok, error } = await client.stop();
  if (!ok) {
    console.warn('[Acc] 退出时 pp_stop 失败，保留会话等待重试:', error);
    return false;
  }
  client.clearSession();
  stopAccHeartbeat();
  await settle(session);
  return true;
}

/** Also ends the acceleration process; false when it may still run. */
export async function stopAndDisposeAccelerator(): Promise<boolean> {
  if (!(await stopAccelerationForExit())) return false;
  try {
    await client.dispose();
    return true;
  } catch (error) {
    console.error('[Acc] Helper 退出确认失败:', error);
    return false;
  }
}

function getNodes(serverId: number, more = false) {
  console.log('[accelerator] pp_get_node server_id:', serverId, 'more:', more);
  return client.getNodes(serverId, more);
}

async function getStatus(): Promise<AcceleratorRuntimeStatus> {
  await client.refreshRuntimeStatus();
  return pushAcceleratorStatus({ force: false });
}

function start(serverId: number, nodeId = 0, guid?: string, mode?: number): void {
  console.log('[accelerator] pp_start server_id:', serverId, 'node_id:', nodeId, 'mode:', mode ?? '(auto)');
  startedSession = client.getSessionID();
  client.start(serverId, nodeId, guid, mode);
  pushAcceleratorStatus({ force: true });
}

function setSession(sessionId: string, userToken: string, serverId: number): void {
  client.setSession(sessionId, userToken, serverId);
  if (heartbeat) return;
  console.log('[Acc] 加速心跳已启动（3min 间隔，与后端加速会话同生命周期）');
  heartbeat = setInterval(keepAlive, HEARTBEAT_MS);
  void sendAccHeartbeat();
}

async function stop(): Promise<AcceleratorStopResult> {
  const result = await client.stop();
  if (!result.ok) {
    console.warn('[accelerator] pp_stop 失败:', result.error);
    return result;
  }
  client.clearSession();
  stopAccHeartbeat();
  pushAcceleratorStatus({ force: true });
  return result;
}

async function dispose(): Promise<void> {
  await client.dispose().catch((error) => console.warn('[accelerator] Helper 释放失败:', error));
  stopAccHeartbeat();
  pushAcceleratorStatus({ force: true });
}

export function registerAccelerator(): void {
  const { acc, auth } = IpcChannels;
  client.setCallbacks(
    (result) => {
      sendTo(shell.windows.MainWindow, acc.CALLBACK_RESULT, result);
      pushAcceleratorStatus({ force: true });
    },
    (probe) => {
      sendTo(shell.windows.MainWindow, acc.CALLBACK_PROBE, probe);
      pushAcceleratorStatus({ force: false });
    },
    () => pushAcceleratorStatus({ force: false }),
  );

  // The requests never reject: a page gets every failure as a value.
  const failure = (msg: string) => ({ code: -1, msg });
  answer(acc.INIT, () => client.init(), { ...MAIN_ONLY, refused: () => false });
  answer(acc.SET_USER, (_event, token) => client.setUser(token), { ...MAIN_ONLY, refused: failure });
  answer(acc.GET_NODES, (_event, ...args) => getNodes(...args), { ...MAIN_ONLY, refused: failure });
  answer(acc.GET_STATUS, getStatus, { ...MAIN_ONLY, refused: () => 'idle' as const });
  answer(acc.STOP, stop, { ...MAIN_ONLY, refused: (error) => ({ ok: false, error }) });
  listen(acc.START, (_event, ...args) => start(...args), MAIN_ONLY);
  listen(acc.SET_SESSION, (_event, ...args) => setSession(...args), MAIN_ONLY);
  listen(acc.DISPOSE, dispose, MAIN_ONLY);
  listen(auth.SYNC_TOKEN, (_event, token) => {
    if (Boolean(token) !== Boolean(syncedAccessToken)) {
      console.log('[Acc] 主进程 JWT 状态变更:', token ? '已同步' : '已清空');
    }
    syncedAccessToken = token;
  });
  lifecycle.on('resume', async () => {
    if (heartbeat) {
      console.log('[Acc] 系统唤醒，补发加速心跳');
      void keepAlive();
    }
    await client.refreshRuntimeStatus();
    pushAcceleratorStatus({ force: true });
  });
}
