// The messages between the main process and its detection workers.

export interface WorkerDetectRequest {
  type: 'detect';
  requestId: number;
  /** For the process worker; in lower case. */
  processNames?: string[];
}
export type WorkerMessage =
  | { type: 'ready' }
  | { type: 'result'; requestId: number; data?: unknown }
  | { type: 'error'; requestId: number; message: string };

/** A worker's main loop: responds to each request with the result of `detect`. */
export function answerRequests(detect: (request: WorkerDetectRequest) => Promise<unknown>): void {
  const say = (message: WorkerMessage) => process.send?.(message);
  process.on('message', async (message: WorkerDetectRequest | 'exit') => {
    if (message === 'exit') process.exit();
    const { requestId } = message;
    try {
      say({ type: 'result', requestId, data: await detect(message) });
    } catch (error) {
      say({ type: 'error', requestId, message: String(error) });
    }
  });
  say({ type: 'ready' });
}
