// @vitest-environment happy-dom
import type { TRTC } from 'trtc-sdk-v5';
import { expect, test, vi } from 'vitest';
import { RoomAdapter } from './adapter.ts';

/**
 * The fake SDK reaches the adapter through its loader. `createTRTC` itself calls `on` and
 * `enableAudioVolumeEvaluation`, so a client needs both besides the methods under test.
 */
const adapterOf = (client: object) =>
  new RoomAdapter(async () => ({ EVENT: {}, setLogLevel() {}, create: () => client }) as unknown as typeof TRTC);

test('the adapter disables the SDK’s autoplay dialog on entry, and discards a snapshot without a frame', async () => {
  const client = { on() {}, enableAudioVolumeEvaluation() {}, enterRoom: vi.fn(), getVideoSnapshot: () => 'data:,' };
  const rtc = adapterOf(client);
  await rtc.createTRTC({});
  await rtc.enterRoom({ sdkAppId: 1, userId: '7', userSig: 's', roomId: 5 });
  expect(client.enterRoom).toHaveBeenCalledWith(expect.objectContaining({ enableAutoPlayDialog: false }));
  expect(rtc.getVideoSnapshot({ userId: '8', streamType: 'sub' })).toBe('');
});

test('a muted microphone stays disabled when the SDK sends its track in place of the mix', async () => {
  const track = { enabled: true };
  // Enables the track on each send, as the SDK does, which would make a muted microphone audible.
  const audio = { setOutputMediaStreamTrack: () => Object.assign(track, { enabled: true }) };
  const client = {
    on() {},
    enableAudioVolumeEvaluation() {},
    startLocalAudio: async () => {},
    // Looks the method up on `audio` at call time, so it meets the wrapper that
    // `startMutedBgmCarrier` installs.
    updateLocalAudio: async () => audio.setOutputMediaStreamTrack(),
    getAudioTrack: () => track,
    room: { capturedLocalMainAudioTrack: audio },
  };
  const rtc = adapterOf(client);
  await rtc.createTRTC({});
  await rtc.startMutedBgmCarrier();
  const enabled = [track.enabled];
  audio.setOutputMediaStreamTrack();
  enabled.push(track.enabled);
  for (const muted of [false, true]) {
    await rtc.setMicrophoneMuted(muted);
    enabled.push(track.enabled);
  }
  // In order: after the muted start, after the SDK sends the track again, after unmuting, and
  // after muting.
  expect(enabled).toEqual([false, false, true, false]);
});
