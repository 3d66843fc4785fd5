/*
 * Tests the host-mode stage against an in-memory voice store and a real query cache. `setUp`
 * starts a stage for one user, after which the tests change the voice state with `patch`, deliver
 * control messages with `hear`, or request seats. They then check the microphone state and the
 * notices shown. The fake engine writes its changes back to the store, so each mute or unmute
 * triggers the stage's own subscription again, as it would in use.
 */
import { QueryClient } from '@tanstack/react-query';
import { describe, expect, it, vi } from 'vitest';
import { sleep } from '../../kit/flow.ts';
import { createStore } from '../../kit/store.ts';
import { type IMMessage, TYPES } from '../../messaging/session/sdk.ts';
import { initialVoiceState, type VoiceContextValue } from '../../voice/voice.ts';
import { createChannelStage } from './channel-stage.ts';

/**
 * The ids are numbers, while the stage's user id is the string "7", so these tests also cover the
 * conversion between them.
 */
const host = (...mic_seat_user_ids: number[]) => ({ mode: 'host', mic_seat_user_ids });

/** User 7 in channel "c", with an engine that opens the microphone as the real one does. */
async function setUp(stored: object, state: Partial<VoiceContextValue> = {}) {
  const voice = createStore({ ...initialVoiceState, connected: true, channelId: 'c', ...state } as VoiceContextValue);
  const patch = (change: Partial<VoiceContextValue>) => voice.set((now) => ({ ...now, ...change }));
  patch({
    async forceMute(muted) {
      // Unmuting opens the microphone only in voice-activity mode. The result tells whether the
      // requested state was reached: in push-to-talk, `forceMute(false)` leaves `micOn` false and
      // returns false.
      if (muted || voice.get().voiceMode === 'voice-activity') patch({ micOn: !muted });
      return voice.get().micOn !== muted;
    },
    forceDeaf: async (deafened) => patch({ speakerOn: !deafened }),
    setServerMuted: (serverMuted) => patch({ serverMuted }),
    renewPresence: vi.fn(),
  });
  const notices: string[] = [];
  const deps = {
    voice,
    cache: new QueryClient(),
    readStage: vi.fn(async () => stored),
    requestSeat: vi.fn(async (onSeat: boolean) => (onSeat ? host(7) : host())),
    showNotice: (text: string) => void notices.push(text),
  };
  // Each call builds a new stage over the same voice store and cache, like a view that is closed
  // and opened again.
  const open = () => createChannelStage({ guildId: 'g', channelId: 'c', userId: '7' }, deps);
  const stage = open();
  const stop = stage.start();
  // Lets the first fetch of the stage finish, so that tests begin with `stored` in the cache.
  await sleep(0);
  const hear = (type: string, data: object, from = 'administrator') => {
    const payload = { data: JSON.stringify({ msg_type: `voice.${type}`, data }) };
    stage.applyVoiceStageMessages([{ type: TYPES.MSG_CUSTOM, from, payload } as IMMessage]);
  };
  return { ...deps, stage, open, stop, patch, hear, notices };
}

// The first case names no guild or channel and still applies, while one naming a different guild
// or channel is ignored. Having a seat without requesting it doesn't open the microphone. A
// `server_mute` without `muted` counts as lifting the mute.
describe('control messages', () => {
  it.each([
    ['stage_state', host(8), true, { micOn: false }],
    ['stage_state', { ...host(), guild_id: 'g', channel_id: 'other' }, true, { micOn: true }],
    ['stage_state', { ...host(), guild_id: 'other' }, true, { micOn: true }],
    ['stage_state', host(7), false, { micOn: false }],
    ['server_mute', { user_id: 7, muted: true }, true, { micOn: false, serverMuted: true }],
    ['server_mute', { user_id: 8, muted: true }, true, { micOn: true, serverMuted: false }],
    ['server_mute', { user_id: '7' }, false, { micOn: true }],
    ['server_deaf', { user_id: 7, deafened: true }, true, { speakerOn: false }],
    ['server_deaf', { user_id: 8, deafened: true }, true, { speakerOn: true }],
  ])('%s %j with the microphone on: %s', async (type, data, micOn, expected) => {
    const { voice, hear, notices } = await setUp({}, { micOn });
    hear(type, data);
    expect(voice.get()).toMatchObject(expected);
    expect(notices).toEqual([]);
  });

  it('keeps the user’s own mute when a manager lifts a server mute', async () => {
    const { voice, hear } = await setUp({}, { manualMute: true });
    // The second message clears `serverMuted` but skips the unmute, because `manualMute` is set.
    for (const muted of [true, false]) hear('server_mute', { user_id: 7, muted });
    expect(voice.get()).toMatchObject({ micOn: false, serverMuted: false });
  });

  it('ignores a server unmute sent by an ordinary member', async () => {
    const { voice, hear } = await setUp({});
    // The same message from the default sender would turn the microphone on.
    hear('server_mute', { user_id: 7, muted: false }, '8');
    expect(voice.get().micOn).toBe(false);
  });
});

