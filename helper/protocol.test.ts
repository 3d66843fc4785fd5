import { describe, expect, test } from 'vitest';
import {
  encodeHelperFrame,
  HELPER_MAX_FRAME_BYTES,
  HelperFrameDecoder,
  parseHelperMessage,
  validateHelperRequest,
} from './protocol.ts';

const nonce = 'a1'.repeat(32);
const id = 'c0ffee';
const request = (action: string, payload: unknown = {}, more = {}) => ({
  type: 'request',
  id,
  action,
  payload,
  ...more,
});

describe('frames', () => {
  const decode = (...chunks: (Buffer | string)[]) => {
    const decoder = new HelperFrameDecoder();
    return chunks.map((chunk) => decoder.push(Buffer.from(chunk)));
  };

  test('are decoded whole and in order, however the bytes are split', () => {
    const bytes = Buffer.from('{"a":"上海"}\r\n\n{"b":2}\n[');
    for (let cut = 0; cut <= bytes.length; cut += 1) {
      expect(decode(bytes.subarray(0, cut), bytes.subarray(cut)).flat()).toEqual([{ a: '上海' }, { b: 2 }]);
    }
  });

  test('are rejected above the size limit, with or without a newline', () => {
    const largest = JSON.stringify('x'.repeat(HELPER_MAX_FRAME_BYTES - 2));
    expect(decode(`${largest}\n`)[0]).toHaveLength(1);
    expect(() => decode(`${largest} \n`)).toThrow('Helper IPC 帧超过大小限制');
    expect(() => decode(largest, ' ')).toThrow('Helper IPC 帧超过大小限制');
    const data = { text: '界'.repeat(HELPER_MAX_FRAME_BYTES / 3) };
    expect(() => encodeHelperFrame({ type: 'response', id, ok: true, data })).toThrow('Helper IPC 帧超过大小限制');
  });
});

describe('message validation', () => {
  test.each([
    [request('init', {}, { extra: 1 }), '无效的 Helper 请求结构'],
    [request('init', {}, { id: '' }), '无效的 Helper 请求结构'],
    [request('init', {}, { id: 'x'.repeat(129) }), '无效的 Helper 请求结构'],
    [request('init', []), '无效的 Helper 请求结构'],
    [request('toString'), '不支持的 Helper 操作'],
    [request('stop', { force: true }), '无效的 Helper 请求参数'],
    [request('setUser', { token: '' }), '无效的加速器凭证'],
    [request('setUser', { token: 'x'.repeat(8193) }), '无效的加速器凭证'],
    [request('getNodes', { serverId: 1.5, more: false }), '无效的节点查询参数'],
    [request('getNodes', { serverId: 1 }), '无效的节点查询参数'],
    [request('start', { serverId: 1, nodeId: -1 }), '无效的加速参数'],
    [request('start', { serverId: 1, nodeId: 0, path: 'C:\\' }), '无效的加速参数'],
    [request('start', { serverId: 1, nodeId: 0, guid: null }), '无效的加速记录标识'],
    [request('start', { serverId: 1, nodeId: 0, guid: 'x'.repeat(257), mode: 9 }), '无效的加速记录标识'],
    [request('start', { serverId: 1, nodeId: 0, mode: 4 }), '无效的加速模式'],
  ])('rejects the request %j', (value, message) => {
    expect(() => validateHelperRequest(value)).toThrow(message);
  });

  test.each([
    [[], '无效的 Helper 消息'],
    [{ type: 'request' }, '未知的 Helper 消息类型'],
    [{ type: 'hello', version: '1', nonce, helperPid: 1 }, '无效的 Helper 握手'],
    [{ type: 'hello', version: 1, nonce: nonce.toUpperCase(), helperPid: 1 }, '无效的 Helper 握手'],
    [{ type: 'response', id, ok: 'true' }, '无效的 Helper 响应'],
    [{ type: 'event', event: 'constructor' }, '无效的 Helper 事件'],
  ])('rejects the message %j', (value, message) => {
    expect(() => parseHelperMessage(value)).toThrow(message);
  });

  test('10,000 corrupted frames are each either valid or rejected', () => {
    let seed = 20_241;
    const random = (below: number) => {
      seed = (seed * 48_271) % 2_147_483_647;
      return seed % below;
    };
    const pick = <T>(list: T[]) => list[random(list.length)] as T;
    const values = [null, true, -1, 0, 1, 2.5, 1e300, '', 'x', [], {}, { token: 'x' }, 'dispose', 'x'.repeat(9000)];
    const names = [
      'type',
      'id',
      'action',
      'payload',
      'token',
      'serverId',
      'nodeId',
      'guid',
      'mode',
      'more',
      '__proto__',
    ];
    const requests = [
      request('init'),
      request('setUser', { token: 't' }),
      request('getNodes', { serverId: 7, more: true }),
      request('start', { serverId: 7, nodeId: 0, guid: '', mode: 3 }),
      { type: 'hello', version: 1, nonce, helperPid: 7, payload: {} },
      { type: 'event', event: 'status', data: 'idle', payload: {} },
    ];
    const text = String.raw`"(?:[^"\\]|\\.)+"`;
    const validRequest = new RegExp(
      String.raw`^\{"type":"request","id":${text},"action":(?:` +
        String.raw`"(?:init|stop|getStatus|dispose)","payload":\{\}|` +
        String.raw`"setUser","payload":\{"token":${text}\}|` +
        String.raw`"getNodes","payload":\{"serverId":[1-9]\d*,"more":(?:true|false)\}|` +
        String.raw`"start","payload":\{"serverId":[1-9]\d*,"nodeId":\d+(?:,"guid":(?:""|${text}))?(?:,"mode":[123])?\})\}$`,
    );
    const validMessage = /^\{.*"type":"(?:hello|event)"/;
    const refusal = /^(?:无效的 Helper |不支持的 Helper 操作$|未知的 Helper 消息类型$|无效的加速|无效的节点查询参数$)/;
    const attempt = (work: () => string) => {
      try {
        return work();
      } catch (error) {
        return (error as Error).message;
      }
    };
    const counts = { valid: 0, refused: 0, unreadable: 0 };

    for (let round = 0; round < 10_000; round += 1) {
      const value: Record<string, unknown> = structuredClone(pick(requests));
      const changed = pick([value, value.payload as Record<string, unknown>]);
      if (random(2)) delete changed[pick(names)];
      else Object.defineProperty(changed, pick(names), { value: pick(values), enumerable: true, configurable: true });
      const bytes = Buffer.from(`${JSON.stringify(value)}\n`);
      for (let hits = pick([0, 0, 0, 1, 3]); hits > 0; hits -= 1) bytes[random(bytes.length)] = random(256);
      try {
        for (const frame of new HelperFrameDecoder().push(bytes)) {
          for (const [read, valid] of [
            [validateHelperRequest, validRequest],
            [parseHelperMessage, validMessage],
          ] as const) {
            const outcome = attempt(() => JSON.stringify(read(frame)));
            if (valid.test(outcome)) counts.valid += 1;
            else if (refusal.test(outcome)) counts.refused += 1;
            else expect.unreachable(outcome);
          }
        }
      } catch (error) {
        if (!(error instanceof SyntaxError)) throw error;
        counts.unreadable += 1;
      }
    }
    expect(Math.min(...Object.values(counts))).toBeGreaterThan(500);
  });
});
