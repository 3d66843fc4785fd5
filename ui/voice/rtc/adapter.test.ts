// @vitest-environment happy-dom
import type { TRTC } from 'trtc-sdk-v5';
import { expect, test, vi } from 'vitest';
import { RoomAdapter } from './adapter.ts';

test('the adapter disables the SDK’s autoplay dialog on entry, and discards a snapshot without a frame', async () => {
  const client = { on() {}, enableAudioVolumeEvaluation() {}, enterRoom: vi.fn(), getVideoSnapshot: () => 'data:,' };
  const rtc = new RoomAdapter(
    async () => ({ EVENT: {}, setLogLevel() {}, create: () => client }) as unknown as typeof TRTC,
  );
  await rtc.createTRTC({});
  await rtc.enterRoom({ sdkAppId: 1, userId: '7', userSig: 's', roomId: 5 });
  expect(client.enterRoom).toHaveBeenCalledWith(expect.objectContaining({ enableAutoPlayDialog: false }));
  expect(rtc.getVideoSnapshot({ userId: '8', streamType: 'sub' })).toBe('');
});
