/*
 * Checks how the service's configuration and the callback page's messages are read. Plain objects
 * with an origin and data replace real message events, so neither a DOM nor the WeChat script is
 * needed.
 */
import { describe, expect, test } from 'vitest';
import { readWeChatCallback, readWeChatConfig } from './wechat.ts';

const config = { appid: 'wx', redirect_uri: 'https://zovo.test/wechat/callback', state: 's1' };

describe('WeChat login', () => {
  test('reads the configuration with or without an envelope, and rejects an incomplete one', () => {
    // toBe compares identity: the record is returned as it is, not copied.
    expect(readWeChatConfig(config)).toBe(config);
    expect(readWeChatConfig({ code: 0, data: config })).toBe(config);
    expect(readWeChatConfig({ code: 0, data: { ...config, state: '' } })).toBeUndefined();
  });

  const source = 'zovo-wechat-callback';
  const result = { bound: true };

  // Origin and source are checked before the state, so a foreign message is ignored, while a
  // matching one with the state "old" instead of "s1" gives an error to show. The fourth row has
  // neither a record as its data nor a text as its error, which leaves nothing to report.
  test.each([
    ['https://zovo.test', { source, state: 's1', data: result }, { result }],
    ['https://zovo.test', { source, state: 's1', error: '已取消' }, { error: '已取消' }],
    ['https://zovo.test', { source, state: 'old', data: result }, { error: '授权状态无效，请重新获取' }],
    ['https://zovo.test', { source, state: 's1', data: 'text', error: '' }, undefined],
    ['https://zovo.test', { state: 's1', data: result }, undefined],
    ['https://zovo.test', null, undefined],
    ['https://elsewhere.test', { source, state: 's1', data: result }, undefined],
  ])('a message from %s with %j gives %j', (origin, data, expected) => {
    expect(readWeChatCallback({ origin, data }, config)).toEqual(expected);
  });
});
