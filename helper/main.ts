// The acceleration process: the main process starts it with administrator rights. It serves only that parent and exits
// with it.
import { createConnection, type Socket } from 'node:net';
import { app } from 'electron';
import { AcceleratorSdk } from './accelerator-sdk.ts';
import { installHelperFileLog } from './log.ts';
import { isWindows } from './platform.ts';
import {
  encodeHelperFrame,
  HELPER_PROTOCOL_VERSION,
  type HelperEvent,
  HelperFrameDecoder,
  type HelperMessage,
  type HelperRequest,
  type HelperResponse,
  isNonce,
  isPipeName,
  isPositive,
  pipeAddress,
  validateHelperRequest,
} from './protocol.ts';

const WATCH_MS = 3000;

interface HelperArguments {
  pipeName: string;
  nonce: string;
  parentPid: number;
}

function readHelperArgument(name: string): string | undefined {
  const start = `--${name}=`;
  return process.argv.find((argument) => argument.startsWith(start))?.slice(start.length);
}

function readArguments(): HelperArguments {
  const pipeName = readHelperArgument('acc-helper-pipe');
  if (!isPipeName(pipeName)) throw new Error('无效的 Helper 命名管道');
  const nonce = readHelperArgument('acc-helper-nonce');
  if (!isNonce(nonce)) throw new Error('无效的 Helper 认证参数');
  const parentPid = Number(readHelperArgument('acc-helper-parent'));
  if (!isPositive(parentPid) || !pipeName.includes(`-${parentPid}-`)) throw new Error('无效的 Helper 父进程参数');
  return { pipeName, nonce, parentPid };
}

/** Runs until the main process asks it to exit, closes the pipe or dies; rejects on a failure during pipe setup. */
export async function runAccelerationHelper(): Promise<void> {
  installHelperFileLog();
  console.log('[AccHelper] Helper 进程启动');
  if (!isWindows) throw new Error('加速器 Helper 仅支持 Windows');
  const options = readArguments();
  app.disableHardwareAcceleration();
  await app.whenReady();
  console.log('[AccHelper] 平台就绪，version=', app.getVersion(), 'packaged=', app.isPackaged);
  serve(new AcceleratorSdk(), options);
}

function writeHelperFrame(socket: Socket, message: HelperMessage): void {
  const frame = encodeHelperFrame(message);
  if (socket.writable) socket.write(frame);
}

function serve(sdk: AcceleratorSdk, { pipeName, nonce, parentPid }: HelperArguments): void {
  const socket = createConnection(pipeAddress(pipeName));
  const decoder = new HelperFrameDecoder();
  let queue = Promise.resolve();
  let exiting = false;

  /** The first call decides the exit status. */
  const exitHelperProcess = (status: number) => {
    if (exiting) return;
    exiting = true;
    clearInterval(watchdog);
    const stopped = sdk.stop();
    if (!stopped.ok) console.warn('[AccHelper] 退出时停止 SDK 失败:', stopped.error);
    sdk.dispose();
    socket.destroy();
    app.exit(status);
  };

  // A pipe doesn't always close when the other end is killed, so poll the parent process.
  const watchdog = setInterval(() => {
    try {
      process.kill(parentPid, 0);
    } catch {
      console.warn('[AccHelper] 主进程已退出，Helper 同步关闭');
      exitHelperProcess(0);
    }
  }, WATCH_MS).unref();

  const tell = (event: HelperEvent) => {
    try {
      writeHelperFrame(socket, event);
    } catch (error) {
      console.error('[AccHelper] 事件发送失败:', event.event, error);
    }
  };

  const answer = async (frame: unknown) => {
    if (exiting) return;
    let request: HelperRequest;
    try {
      request = validateHelperRequest(frame);
    } catch (error) {
      console.warn('[AccHelper] 拒绝无效请求:', (error as Error).message);
      return exitHelperProcess(1);
    }
    const { id, action } = request;
    const response: HelperResponse = { type: 'response', id, ok: true };
    try {
      response.data = await dispatchHelperRequest(sdk, request);
      console.log(`[AccHelper] 操作完成: ${action}`);
    } catch (error) {
      response.ok = false;
      response.error = (error instanceof Error && error.message) || String(error);
      console.error(`[AccHelper] 操作失败: ${action}`, error);
    }
    writeHelperFrame(socket, response);
    if (action === 'dispose') socket.end(() => exitHelperProcess(0));
  };

  socket.on('connect', () => {
    console.log(`[AccHelper] 已连接主进程，helperPid=${process.pid}`);
    writeHelperFrame(socket, { type: 'hello', version: HELPER_PROTOCOL_VERSION, nonce, helperPid: process.pid });
    sdk.setCallbacks(
      (data) => tell({ type: 'event', event: 'result', data }),
      (data) => tell({ type: 'event', event: 'probe', data }),
      (data) => {
        console.log('[AccHelper] SDK 运行态同步:', data);
        tell({ type: 'event', event: 'status', data });
      },
    );
  });
  socket.on('data', (chunk) => {
    try {
      for (const frame of decoder.push(chunk)) {
        queue = queue
          .then(() => answer(frame))
          .catch((error) => {
            console.error('[AccHelper] 请求队列异常:', error);
            exitHelperProcess(1);
          });
      }
    } catch (error) {
      console.error('[AccHelper] IPC 解码失败:', error);
      exitHelperProcess(1);
    }
  });
  socket.on('error', (error) => {
    console.error('[AccHelper] 命名管道连接失败:', error);
    exitHelperProcess(1);
  });
  socket.on('close', () => exitHelperProcess(0));
}

export async function dispatchHelperRequest(sdk: AcceleratorSdk, request: HelperRequest): Promise<unknown> {
  switch (request.action) {
    case 'init':
      return sdk.init();
    case 'setUser':
      return sdk.setUser(request.payload.token);
    case 'getNodes':
      return sdk.getNodes(request.payload.serverId, request.payload.more);
    case 'start': {
      const { serverId, nodeId, guid, mode } = request.payload;
      sdk.start(serverId, nodeId, guid, mode);
      return null;
    }
    case 'stop':
      return sdk.stop();
    case 'getStatus':
      return sdk.getRuntimeStatus();
    case 'dispose':
      sdk.stop();
      sdk.dispose();
      return null;
  }
}
