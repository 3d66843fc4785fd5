// The pipe protocol between the main process and the elevated acceleration process: one JSON text per line.
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type {
  AcceleratorRuntimeStatus,
  AcceleratorStopResult,
  AccResult,
  NodeListResult,
  ProbeData,
} from '../bridge/payloads.ts';

/**
 * parseHelperMessage accepts a hello only if it carries exactly this number, so two builds with
 * different numbers part at the handshake instead of misreading each other's later frames.
 */
export const HELPER_PROTOCOL_VERSION = 1;
/** Bytes of UTF-8 without the newline. */
export const HELPER_MAX_FRAME_BYTES = 1024 * 1024;

type Nothing = Record<string, never>;

/** The requests that the acceleration process accepts, with their responses. */
export interface HelperActions {
  init: { payload: Nothing; data: boolean };
  setUser: { payload: { token: string }; data: AccResult };
  getNodes: { payload: { serverId: number; more: boolean }; data: NodeListResult | AccResult };
  /** The outcome follows as a result event. */
  start: { payload: { serverId: number; nodeId: number; guid?: string; mode?: number }; data: null };
  stop: { payload: Nothing; data: AcceleratorStopResult };
  getStatus: { payload: Nothing; data: AcceleratorRuntimeStatus };
  dispose: { payload: Nothing; data: null };
}
export type HelperAction = keyof HelperActions;

export interface HelperHello {
  type: 'hello';
  version: typeof HELPER_PROTOCOL_VERSION;
  nonce: string;
  helperPid: number;
}
/**
 * Mapping over the actions and indexing the result gives a union with one member per action, so a
 * test of `action` also narrows `payload`.
 */
export type HelperRequest = {
  [Action in HelperAction]: { type: 'request'; id: string; action: Action; payload: HelperActions[Action]['payload'] };
}[HelperAction];
export interface HelperResponse {
  type: 'response';
  id: string;
  ok: boolean;
  /**
   * parseHelperMessage leaves this unchecked, so the receiver has to narrow it to the data type of
   * the action it asked for.
   */
  data?: unknown;
  error?: string;
}
export type HelperEvent =
  | { type: 'event'; event: 'result'; data: AccResult }
  | { type: 'event'; event: 'probe'; data: ProbeData }
  | { type: 'event'; event: 'status'; data: AcceleratorRuntimeStatus };
export type HelperMessage = HelperHello | HelperResponse | HelperEvent;

/** Listeners for the result of a start or a forced stop, for each probe, and for each status change. */
export type AccelerationListeners = [
  onResult: (result: AccResult) => void,
  onProbe: (probe: ProbeData) => void,
  onStatusChange: (status: AcceleratorRuntimeStatus) => void,
];

const PIPE_PREFIX = '\\\\.\\pipe\\';

/**
 * Checks nothing itself. The result passes isPipeName only for a positive integer pid and a
 * `random` of exactly 24 lowercase hex digits.
 */
export const pipeNameOf = (desktopPid: number, random: string): string =>
  `${PIPE_PREFIX}zovo-acc-helper-${desktopPid}-${random}`;
/**
 * After the prefix no separator can match, so on Unix an accepted name becomes a single folder
 * below the temporary one.
 */
export const isPipeName = (value: unknown): value is string =>
  typeof value === 'string' && /^\\\\\.\\pipe\\zovo-acc-helper-[1-9]\d*-[0-9a-f]{24}$/.test(value);
export const isNonce = (value: unknown): value is string => typeof value === 'string' && /^[0-9a-f]{64}$/.test(value);
/**
 * Number.isSafeInteger converts nothing, so '5' fails just like 0, 1.5 and 2 ** 53.
 */
export const isPositive = (value: unknown): value is number => Number.isSafeInteger(value) && Number(value) > 0;

/** The pipe's address. Systems without named pipes use a Unix socket in its own folder. */
export const pipeAddress = (pipeName: string): string =>
  process.platform === 'win32' ? pipeName : join(tmpdir(), pipeName.slice(PIPE_PREFIX.length), 'pipe');

const tooLarge = () => new Error('Helper IPC 帧超过大小限制');

/**
 * JSON.stringify escapes line breaks inside strings, so the appended newline is the only one in
 * the frame and can mark its end.
 */
export function encodeHelperFrame(message: HelperMessage | HelperRequest): string {
  const text = JSON.stringify(message);
  // Counts bytes because a Chinese character is one unit of `text.length` but three bytes on the
  // pipe.
  if (Buffer.byteLength(text) > HELPER_MAX_FRAME_BYTES) throw tooLarge();
  return `${text}\n`;
}

/** Splits the incoming bytes of one connection into frames. */
export class HelperFrameDecoder {
  /**
   * The bytes after the last complete line. They stay undecoded because a chunk may end in the
   * middle of a character.
   */
  #rest: Buffer = Buffer.alloc(0);

