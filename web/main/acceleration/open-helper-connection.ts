import { randomBytes } from 'node:crypto';
import { mkdirSync, rmSync } from 'node:fs';
import { createServer, type Socket } from 'node:net';
import { dirname } from 'node:path';
import { HelperFrameDecoder, parseHelperMessage, pipeAddress, pipeNameOf } from '../../../helper/protocol.ts';

/** Includes the time that the user spends at the elevation prompt. */
const HELLO_LIMIT_MS = 60_000;

export interface HelperLaunchOptions {
  pipeName: string;
  nonce: string;
  /** The acceleration process exits when this process does. */
  parentPid: number;
}
export interface HelperConnection {
  socket: Socket;
  decoder: HelperFrameDecoder;
  /** Frames that arrived in the same chunk as the hello. */
  frames: unknown[];
  helperPid: number;
}

/**
 * Listens on a new pipe, launches the acceleration process and accepts the one connection that returns this launch's
 * nonce. Other connections are refused without failing the launch, and none is accepted afterwards.
 */
export function openHelperConnection(
  launch: (options: HelperLaunchOptions) => Promise<void>,
  parentPid = process.pid,
): { connected: Promise<HelperConnection>; cancel(): void } {
  const nonce = randomBytes(32).toString('hex');
  const pipeName = pipeNameOf(parentPid, randomBytes(12).toString('hex'));
  const address = pipeAddress(pipeName);
  const folder = address === pipeName ? undefined : dirname(address);
  const server = createServer();
  const waiting = new Set<Socket>();
  let deadline: NodeJS.Timeout | undefined;
  let cancel = () => {};

  const connected = new Promise<HelperConnection>((resolve, reject) => {
    cancel = () => reject(new Error('加速器 Helper 连接已取消'));
    server.on('error', reject);
    server.on('connection', (socket) => {
      const decoder = new HelperFrameDecoder();
      const greet = (chunk: Buffer) => {
        try {
          const [first, ...frames] = decoder.push(chunk);
          if (first === undefined) return;
          const hello = parseHelperMessage(first);
          if (hello.type !== 'hello' || hello.nonce !== nonce) throw new Error('Helper 握手认证失败');
          socket.off('data', greet);
          waiting.delete(socket);
          resolve({ socket, decoder, frames, helperPid: hello.helperPid });
        } catch (error) {
          console.warn('[AccHelper] 拒绝未认证的管道连接:', (error as Error).message);
          socket.destroy();
        }
      };
      waiting.add(socket);
      socket.on('data', greet);
      socket.on('error', () => socket.destroy());
      socket.on('close', () => waiting.delete(socket));
    });
    server.on('listening', () => {
      deadline = setTimeout(() => reject(new Error('等待加速器 Helper 启动超时')), HELLO_LIMIT_MS);
      launch({ pipeName, nonce, parentPid }).catch(reject);
    });
    if (folder) mkdirSync(folder, { mode: 0o700 });
    server.listen(address);
  }).finally(() => {
    clearTimeout(deadline);
    server.close();
    for (const socket of waiting) socket.destroy();
    if (folder) rmSync(folder, { recursive: true, force: true });
  });
  return { connected, cancel };
}
