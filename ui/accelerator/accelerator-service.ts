/** The accelerator screen's requests. Starts and stops queue behind them, so each has a timeout. */
import { withTimeOut } from '../kit/flow.ts';
import { asText, isRecord, recordsOf, textOf } from '../kit/record.ts';
import type { AcceleratorRemain, AcceleratorServer } from '../service/accelerator.ts';
import { answerOf } from '../service/client.ts';
import {
  getApiAcceleratorGames,
  getApiAcceleratorRemain,
  getApiAcceleratorServers,
  getApiAcceleratorToken,
  postApiAcceleratorStart,
  postApiAcceleratorStop,
} from '../service/operations/accelerator.ts';

const TIME_OUT_MS = 10_000;
const inTime = <T>(request: (signal: AbortSignal) => Promise<T>) => withTimeOut(TIME_OUT_MS, request);

export const acceleratorService = {
  games: async () => recordsOf(await inTime((signal) => answerOf(getApiAcceleratorGames({ signal })))),

  servers: async (game_id: number) =>
    recordsOf(await inTime((signal) => answerOf(getApiAcceleratorServers({ query: { game_id }, signal })))),

  /** Undefined after any failure: no caller depends on this response alone. */
  async remain(): Promise<AcceleratorRemain | undefined> {
    const remain = await inTime((signal) => answerOf(getApiAcceleratorRemain({ signal }))).catch(() => undefined);
    return isRecord(remain) ? remain : undefined;
  },

  token: async () => textOf((await inTime((signal) => answerOf(getApiAcceleratorToken({ signal }))))?.token),

  /** A response without a grant throws with the message in its envelope. */
  async start({ id, game_en, game_name }: AcceleratorServer): Promise<{ token: string; sessionId: string }> {
    const body = { server_id: id, game: game_en || game_name };
    const answer = await inTime((signal) => postApiAcceleratorStart({ body, signal }));
    const { data, msg, message } = Object(answer.data);
    const [token, sessionId] = [textOf(data?.token), textOf(data?.session_id)];
    if (!token || !sessionId) throw new Error(asText(msg) ?? asText(message) ?? '后端未返回有效的加速凭证');
    return { token, sessionId };
  },

  async settle(session_id: string): Promise<void> {
    await inTime((signal) => answerOf(postApiAcceleratorStop({ body: { session_id }, signal })));
  },
};

export type AcceleratorService = typeof acceleratorService;
