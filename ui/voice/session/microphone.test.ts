/*
 * Drives a real Microphone, Connection, Speaking and VoiceStore against an in-memory SDK and a
 * fake clock, to check that a closed microphone can't be heard and an open one can. Each room
 * holds its own clock, simulated audio state and call log, so courses of moves can run side by
 * side. The first test tries many sequences at several paces and looks at the resulting audio. The
 * others pin down the exact SDK calls, or replace one SDK method to make it slow or failing.
 */
import { expect, test } from 'vitest';
import { fakeClock } from '../../kit/fake-clock.ts';
import { sleep } from '../../kit/flow.ts';
import type { RoomAdapter } from '../rtc/adapter.ts';
import { Connection } from './connection.ts';
import { Microphone } from './microphone.ts';
import { Speaking } from './speaking.ts';
import { VoiceStore } from './state.ts';

const BEGINNINGS = ['share', 'music', 'warm up'] as const;
const MOVES = [...BEGINNINGS, 'silence', 'denoise', 'no denoise', 'open', 'close', 'device'] as const;
type Move = (typeof MOVES)[number];

const andThen = (courses: Move[][]) => courses.flatMap((course) => MOVES.map((move) => [...course, move]));
/**
 * Three beginnings, each extended three times by all nine moves: 3 × 9 × 9 × 9 = 2187 courses of
 * four moves.
 */
const courses = andThen(andThen(andThen(BEGINNINGS.map((move) => [move]))));

/** A microphone on an SDK that, like the real one, loses the mute when it captures again while it mixes in a sound. */
function inRoom() {
  const clock = fakeClock();
  const mixed = new Set<string>();
  const local = { capturing: false, muted: false, enabled: false, volume: 0 };
  let overheard = false;
  const calls: string[] = [];
  const change = (now: Partial<typeof local>) => {
    Object.assign(local, now);
    // Latches, so even a brief leak in the middle of a course counts. `muted` is what was last
    // asked for, `enabled` what the SDK really does; they differ after a recapture.
    overheard ||= local.capturing && local.muted && local.enabled && local.volume > 0;
  };
  const captureAgain = async () => change({ enabled: !local.muted || mixed.size > 0 });
  const rtc = {
    async startMutedBgmCarrier(_device: string, _quality: number, volume: number) {
      calls.push(`start at ${volume}`);
      change({ capturing: true, muted: true, enabled: false, volume });
    },
    async stopMic() {
      calls.push('stop');
      change({ capturing: false });
    },
    async setMicrophoneMuted(muted: boolean) {
      calls.push(muted ? 'mute' : 'speak');
      change({ muted, enabled: !muted });
    },
    async setLocalAudioVolume(volume: number) {
      calls.push(`volume ${volume}`);
      // The old volume holds for 200 ms after the call, so code that doesn't wait for this promise
      // acts while the earlier volume still applies.
      await sleep(200, { clock });
      change({ volume });
    },
    updateMicDevice: captureAgain,
    startAIDenoiser: captureAgain,
    stopAIDenoiser: captureAgain,
  } as unknown as RoomAdapter;

  const state = new VoiceStore();
  const connection = new Connection(clock);
  connection.credentials = { sdkAppId: 1, userId: '7', userSig: 's' };
  const choices = { micDevice: '', audioQuality: 64 };
  const speaking = new Speaking(clock, () => {});
  const notices = { toast() {}, playSound() {} };
  const microphone = new Microphone({ rtc, state, speaking, notices, devices: undefined, connection, choices });
  const want = (micWanted: boolean) => {
    state.patch({ micWanted });
    return microphone.follow();
  };
  let silences = 0;
  const mix = async (sound: string, admitted: Promise<void>) => {
    // If a 'silence' arrives while admission is pending, the count has moved on and the sound is
    // not mixed in after it was already ended.
    const before = silences;
    await admitted;
    if (silences === before) mixed.add(sound);
  };

  const moves: Record<Move, () => unknown> = {
    share: () => mix('share', microphone.admitSharedSound()),
    music: () => mix('music', microphone.requireCarrier()),
    silence() {
      silences += 1;
      mixed.clear();
      microphone.dismissSharedSound();
      void microphone.releaseCarrierIfIdle();
    },
    // Only sets the wish; the denoiser starts with the next 'open' or 'warm up'.
    denoise: () => state.patch({ aiDenoiseOn: true }),
    'no denoise'() {
      state.patch({ aiDenoiseOn: false });
      void microphone.denoiser.stop();
    },
    'warm up': () => microphone.prepare(),
    open: () => want(true),
    close: () => want(false),
    device: () => {
      // A longer name each time, because a device equal to the current one is skipped.
      choices.micDevice += 'x';
      return microphone.changeDevice();
    },
  };
  return { clock, state, moves, calls, rtc, local, captureAgain, wasOverheard: () => overheard };
}