describe('mic seats', () => {
  it('mutes a user without a seat, however the microphone was turned on', async () => {
    const { voice, patch, hear } = await setUp(host(8), { micOn: true });
    expect(voice.get().micOn).toBe(false);
    // Turning the microphone on changes the inputs of the rules, so they run again and mute it
    // before the next line.
    patch({ micOn: true });
    expect(voice.get().micOn).toBe(false);
    hear('server_mute', { user_id: 7, muted: false });
    expect(voice.get().micOn).toBe(false);
  });

  it.each([
    [{}, true, '已上麦，麦克风已开启'],
    [{ voiceMode: 'push-to-talk' }, false, '已上麦，请手动打开麦克风'],
    [{ channelId: 'other' }, false, '请先加入语音频道'],
  ] as const)('takes a seat with %j', async (state, micOn, notice) => {
    const { stage, voice, notices } = await setUp(host(), state);
    await stage.takeMicSeat();
    // The notice comes only after the unmute has been awaited, which may be later than
    // `takeMicSeat` resolving.
    await sleep(0);
    expect([voice.get().micOn, notices]).toEqual([micOn, [notice]]);
  });

  it('drops a rejected seat request, so that a later seat does not unmute', async () => {
    const { stage, voice, requestSeat, hear, notices } = await setUp(host());
    // The notice expected below is the fallback text, not this error's message.
    requestSeat.mockRejectedValueOnce(new TypeError('Failed to fetch'));
    await stage.takeMicSeat();
    hear('stage_state', host(7));
    expect([voice.get().micOn, notices]).toEqual([false, ['上麦失败']]);
  });

  it('drops a seat request when the user leaves the channel', async () => {
    const { stage, voice, patch, requestSeat, readStage } = await setUp(host());
    // The request succeeds but grants no seat yet, so it stays pending until the user leaves.
    requestSeat.mockResolvedValueOnce(host());
    await stage.takeMicSeat();
    // The refetch on rejoining finds a seat. Had the old request survived, it would now open the
    // microphone.
    readStage.mockResolvedValue(host(7));
    patch({ connected: false });
    patch({ connected: true });
    await expect.poll(() => stage.get().seats.has('7')).toBe(true);
    // Gives a wrongly kept request time to act before the check.
    await sleep(0);
    expect(voice.get().micOn).toBe(false);
  });

  it('keeps a speaker unmuted when the view reopens, and mutes when the seat is lost', async () => {
    const { stage, voice, open, stop, notices } = await setUp(host());
    await stage.takeMicSeat();
    stop();
    // The new stage finds the seat in the shared cache at once, so its first run of the rules
    // doesn't mute the speaker. Each start while connected renews the presence, hence two calls.
    const again = open();
    again.start();
    expect(voice.get().micOn).toBe(true);
    expect(voice.get().renewPresence).toHaveBeenCalledTimes(2);
    await again.leaveMicSeat();
    expect([voice.get().micOn, notices.at(-1)]).toEqual([false, '已下麦']);
  });

  it('refetches the stage on joining, since no updates arrive outside the channel', async () => {
    const { voice, patch, readStage } = await setUp({}, { connected: false });
    readStage.mockResolvedValue(host());
    // Joining triggers the refetch. The cached stage isn't in host mode, so the mute can come only
    // from the newly fetched one.
    patch({ connected: true, micOn: true });
    await expect.poll(() => voice.get().micOn).toBe(false);
  });

  it('cancels a microphone that is still opening for a user without a seat', async () => {
    const { patch } = await setUp(host(8));
    const forceMute = vi.fn(async () => true);
    patch({ forceMute, micWanted: true });
    // This `forceMute` leaves the state unchanged, so the single call also shows that the rules
    // don't repeat for the same inputs.
    expect(forceMute.mock.calls).toEqual([[true]]);
  });

  it('leaves the microphone alone while the user talks in another channel', async () => {
    const { stage, voice } = await setUp(host(8), { channelId: 'other', micOn: true });
    // The seat is still given up, but the mute that normally follows is skipped because the user
    // is connected elsewhere.
    await stage.leaveMicSeat();
    expect(voice.get()).toMatchObject({ micOn: true, serverMuted: false });
  });
});
