/** The accelerator screen's requests. Starts and stops queue behind them, so each has a timeout. */
import { withTimeOut } from '../kit/flow.ts';
import { asText, isRecord, recordsOf, textOf } from '../kit/record.ts';
import type { AcceleratorRemain, AcceleratorServer } from '../service/accelerator.ts';
import { answerOf } from '../service/client.ts';
import { toCompanionApiError } from '../service/companion/companion.ts';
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

/** The name under which the service knows the region's game. */
export const gameOf = ({ game_en, game_name }: AcceleratorServer): string => game_en || game_name;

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
  async start(region: AcceleratorServer): Promise<{ token: string; sessionId: string }> {
    const body = { server_id: region.id, game: gameOf(region) };
    const answer = await inTime((signal) => postApiAcceleratorStart({ body, signal }));
    const { code, data, msg, message } = Object(answer.data);
    const [token, sessionId] = [textOf(data?.token), textOf(data?.session_id)];
    if (token && sessionId) return { token, sessionId };
    const text = asText(msg) ?? asText(message) ?? '后端未返回有效的加速凭证';
    // Without a code it doesn't count as refused: a session without a token was opened all the same.
    throw toCompanionApiError({ message: text, code: sessionId ? undefined : code }, text);
  },

  /** Also while the page unloads. */
  async settle(session_id: string): Promise<void> {
    await inTime((signal) => answerOf(postApiAcceleratorStop({ body: { session_id }, signal, keepalive: true })));
  },
};

export type AcceleratorService = typeof acceleratorService;