test.each([0, 50, 500])('a closed microphone is never heard, whatever happens every %i ms', async (pace) => {
  const faults = courses.map(async (course) => {
    const room = inRoom();
    for (const move of course) {
      // Not awaited, so at 0 or 50 ms the next move arrives while a 200 ms volume change is still
      // under way.
      void room.moves[move]();
      await room.clock.pass(pace);
    }
    if (room.state.get().micWanted) void room.moves.close();
    await room.clock.pass(1000);
    // With a sound still mixed in, this enables the closed microphone, so only volume 0 keeps it
    // quiet.
    await room.captureAgain(); // it was unplugged
    if (room.wasOverheard()) return [`${course}: is heard`];
    void room.moves.open();
    await room.clock.pass(1000);
    return room.local.enabled && room.local.volume === 100 ? [] : [`${course}: stays silent`];
  });
  expect((await Promise.all(faults)).flat()).toEqual([]);
});

test.each<[string, Move[], string[]]>([
  ['a share alone uses no microphone', ['share'], []],
  ['music leaves a warm microphone in use', ['warm up', 'music', 'silence'], ['volume 0']],
  [
    'a share’s end lets the volume alone again',
    ['warm up', 'share', 'silence', 'open', 'close'],
    ['volume 0', 'mute', 'volume 100', 'speak', 'mute'],
  ],
])('%s', async (_, course, calls) => {
  const room = inRoom();
  for (const move of course) {
    void room.moves[move]();
    await room.clock.pass(500);
  }
  // The start at 100 comes from 'warm up'; a start at any other volume would still show up here.
  expect(room.calls.filter((call) => call !== 'start at 100')).toEqual(calls);
});

test('a microphone that can’t be muted is stopped', async () => {
  const room = inRoom();
  // Can be awaited without passing time: the carrier starts at 100, so the slow volume call is
  // skipped.
  await room.moves.open();
  room.rtc.setMicrophoneMuted = () => Promise.reject(new Error('broken'));
  await room.moves.close();
  expect([room.local.capturing, room.state.get().micOn]).toEqual([false, false]);
});

test('a microphone that is closed again while noise reduction starts stays at volume 0', async () => {
  const room = inRoom();
  await room.moves.share();
  room.moves.denoise();
  room.rtc.startAIDenoiser = () => sleep(1000, { clock: room.clock });
  void room.moves.open();
  // Halfway through the 1000 ms start: the pending open finds `micWanted` false afterwards and
  // returns before it restores the volume or unmutes.
  await room.clock.pass(500);
  void room.moves.close();
  await room.clock.pass(2000);
  expect(room.calls).toEqual(['start at 0']);
});

test('an opening microphone takes the volume that was chosen meanwhile', async () => {
  const room = inRoom();
  room.rtc.setMicrophoneMuted = () => sleep(100, { clock: room.clock });
  void room.moves.open();
  await room.clock.pass(50);
  // The unmute ends at 100 ms, and the volume call made after it takes until 300 ms, well within
  // the 550 ms that pass.
  room.state.patch({ micVolume: 30 });
  await room.clock.pass(500);
  expect(room.local.volume).toBe(30);
});