  /**
   * Returns the frames that this chunk completes, in order and possibly none. The chunk
   * `{"a":1}\n{"b"` yields one object and keeps `{"b"` for the next call. A line that is not JSON
   * makes the call throw.
   */
  push(chunk: Buffer): unknown[] {
    const frames: unknown[] = [];
    this.#rest = Buffer.concat([this.#rest, chunk]);
    // The newline of a line of exactly the maximum size sits at index HELPER_MAX_FRAME_BYTES,
    // hence the + 1. A newline further on is not found, so an overlong line leaves the loop and
    // meets the size check below.
    const lineEnd = () => this.#rest.subarray(0, HELPER_MAX_FRAME_BYTES + 1).indexOf('\n');
    for (let end = lineEnd(); end >= 0; end = lineEnd()) {
      const line = this.#rest.subarray(0, end);
      this.#rest = this.#rest.subarray(end + 1);
      if (end > 0) frames.push(JSON.parse(line.toString()));
    }
    if (this.#rest.length > HELPER_MAX_FRAME_BYTES) {
      this.#rest = Buffer.alloc(0);
      throw tooLarge();
    }
    return frames;
  }
}

type Fields = Record<string, unknown>;
const isObject = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isEmpty = (value: object) => Object.keys(value).length === 0;

/**
 * The assertion signature lets TypeScript treat the tested values as narrowed after the call.
 */
function check(holds: boolean, message: string): asserts holds {
  if (!holds) throw new Error(message);
}

/** Validates only those fields of a helper message that control the main process. */
export function parseHelperMessage(value: unknown): HelperMessage {
  check(isObject(value) && typeof value.type === 'string', '无效的 Helper 消息');
  const { type, version, nonce, helperPid, id, ok, error, event } = value;
  if (type === 'hello') {
    check(version === HELPER_PROTOCOL_VERSION && isNonce(nonce) && isPositive(helperPid), '无效的 Helper 握手');
  } else if (type === 'response') {
    const readable = error === undefined || typeof error === 'string';
    check(typeof id === 'string' && typeof ok === 'boolean' && readable, '无效的 Helper 响应');
  } else {
    check(type === 'event', '未知的 Helper 消息类型');
    check(event === 'result' || event === 'probe' || event === 'status', '无效的 Helper 事件');
  }
  // Hands back the same object, unchecked fields included, whereas validateHelperRequest builds a
  // new one.
  return value as unknown as HelperMessage;
}

function nothing(payload: Fields): Nothing {
  check(isEmpty(payload), '无效的 Helper 请求参数');
  return {};
}

/**
 * The mapped type demands a validator for each action, and the keys also serve
 * validateHelperRequest as the list of accepted names.
 */
const payloads: { [Action in HelperAction]: (payload: Fields) => HelperActions[Action]['payload'] } = {
  init: nothing,
  setUser({ token, ...others }) {
    check(isEmpty(others) && typeof token === 'string' && token !== '' && token.length <= 8192, '无效的加速器凭证');
    return { token };
  },
  getNodes({ serverId, more, ...others }) {
    check(isEmpty(others) && isPositive(serverId) && typeof more === 'boolean', '无效的节点查询参数');
    return { serverId, more };
  },
  start({ serverId, nodeId, guid, mode, ...others }) {
    check(isEmpty(others) && isPositive(serverId) && (nodeId === 0 || isPositive(nodeId)), '无效的加速参数');
    check(guid === undefined || (typeof guid === 'string' && guid.length <= 256), '无效的加速记录标识');
    check(mode === undefined || mode === 1 || mode === 2 || mode === 3, '无效的加速模式');
    // Spreading false adds nothing, so an omitted option stays an absent key instead of one that
    // holds undefined.
    return { serverId, nodeId, ...(guid !== undefined && { guid }), ...(mode !== undefined && { mode }) };
  },
  stop: nothing,
  getStatus: nothing,
  dispose: nothing,
};

/** Copies the allowed fields of a received request into a new object; all other fields are dropped. */
export function validateHelperRequest(value: unknown): HelperRequest {
  const malformed = '无效的 Helper 请求结构';
  check(isObject(value), malformed);
  const { type, id, action, payload, ...others } = value;
  // One field beyond the four leaves `others` non-empty, which rejects the whole request.
  check(isEmpty(others) && type === 'request' && typeof id === 'string' && typeof action === 'string', malformed);
  check(id.length >= 1 && id.length <= 128 && isObject(payload), malformed);
  // Must come before the lookup below. Unlike `in`, hasOwn refuses inherited names such as
  // 'toString'.
  check(Object.hasOwn(payloads, action), '不支持的 Helper 操作');
  return { type, id, action, payload: payloads[action as HelperAction](payload) } as HelperRequest;
}
