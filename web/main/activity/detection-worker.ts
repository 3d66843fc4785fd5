/*
 * Runs a detection script in a child process and turns its messages into promises. A request forks
 * the child if there is none, waits for its ready message, then sends a numbered question and
 * waits for the reply with the same number. The current process is the shared state: after each
 * wait, the request checks that its child is still the current one, because a stop, an exit or an
 * error may have dropped it.
 */
import { type ChildProcess, fork } from 'node:child_process';
import { join } from 'node:path';
import { app } from 'electron';
import { builtFile } from '../shell.ts';
import type { WorkerDetectRequest, WorkerMessage } from './worker.ts';

const READY_LIMIT_MS = 3000;
const ANSWER_LIMIT_MS = 5000;

/**
 * Shared by all workers: the numbers sent to one of them can have gaps, but they don't repeat.
 */
let requestSeq = 0;

/**
 * A child process for system detection, so that the main process never blocks on it. It starts on the first request,
 * and is replaced on the next one if it exits or hangs.
 */
export class DetectionWorker<Found> {
  #process: ChildProcess | undefined;
  #ready = false;

  constructor(
    readonly name: string,
    readonly script: string,
  ) {}

  /** Also resolves to undefined on failure. */
  async detect(question: Pick<WorkerDetectRequest, 'processNames'> = {}): Promise<Found | undefined> {
    this.#process ??= this.#start();
    const worker = this.#process;
    if (!this.#ready) {
      const ready = await messageOf(worker, READY_LIMIT_MS, ({ type }) => type === 'ready');
      // Comes before the timeout check, because giving up would kill whichever process is current,
      // perhaps a successor.
      if (worker !== this.#process) return undefined;
      if (!ready) return this.#giveUp('启动超时');
      this.#ready = true;
      console.log(`[ActivityMonitor] ${this.name} 就绪`);
    }
    requestSeq += 1;
    const requestId = requestSeq;
    worker.send({ type: 'detect', requestId, ...question } satisfies WorkerDetectRequest);
    const reply = await messageOf(
      worker,
      ANSWER_LIMIT_MS,
      (said) => 'requestId' in said && said.requestId === requestId,
    );
    if (worker !== this.#process) return undefined;
    if (!reply) return this.#giveUp('检测超时');
    if (reply.type === 'error') console.error(`[ActivityMonitor] ${this.name} 错误:`, reply.message);
    return reply.type === 'result' ? (reply.data as Found | undefined) : undefined;
  }

  stop(): void {
    const worker = this.#process;
    // Forgetting comes before the kill, so a waiting request sees that its worker was dropped and
    // doesn't report a timeout.
    this.#forget();
    worker?.send('exit', () => {}); // the worker may have exited already
    worker?.kill();
  }

  #start(): ChildProcess {
    const script = app.isPackaged ? join(process.resourcesPath, this.script) : builtFile('workers', this.script);
    console.log(`[ActivityMonitor] 启动 ${this.name}: ${script}`);
    // Electron's own executable runs the script, and needs the variable to act as plain Node.js
    // instead of opening the application. The empty execArgv keeps this process's flags from being
    // passed on.
    const worker = fork(script, { execArgv: [], env: { ...process.env, ELECTRON_RUN_AS_NODE: '1' } });
    worker.on('exit', (code) => {
      console.log(`[ActivityMonitor] ${this.name} 退出 code=${code}`);
      // The exit of a worker that was already replaced must not clear its successor.
      if (worker === this.#process) this.#forget();
    });
    worker.on('error', (error) => {
      console.error(`[ActivityMonitor] ${this.name} 错误:`, error);
      if (worker === this.#process) this.#forget();
    });
    return worker;
  }

  #forget(): void {
    this.#process = undefined;
    this.#ready = false;
  }

  #giveUp(reason: string): undefined {
    // Only stops the worker: the next request forks the new one.
    console.warn(`[ActivityMonitor] ${this.name} ${reason}，重启 worker 等待下一轮扫描`);
    this.stop();
  }
}

/** The first matching message; undefined if the process exits or fails first, or on timeout. */
function messageOf(
  worker: ChildProcess,
  limit: number,
  wanted: (message: WorkerMessage) => boolean,
): Promise<WorkerMessage | undefined> {
  return new Promise((resolve) => {
    const settle = (message?: WorkerMessage) => {
      clearTimeout(timer);
      // The worker outlives many requests, so listeners left behind would pile up on it.
      worker.off('message', hear).off('exit', end).off('error', end);
      resolve(message);
    };
    const hear = (message: unknown) => {
      if (wanted(message as WorkerMessage)) settle(message as WorkerMessage);
    };
    // Drops the exit code or error that the event passes, which would otherwise be taken for the
    // message.
    const end = () => settle();
    const timer = setTimeout(end, limit);
    worker.on('message', hear).on('exit', end).on('error', end);
  });
}
