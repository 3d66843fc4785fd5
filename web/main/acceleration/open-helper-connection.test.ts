import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { connect } from 'node:net';
import { expect, test, vi } from 'vitest';
import { encodeHelperFrame, HELPER_MAX_FRAME_BYTES, pipeAddress } from '../../../helper/protocol.ts';
import { openHelperConnection } from './open-helper-connection.ts';

test('the helper pipe accepts only the process that returns the nonce, and none after it', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  let address = '';
  const silent = { closed: undefined as unknown };
  const { connected } = openHelperConnection(async ({ pipeName, nonce }) => {
    address = pipeAddress(pipeName);
    const hello = (secret: string) =>
      encodeHelperFrame({ type: 'hello', version: 1, nonce: secret, helperPid: process.pid });
    silent.closed = once(connect(address).resume(), 'close');
    const event = encodeHelperFrame({ type: 'event', event: 'status', data: 'idle' });
    for (const wrong of [hello('0'.repeat(64)), event, 'nonsense\n', 'x'.repeat(HELPER_MAX_FRAME_BYTES + 1)]) {
      const stranger = connect(address).resume();
      stranger.on('error', () => {}); // refused while it still writes
      stranger.write(wrong);
      await once(stranger, 'close');
    }
    connect(address).write(hello(nonce) + event);
  });
  const { frames, socket } = await connected;
  expect(frames).toEqual([{ type: 'event', event: 'status', data: 'idle' }]);
  expect(warn.mock.calls.map(([, reason]) => reason)).toEqual([
    'Helper 握手认证失败',
    'Helper 握手认证失败',
    expect.stringContaining('JSON'),
    'Helper IPC 帧超过大小限制',
  ]);
  await silent.closed;
  expect(existsSync(address)).toBe(false);
  socket.destroy();
});
