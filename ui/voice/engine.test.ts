// @vitest-environment happy-dom
import type { TRTC } from 'trtc-sdk-v5';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { fakeClock } from '../kit/fake-clock.ts';
import { sleep } from '../kit/flow.ts';
import { getVoicePrefs, type VoicePrefs } from '../service/preferences/voice-prefs.ts';
import { setTokens } from '../service/session/tokens.ts';
import type { VoiceDeps } from './deps.ts';
import { VoiceEngine } from './engine.ts';
import { RoomAdapter } from './rtc/adapter.ts';
import { computeTRTCRoomId, getPersisted } from './rtc/formats.ts';
import { isVoiceSwitchCancelled, type VoiceContextValue } from './voice.ts';

/**
 * The local user's id. It has to equal the `user_id` in both kinds of credentials, because the
 * member list test marks this id as muted and expects the engine to recognise itself.
 */
const ME = '7';
const places = ['A', 'B', 'room_1', 'room_order_2'];
/**
 * The SDK receives a computed number instead of a channel id, so this finds the id by computing
 * the number of each known place. A course that joins a place missing from `places` would log
 * "enter undefined".
 */
const placeOf = (roomId: number) => places.find((id) => computeTRTCRoomId('g', id) === roomId);

type Handler = (event: object) => void;

/** One window with a mock SDK and service, which record their calls and respond when the test allows it. */
function openWindow(prefs: Partial<VoicePrefs> = {}, desktop: VoiceDeps['desktop'] = {}) {
  // The SDK and the service write to one log, so a course can check the order between them, such
  // as whether "exit A" comes before "leave A".
  const calls: string[] = [];
  const held = new Map<string, { answered: Promise<void>; answer: () => void }>();
  // Errors queued per call text. Each matching call takes one from the front, and calls succeed
  // again when the queue is empty.
  const broken = new Map<string, unknown[]>();
  const notices: string[] = [];
  /** The users that the service lists, and those of them whom a manager has muted. */
  const listed: string[] = [];
  const serverMuted = new Set<string>();
  const reports: object[] = [];
  const clock = fakeClock();
  // The handlers of the newest client. `create` replaces them, so after a reconnect `tell` reaches
  // the new client and no longer the old one.
  let client: Map<string, Handler> | undefined;

  // The call is logged before it waits, so a pending call already shows in the log. The error is
  // looked up after the wait, which lets a test combine `hold` and `fail`: the call stays pending
  // and then rejects when it is answered.
  const ask = async (call: string) => {
    calls.push(call);
    await held.get(call)?.answered;
    const [error] = broken.get(call)?.splice(0, 1) ?? [];
    if (error) throw error;
  };

  // Any event name yields itself, so `EVENT.KICKED_OUT` is the string "KICKED_OUT", which tests
  // pass to `tell`.
  const events = new Proxy({}, { get: (_, name) => name });
  const sdk = {
    EVENT: events,
    setLogLevel() {},
    setCurrentSpeaker: (deviceId: string) => ask(`output ${deviceId}`),
    create() {
      const heard = new Map<string, Handler>();
      client = heard;
      let place: string | undefined;
      let entering: Promise<void> | undefined;
      let muted = true;
      let destroyed = false;
      let waiting = false;
      // Logs changes and not calls. A client begins muted, so starting it muted logs nothing, and
      // "speak" appears when audio really begins to flow. A config without `mute`, such as one
      // that changes the volume, leaves the state as it is.
      const mute = ({ mute: next }: { mute?: unknown }) => {
        if (next === undefined || Boolean(next) === muted) return;
        muted = Boolean(next);
        calls.push(muted ? 'mute' : 'speak');
      };
      return {
        on: (name: string, handler: Handler) => heard.set(name, handler),
        enableAudioVolumeEvaluation() {},
        // `entering` lets `exitRoom` wait for this entry, and `waiting` tells `destroy` that there
        // is one to abort. An answer that arrives after `destroy` doesn't set `place`, so an
        // abandoned client never counts as being inside.
        enterRoom({ roomId }: { roomId: number }) {
          waiting = true;
          entering = ask(`enter ${placeOf(roomId)}`)
            .then(() => {
              if (!destroyed) place = placeOf(roomId);
            })
            .finally(() => {
              waiting = false;
            });
          return entering;
        },
        /** Like the real SDK, waits for a pending entry. */
        async exitRoom() {
          // A failed entry has already been reported to the caller of `enterRoom`, so its error is
          // dropped here. "exit" is logged just for a client that got in.
          await entering?.catch(() => {});
          if (place) calls.push(`exit ${place}`);
          place = undefined;
        },
        /** Like the real SDK, aborts a pending entry. */
        destroy() {
          // A client that is inside must finish `exitRoom` first. Destroying is thus the quick way
          // out of a pending entry, where `exitRoom` would wait for as long as the entry does.
          if (place) throw new Error('inside a room');
          destroyed = true;
          if (waiting) calls.push('abandon');
        },
        startLocalAudio: async (config: object) => {
          // The mute state applies once the device has opened, so holding "microphone" delays
          // "speak". That gap is what the push-to-talk courses use.
          await ask('microphone');
          mute(config);
        },
        /** Like the real SDK, debounces volume changes. */
        async updateLocalAudio(config: { mute?: unknown; option?: { captureVolume?: number } }) {
          // The wait runs on the window's fake clock, so a volume change takes effect after a test
          // has moved the time on by 200 ms.
          if (config.option?.captureVolume !== undefined) await sleep(200, { clock });
          mute(config);
        },
        async stopLocalAudio() {
          // Takes its error directly instead of through `ask`, so stopping isn't logged as a call
          // of its own. What shows is the "mute" that a successful stop causes if audio was
          // flowing.
          const [error] = broken.get('stop microphone')?.splice(0, 1) ?? [];
          if (error) throw error;
          mute({ mute: true });
        },
        getAudioTrack: () => null,
        muteRemoteAudio: async (userId: string, silent: boolean) => {
          // The user id "*" addresses all remote users, so "silence *" is the speaker being
          // switched off and "silence 8" is one user being muted.
          await ask(`${silent ? 'silence' : 'hear'} ${userId}`);
        },
        setRemoteAudioVolume: (userId: string, volume: number) => calls.push(`volume ${userId} ${volume}`),
        // The arguments are ignored, so the start of any plugin is logged as "denoise".
        startPlugin: () => ask('denoise'),
        stopPlugin: async () => calls.push('stop denoise'),
        startScreenShare: async () => {},
        stopScreenShare: async () => {},
        sendCustomMessage: async () => {},
      };
    },
  };

  // Begins with the current preferences and lets the course override some. The getter and the
  // reload listener hand out this same object.
  const stored = { ...getVoicePrefs(), ...prefs };
  const engine = new VoiceEngine({
    rtc: new RoomAdapter(async () => sdk as unknown as typeof TRTC),
    service: {
      cancelSeatRequest() {},
      // The suffixes make different requests distinct texts: "join A", "join A with 1234" and
      // "join A again". `hold` and `fail` match the whole text, so holding "join A" doesn't stop
      // "join A again".
      join: ({ channelId }, { password, mayBeOut }) =>
        ask(`join ${channelId}${password ? ` with ${password}` : ''}${mayBeOut ? ' again' : ''}`),
      async keepsSeat() {
        await ask('seat');
        return true;
      },
      leave: ({ channelId }) => ask(`leave ${channelId}`),
      // Logs at once and returns no promise, because a page that is being unloaded can't wait for
      // an answer.
      leaveAtUnload: ({ channelId }) => calls.push(`unload ${channelId}`),
      ping: () => ask('ping'),
      report: async (_place, state) => reports.push(state),
      members: async () => {
        // The list is built after this wait, so an answer that was held contains what `listed` and
        // `serverMuted` hold when it is released.
        await ask('members');
        return listed.map((id) => ({ id, name: id, avatar: '', serverMute: serverMuted.has(id) }));
      },
    },
    credentials: {
      ensureUserSig: async () => {
        await ask('credentials');
        return { sig: { sdk_app_id: 1, user_id: ME, user_sig: 's', expire_seconds: 0 }, fromCache: true };
      },
      fetchFreshUserSig: async () => {
        await ask('new credentials');
        return { sdk_app_id: 1, user_id: ME, user_sig: 't', expire_seconds: 0 };
      },
      clearCachedUserSig() {},
    },
    notices: {
      toast: (_type, message) => notices.push(message),
      playSound: (cue) => notices.push(cue),
    },
    prefs: {
      getVoicePrefs: () => stored,
      applyVoicePrefs() {},
      onVoicePrefsReloaded: (listener) => {
        // The listener runs during the subscription itself, so the engine gets the course's
        // preferences before `start` returns.
        listener(stored);
        return () => {};
      },
    },
    storage: sessionStorage,
    page: window,
    devices: undefined,
    desktop,
    clock,
  });
  const close = engine.start();

  /** Emits an SDK event. */
  const tell = (name: string, event: object) => {
    // An event without a handler, or one that comes before the first client exists, is ignored.
    // Passing 0 ms afterwards lets the engine's reactions run before the test goes on.
    client?.get(name)?.(event);
    return clock.pass(0);
  };
  const socket = (state: string) => tell('CONNECTION_STATE_CHANGED', { state });

  return {
    ...{ engine, notices, listed, serverMuted, reports, clock, close },
    // The getter asks the engine at each access. A course that destructures `voice` evaluates it
    // once, before it has done anything, so state that changes later is read through
    // `engine.get()`.
    get voice() {
      return engine.get();
    },
    /** Joins a voice channel or room, and resolves to the outcome. */
    join: (id: string, password?: string) =>
      engine
        .get()
        .joinVoice('g', id, id, password)
        .then(
          () => 'joined',
          (error) => (isVoiceSwitchCancelled(error) ? 'cancelled' : 'failed'),
        ),
    /** Keeps the next matching call pending until `answer`. */
    hold(call: string) {
      // The promise constructor runs its callback synchronously, so `answer` is already the real
      // resolver when it is stored below. All calls with this text wait on the same promise, and
      // one answer releases them together.
      let answer = () => {};
      const answered = new Promise<void>((resolve) => {
        answer = resolve;
      });
      held.set(call, { answered, answer });
    },
    answer(call: string) {
      held.get(call)?.answer();
      held.delete(call);
      return clock.pass(0);
    },
    /** Makes the next matching calls fail. */
    fail: (call: string, times = 1, error: unknown = new Error(call)) => broken.set(call, Array(times).fill(error)),
    tell,
    socket,
    /** Closes the socket, with neither a reconnect nor a kick event from the SDK. */
    async lose() {
      // A closed socket alone doesn't count as a lost connection, since the SDK may reconnect or a
      // kick may explain it. After a second without either, the engine begins its recovery.
      await socket('DISCONNECTED');
      await clock.pass(1000);
    },
    /** The calls since the last check, without routine ones. */
    asked() {
      // The pattern matches whole texts. "credentials" is dropped while "new credentials" stays,
      // and "volume * 100" is dropped while "volume * 0" stays.
      const everyday = /^(ping|members|seat|credentials|microphone|volume \* 100)$/;
      // `splice` empties the log, so each check covers the calls since the one before. When a
      // course calls `asked` itself, its `asks` lists just what follows.
      return calls.splice(0).filter((call) => !everyday.test(call));
    },
  };
}

/**
 * Hides the DOM's `Window` type in this module. The global `window` value is still the page,
 * except where a parameter or constant of that name hides it.
 */
type Window = ReturnType<typeof openWindow>;

const byKey: Partial<VoicePrefs> = { voiceMode: 'push-to-talk', pttShortcut: 'F2' };
/**
 * Dispatched on the page itself, which the engine received as `page`, so the key has no text field
 * as its target.
 */
const press = (type: 'keydown' | 'keyup') => window.dispatchEvent(new KeyboardEvent(type, { key: 'F2' }));

interface Course {
  does: string;
  prefs?: Partial<VoicePrefs>;
  /** Starts in channel A; `asks` omits the calls of that join. */
  joined?: boolean;
  course(window: Window): Promise<unknown>;
  /**
   * The exact calls in order, after routine ones are removed. An unexpected extra call fails the
   * course just as a missing one does.
   */
  asks: string[];
  /** The channel, and whether the microphone is open. */
  endsIn: [string | null, boolean];
}

/**
 * The three points at which a join can be pending, in the order in which it reaches them: the
 * seat, the credentials and the entry. A client exists at the last, so that is where "abandon" is
 * expected.
 */
const waits = ['join A', 'credentials', 'enter A'];

const courses: Course[] = [
  {
    does: 'joins, speaks and leaves',
    async course({ join, voice, clock }) {
      await join('A', '1234');
      // `join` resolves before the microphone is open. Without this step the leave would come
      // first, and neither "speak" nor "mute" would be logged, as in the course that repeats the
      // leave request.
      await clock.pass(0);
      await voice.leaveVoice();
    },
    asks: ['join A with 1234', 'enter A', 'speak', 'mute', 'exit A', 'leave A'],
    endsIn: [null, false],
  },
  ...waits.map(
    (wait): Course => ({
      does: `leaves while the join waits for "${wait}"`,
      async course({ join, voice, hold, answer, clock }) {
        hold(wait);
        const joining = join('A');
        await clock.pass(0);
        const leaving = voice.leaveVoice();
        await answer(wait);
        // "leave A" is expected at all three points, even when the service hadn't yet answered the
        // join, because that answer may still have granted the seat.
        await leaving;
        expect(await joining).toBe('cancelled');
      },
      asks: ['join A', ...(wait === 'enter A' ? ['enter A', 'abandon'] : []), 'leave A'],
      endsIn: [null, false],
    }),
  ),
  {
    does: 'ends in the second of two channels that are joined at once',
    async course({ join, hold, answer, clock }) {
      hold('enter A');
      const first = join('A');
      await clock.pass(0);
      const second = join('B');
      await clock.pass(0);
      // Both outcomes are awaited while the entry to A is still held. This proves that the switch
      // aborts the entry instead of waiting for it, and the late answer below must then change
      // nothing.
      expect([await first, await second]).toEqual(['cancelled', 'joined']);
      await answer('enter A');
    },
    asks: ['join A', 'enter A', 'abandon', 'leave A', 'join B', 'enter B', 'speak'],
    endsIn: ['B', true],
  },
  {
    does: 'joins once for two clicks on the same room',
    async course({ join }) {
      // Both callers learn that they joined, though the log holds a single seat request and a
      // single entry.
      expect(await Promise.all([join('room_1'), join('room_1')])).toEqual(['joined', 'joined']);
    },
    asks: ['join room_1', 'enter room_1', 'speak'],
    endsIn: ['room_1', true],
  },
  {
    does: 'releases the seat when the room can’t be entered',
    async course({ join, fail }) {
      // The seat was granted before the entry failed, so it has to be given back. No "exit" is
      // logged, as the client never got inside.
      fail('enter A');
      expect(await join('A')).toBe('failed');
    },
    asks: ['join A', 'enter A', 'leave A'],
    endsIn: [null, false],
  },
  {
    does: 'tries the service’s leave request three times',
    async course({ join, voice, fail, clock }) {
      await join('A');
      // Two requests fail and the third succeeds. The 600 ms that pass next cover the pauses
      // between the attempts.
      fail('leave A', 2);
      const leaving = voice.leaveVoice();
      await clock.pass(600);
      await leaving;
    },
    asks: ['join A', 'enter A', 'exit A', 'leave A', 'leave A', 'leave A'],
    endsIn: [null, false],
  },
  {
    does: 'asks for confirmation before switching from a channel to a room',
    async course({ join, engine, clock }) {
      await join('A');
      const declined = join('room_1');
      await clock.pass(0);
      expect(engine.question.get()).toMatchObject({ fromName: 'A', toName: 'room_1' });
      // Declining leaves the call in A untouched: the log shows no "mute" or "exit A" until the
      // second question is accepted.
      engine.question.get()?.answer(false);
      const accepted = join('room_1');
      await clock.pass(0);
      engine.question.get()?.answer(true);
      expect([await declined, await accepted]).toEqual(['cancelled', 'joined']);
    },
    asks: ['join A', 'enter A', 'speak', 'mute', 'exit A', 'leave A', 'join room_1', 'enter room_1', 'speak'],
    endsIn: ['room_1', true],
  },
  ...Object.entries<(window: Window) => unknown>({
    leaves: ({ voice }) => voice.leaveVoice(),
    'signs out': () => zovoSessionEnd?.finish('sign-out'),
  }).map(
    ([ends, end]): Course => ({
      does: `withdraws the question when the user ${ends} instead of answering`,
      joined: true,
      async course(window) {
        const joining = window.join('room_1');
        await window.clock.pass(0);
        await end(window);
        // Ending the call must settle the waiting join as well as remove the question, or the
        // caller would wait for an answer that nobody can give any more.
        expect([await joining, window.engine.question.get()]).toEqual(['cancelled', null]);
      },
      asks: ['mute', 'exit A', 'leave A'],
      endsIn: [null, false],
    }),
  ),
  {
    does: 'renews refused credentials once',
    async course({ join, fail }) {
      // The first entry fails with this error and the second succeeds. The seat is kept meanwhile,
      // so there is no "leave A" and no second "join A".
      fail('enter A', 1, { code: 5400, extraCode: 70052 });
      expect(await join('A')).toBe('joined');
    },
    asks: ['join A', 'enter A', 'new credentials', 'enter A', 'speak'],
    endsIn: ['A', true],
  },
  {
    does: 'reconnects with new credentials when the old ones expire in the room',
    async course({ join, voice, tell, clock, notices }) {
      await join('A');
      await clock.pass(0);
      await voice.toggleSpeaker();
      // Here the seat isn't in doubt, so the engine replaces the client without a new "join A".
      // The speaker was off, and "silence *" is repeated on the new client before it speaks.
      await tell('ERROR', { code: 5500, extraCode: 5502 });
      expect(notices).toContain('语音连接已恢复');
    },
    asks: ['join A', 'enter A', 'speak', 'silence *', 'mute', 'exit A', 'enter A', 'silence *', 'speak'],
    endsIn: ['A', true],
  },
  {
    does: 'doesn’t let the previous client’s pending start open the new client’s microphone',
    prefs: { aiDenoise: true },
    async course({ join, hold, answer, tell, clock, voice }) {
      // The hold catches the denoiser of both clients. The user mutes while they are pending, and
      // one answer then releases both, so a start that didn't check the current state would log
      // "speak".
      hold('denoise');
      await join('A');
      await clock.pass(0);
      await tell('ERROR', { code: 5500, extraCode: 5502 });
      void voice.toggleMic();
      await answer('denoise');
    },
    asks: ['join A', 'enter A', 'denoise', 'exit A', 'enter A', 'denoise', 'stop denoise'],
    endsIn: ['A', false],
  },
  {
    does: 'stays out when the user leaves while credentials are renewed',
    async course({ join, voice, tell, hold, answer, notices }) {
      await join('A');
      hold('credentials');
      await tell('ERROR', { code: 5500, extraCode: 5502 });
      await voice.leaveVoice();
      await answer('credentials');
      // Comparing the whole list shows that neither a recovery nor a failure is announced once the
      // user has left. The log has no second "enter A" either, although the credentials did
      // arrive.
      expect(notices).toEqual(['voice-joined', 'voice-left']);
    },
    asks: ['join A', 'enter A', 'exit A', 'leave A'],
    endsIn: [null, false],
  },
  {
    does: 'leaves everything when the renewal fails',
    async course({ join, tell, fail, clock, notices }) {
      await join('A');
      await clock.pass(0);
      // One failed entry is enough to end the call here. A lost connection, in contrast, is tried
      // several times.
      fail('enter A');
      await tell('ERROR', { code: 5500, extraCode: 5502 });
      expect(notices).toContain('语音连接已断开，请重新进入');
    },
    asks: ['join A', 'enter A', 'speak', 'mute', 'exit A', 'enter A', 'leave A'],
    endsIn: [null, false],
  },
  {
    does: 'restores the user’s settings after a lost connection',
    async course({ join, voice, lose, fail, clock }) {
      await join('A');
      await clock.pass(0);
      await voice.toggleRemoteMute('8');
      voice.setUserVolume('9', 30);
      // The first attempt fails at the entry, so the next one asks for the seat again. The volume
      // of 9 and the mute of 8 are applied before "speak", so they are in place when the call
      // resumes.
      fail('enter A');
      await lose();
      await clock.pass(1000);
    },
    asks: [
      ...['join A', 'enter A', 'speak', 'silence 8', 'volume 9 30', 'mute', 'join A', 'exit A', 'enter A'],
      ...['join A', 'enter A', 'volume 9 30', 'silence 8', 'speak'],
    ],
    endsIn: ['A', true],
  },
  {
    does: 'gives up after four attempts, and rejoins muted when the network returns',
    async course({ join, lose, fail, clock, asked, engine }) {
      await join('A');
      await clock.pass(0);
      fail('join A', 4);
      await lose();
      await clock.pass(60_000);
      // One join by the user and four attempts make five. The check also empties the log, so
      // `asks` holds just the rejoin that the "online" event triggers, with no "speak" in it.
      expect(asked().filter((call) => call === 'join A')).toHaveLength(5);
      window.dispatchEvent(new Event('online'));
      await clock.pass(0);
      expect(engine.get().manualMute).toBe(true);
    },
    asks: ['join A', 'enter A'],
    endsIn: ['A', false],
  },
  {
    does: 'rejoins muted after an outage that lasted so long that the call seemed over',
    joined: true,
    async course({ hold, answer, lose, clock, engine }) {
      hold('enter A');
      await lose();
      await clock.pass(14_500);
      // `lose` took 1 s, so this is 15.5 s after the socket closed, and the user isn't muted yet.
      // The held entry is then given up, and the next attempt, finished by 18 s, joins with the
      // microphone off.
      expect(engine.get().manualMute).toBe(false);
      await clock.pass(500);
      await answer('enter A');
      await clock.pass(2000);
      expect(engine.get().manualMute).toBe(true);
    },
    asks: ['mute', 'join A', 'exit A', 'enter A', 'abandon', 'join A', 'enter A'],
    endsIn: ['A', false],
  },
  {
    does: 'rejoins at a service that dropped the user, without leaving the RTC room',
    async course({ join, fail, clock, reports }) {
      await join('A');
      await clock.pass(0);
      reports.length = 0;
      // With this code the service says that the user is no longer there, which calls for a new
      // seat but not for a new client. The later failures with code 500 must not lead to another
      // "join A". Setting them replaces whatever was still queued.
      fail('ping', 2, { code: 91005 });
      await clock.pass(25_000);
      // `reports` was emptied above, so this is the one report sent after the rejoin. The service
      // has to learn the current mute state again.
      expect(reports).toEqual([{ self_mute: false, self_deaf: false }]);
      fail('ping', 2, { code: 500 });
      await clock.pass(25_000);
    },
    asks: ['join A', 'enter A', 'speak', 'join A'],
    endsIn: ['A', true],
  },
  {
    does: 'reconnects when the connection drops during a ping',
    async course({ join, hold, answer, lose, clock }) {
      await join('A');
      await clock.pass(0);
      // The focus event triggers a ping, which stays open while the socket is lost. "exit A" comes
      // before "join A" here, the other way round from the course that restores the settings.
      hold('ping');
      window.dispatchEvent(new Event('focus'));
      await clock.pass(0);
      await lose();
      await answer('ping');
    },
    asks: ['join A', 'enter A', 'speak', 'mute', 'exit A', 'join A', 'enter A', 'speak'],
    endsIn: ['A', true],
  },
  {
    does: 'switches channels while a service request hangs',
    async course({ join, hold, clock }) {
      await join('A');
      await clock.pass(0);
      hold('ping');
      window.dispatchEvent(new Event('focus'));
      await clock.pass(0);
      // The ping is never answered, so the join would not resolve if a switch waited for open
      // requests without a limit.
      expect(await join('B')).toBe('joined');
    },
    asks: ['join A', 'enter A', 'speak', 'mute', 'leave A', 'exit A', 'join B', 'enter B', 'speak'],
    endsIn: ['B', true],
  },
  {
    does: 'stops sending audio as soon as the user leaves, however slow the service is',
    async course({ join, fail, hold, answer, voice, clock, asked }) {
      await join('A');
      await clock.pass(0);
      fail('ping', 1, { code: 91005 });
      hold('join A');
      window.dispatchEvent(new Event('focus'));
      await clock.pass(0);
      const leaving = voice.leaveVoice();
      await clock.pass(0);
      // Audio stops and the room is left while "join A" is still open, but "leave A" has to wait
      // for its answer. Sent earlier, it could reach the service before the join, which would then
      // take the seat again.
      expect(asked()).toEqual(['join A', 'enter A', 'speak', 'join A', 'mute', 'exit A']);
      await answer('join A');
      await leaving;
    },
    asks: ['leave A'],
    endsIn: [null, false],
  },
  {
    does: 'cancels a recovery when the user joins another channel',
    async course({ join, lose, fail, clock }) {
      await join('A');
      // More failures than the recovery could use up, so it can't succeed by itself. The 60 s at
      // the end show that no attempt for A follows the join of B.
      fail('enter A', 9);
      await lose();
      expect(await join('B')).toBe('joined');
      await clock.pass(60_000);
    },
    asks: [
      ...['join A', 'enter A', 'speak', 'mute', 'join A', 'exit A', 'enter A'],
      ...['leave A', 'join B', 'enter B', 'speak'],
    ],
    endsIn: ['B', true],
  },
  {
    does: 'leaves when the user is kicked from the room',
    async course({ join, tell, clock }) {
      await join('A');
      await tell('KICKED_OUT', { reason: 'kick' });
      window.dispatchEvent(new Event('focus'));
      await clock.pass(60_000);
    },
    asks: ['join A', 'enter A', 'leave A', 'exit A'],
    endsIn: [null, false],
  },
  {
    does: 'keeps the seat in a room that the user has entered from another computer',
    async course({ join, tell }) {
      await join('room_1');
      // The same event in channel A is answered with "leave A". In a room the seat now belongs to
      // the user's other computer, and giving it up would remove them there too.
      await tell('KICKED_OUT', { reason: 'kick' });
    },
    asks: ['join room_1', 'enter room_1', 'exit room_1'],
    endsIn: [null, false],
  },
  {
    does: 'closes the microphone when the key is released before it was open',
    prefs: byKey,
    async course({ join, hold, answer, clock, voice }) {
      // Held before the join, so the device is still opening when the key goes down and up. The
      // result must depend on the key's state when the device is ready, not on its state when
      // opening began.
      hold('microphone');
      await join('A');
      press('keydown');
      await clock.pass(0);
      press('keyup');
      await answer('microphone');
      expect(voice.pushToTalkActive).toBe(false);
    },
    asks: ['join A', 'enter A'],
    endsIn: ['A', false],
  },
  {
    does: 'stays silent when the key is pressed while the user switches it off',
    prefs: byKey,
    async course({ join, hold, answer, clock, voice }) {
      hold('microphone');
      await join('A');
      const off = voice.toggleMic();
      // Pressed after the user switched the microphone off but before that took effect. The switch
      // wins, so no "speak" may follow the answer.
      press('keydown');
      await clock.pass(0);
      await answer('microphone');
      await off;
      press('keyup');
    },
    asks: ['join A', 'enter A'],
    endsIn: ['A', false],
  },
  {
    does: 'speaks while the key is held, and not when the user has switched it off',
    prefs: byKey,
    async course({ join, clock, voice }) {
      await join('A');
      for (const type of ['keydown', 'keyup'] as const) {
        press(type);
        await clock.pass(0);
      }
      await voice.toggleMic();
      // The key is left down. The harness lets pending work run after the course, so a microphone
      // that opened wrongly would still appear in the log.
      press('keydown');
    },
    asks: ['join A', 'enter A', 'speak', 'mute'],
    endsIn: ['A', false],
  },
  {
    does: 'keeps per-user mutes after the speaker is switched off and on',
    async course({ join, clock, voice, tell }) {
      await join('A');
      await clock.pass(0);
      await voice.toggleRemoteMute('8');
      await voice.toggleSpeaker();
      await voice.toggleRemoteMute('9');
      // The second toggle lifts the mute of 9, yet the log shows "silence 9" again, because the
      // speaker is off. Entering the room repeats it a third time. Switching the speaker on gives
      // "hear *", then "silence 8" for the mute that remains and "hear 9".
      await voice.toggleRemoteMute('9');
      await tell('REMOTE_USER_ENTER', { userId: '9' });
      await voice.toggleSpeaker();
    },
    asks: [
      ...['join A', 'enter A', 'speak', 'silence 8', 'silence *', 'silence 8'],
      ...['silence 9', 'silence 9', 'silence 9', 'hear *', 'silence 8', 'hear 9'],
    ],
    endsIn: ['A', true],
  },
  {
    does: 'falls back to the default microphone when the chosen one is gone',
    prefs: { micDevice: 'unplugged' },
    async course({ join, fail }) {
      // One failure: opening the chosen device is refused and the next attempt succeeds. Neither
      // appears in `asks`, since "microphone" is a routine call, but "speak" proves the second.
      fail('microphone');
      await join('A');
    },
    asks: ['join A', 'enter A', 'speak'],
    endsIn: ['A', true],
  },
  ...(['sign-out', 'quit'] as const).map(
    (ending): Course => ({
      does: `opens no microphone after a ${ending} that ends a pending join`,
      async course({ join, hold, answer, clock, notices }) {
        hold('join A');
        const joining = join('A');
        await clock.pass(0);
        const finished = zovoSessionEnd?.finish(ending);
        await answer('join A');
        await finished;
        // Signing out announces the end of the call and quitting stays silent. Both give the seat
        // back after the late answer.
        expect([await joining, notices]).toEqual(['cancelled', ending === 'quit' ? [] : ['voice-left']]);
      },
      asks: ['join A', 'leave A'],
      endsIn: [null, false],
    }),
  ),
  {
    does: 'starts no call while the session is ending, and none later unless asked',
    async course({ join, clock, notices }) {
      zovoSessionEnd?.begin();
      await zovoSessionEnd?.finish('sign-out');
      // While the session ends, a join is cancelled before it reaches the service, so the log
      // stays empty. After `cancel`, a second passes to show that the refused join isn't made up
      // for.
      expect(await join('A')).toBe('cancelled');
      zovoSessionEnd?.cancel();
      await clock.pass(1000);
      expect(notices).toEqual([]);
    },
    asks: [],
    endsIn: [null, false],
  },
  {
    does: 'leaves at the service when the user quits',
    async course({ join, fail, clock }) {
      await join('A');
      await clock.pass(0);
      await zovoSessionEnd?.finish('quit');
      // Pings are filtered from the log, so this makes one visible: if the focus event still
      // caused a ping, its refusal would lead to "join A". The "pagehide" event must not add
      // "unload A" either, as the seat was already given up.
      fail('ping', 1, { code: 91005 });
      window.dispatchEvent(new Event('focus'));
      await clock.pass(0);
      window.dispatchEvent(new Event('pagehide'));
    },
    asks: ['join A', 'enter A', 'speak', 'mute', 'leave A', 'exit A'],
    endsIn: [null, false],
  },
  ...(['session:ended', 'storage'] as const).map(
    (event): Course => ({
      does: `ends the call at the event "${event}" once the session is over`,
      joined: true,
      async course({ clock, fail }) {
        // Queued so that a ping after the end of the session would show up as "join A".
        fail('ping', 1, { code: 91005 });
        setTokens('access', 'refresh');
        window.dispatchEvent(new Event('storage'));
        await clock.pass(1000);
        localStorage.clear();
        // With the tokens gone from both storages the session is over. The engine stops audio and
        // leaves the room, but sends no "leave A", and it clears the persisted call so that a
        // reload doesn't rejoin.
        sessionStorage.removeItem('zovo_access_token');
        window.dispatchEvent(new Event(event));
        window.dispatchEvent(new Event('focus'));
        await clock.pass(60_000);
        expect(getPersisted()).toBe(null);
      },
      asks: ['mute', 'exit A'],
      endsIn: [null, false],
    }),
  ),
  {
    does: 'keeps the client while the SDK reconnects its socket',
    joined: true,
    async course({ socket, clock }) {
      for (const state of ['DISCONNECTED', 'CONNECTING', 'CONNECTED']) {
        await socket(state);
        // Each state follows the last within the second that `lose` waits, so the closed socket
        // isn't yet taken for a lost connection and the client stays.
        await clock.pass(900);
      }
      await clock.pass(5000);
    },
    asks: [],
    endsIn: ['A', true],
  },
  {
    does: 'rejoins after a second loss, also when the first recovery still asks for the seat',
    joined: true,
    async course({ hold, lose, answer, clock }) {
      // The two groups in `asks` are two complete recoveries. The open question from the first
      // must not make the engine overlook the second loss.
      hold('seat');
      await lose();
      await lose();
      await answer('seat');
      await clock.pass(5000);
    },
    asks: [...['mute', 'join A', 'exit A', 'enter A', 'speak'], ...['mute', 'exit A', 'join A', 'enter A', 'speak']],
    endsIn: ['A', true],
  },
  {
    does: 'handles a kick that follows a closed socket',
    joined: true,
    async course({ socket, tell, clock }) {
      await socket('DISCONNECTED');
      // The kick arrives 85 ms after the socket closed, before a recovery begins. It has to cancel
      // that recovery, or "join A" would follow within the next minute.
      await clock.pass(85);
      await tell('KICKED_OUT', { reason: 'banned' });
      await clock.pass(60_000);
    },
    asks: ['mute', 'leave A', 'exit A'],
    endsIn: [null, false],
  },
  ...[
    { why: 'when the SDK reports a firewall', extraCode: 5501, after: 0 },
    { why: 'after 15 s', extraCode: 5502, after: 12_000 },
  ].map(
    ({ why, extraCode, after }): Course => ({
      does: `gives up an entry ${why}`,
      async course({ join, hold, socket, tell, clock, engine }) {
        hold('enter A');
        const joining = join('A');
        await clock.pass(0);
        await socket('DISCONNECTED');
        await clock.pass(3000);
        await tell('ERROR', { code: 5500, extraCode });
        expect(engine.get().connecting).toBe(after > 0);
        await clock.pass(after);
        expect(await joining).toBe('failed');
      },
      asks: ['join A', 'enter A', 'abandon', 'leave A'],
      endsIn: [null, false],
    }),
  ),
  {
    does: 'leaves the room at once when the service refuses the user',
    joined: true,
    async course({ fail, clock }) {
      fail('ping', 1, { code: 91005 });
      // Four failures are ready, but one refusal suffices: the log has a single "join A". No
      // "leave A" follows, since the service has already said that the user holds no seat.
      fail('join A', 4);
      window.dispatchEvent(new Event('focus'));
      await clock.pass(0);
    },
    asks: ['join A', 'mute', 'exit A'],
    endsIn: [null, false],
  },
  {
    does: 'stays muted when the user clicks the current channel',
    joined: true,
    async course({ join, voice }) {
      await voice.toggleMic();
      // Joining the current channel makes no request and doesn't count as a fresh start, so the
      // user's mute stays.
      await join('A');
    },
    asks: ['mute'],
    endsIn: ['A', false],
  },
  {
    does: 'cancels a join that waits behind a leave when the user leaves again',
    joined: true,
    async course({ join, voice, hold, answer }) {
      hold('leave A');
      void voice.leaveVoice();
      const joining = join('B');
      // The join of B hasn't sent anything yet, because it waits for "leave A". The second leave
      // cancels it there, so the service never hears of B.
      void voice.leaveVoice();
      await answer('leave A');
      expect(await joining).toBe('cancelled');
    },
    asks: ['mute', 'exit A', 'leave A'],
    endsIn: [null, false],
  },
  ...Object.entries<(voice: VoiceContextValue) => unknown>({
    'the user’s mute': (voice) => voice.toggleMic(),
    'a forced mute': (voice) => voice.forceMute(true),
    'a server mute': (voice) => voice.setServerMuted(true),
    'push-to-talk': (voice) => voice.setVoiceMode('push-to-talk'),
  }).map(
    ([what, mute]): Course => ({
      does: `keeps ${what} and a deafen through an outage`,
      joined: true,
      async course({ voice, lose, hold, answer, join, asked }) {
        hold('join A');
        await lose();
        await mute(voice);
        await voice.forceDeaf(true);
        // Clicking the channel again doesn't count as leaving. It asks for the seat, from which the user may be removed.
        const joining = join('A');
        // Drops the calls of the outage itself, so that `asks` begins with the user's own join.
        // "silence *" and the absence of "speak" show that both settings reached the new client.
        asked();
        await answer('join A');
        await joining;
      },
      asks: ['join A again', 'enter A', 'silence *'],
      endsIn: ['A', false],
    }),
  ),
  {
    does: 'ignores the mute button during a server mute, and unmutes when it is lifted',
    joined: true,
    async course({ voice, clock, asked, notices }) {
      voice.setServerMuted(true);
      await voice.forceMute(true);
      await voice.toggleMic();
      voice.setServerMuted(false);
      await clock.pass(0);
      // Lifting the server mute doesn't open the microphone by itself, so the log holds one "mute"
      // and nothing after it. The ignored click produced no cue either. The microphone opens with
      // `forceMute(false)`, which reports that it succeeded.
      expect([asked(), notices]).toEqual([['mute'], ['voice-joined']]);
      expect(await voice.forceMute(false)).toBe(true);
    },
    asks: ['speak'],
    endsIn: ['A', true],
  },
  {
    does: 'ignores the talk key during a server mute, even if the mute is lifted while it is held',
    prefs: byKey,
    joined: true,
    async course({ voice, clock }) {
      voice.setServerMuted(true);
      press('keydown');
      await clock.pass(0);
      voice.setServerMuted(false);
      // Returns false because the microphone stays closed: a press made during the server mute
      // doesn't begin to count when the mute ends, although the key is still down.
      expect(await voice.forceMute(false)).toBe(false);
    },
    asks: [],
    endsIn: ['A', false],
  },
  {
    does: 'doesn’t reopen the microphone in push-to-talk after a lost connection',
    prefs: byKey,
    joined: true,
    async course({ lose, clock }) {
      // The key is never released, yet the new client must not speak. After an outage the user has
      // to press it again.
      press('keydown');
      await clock.pass(0);
      await lose();
    },
    asks: ['speak', 'mute', 'join A', 'exit A', 'enter A'],
    endsIn: ['A', false],
  },
  {
    does: 'ignores the talk key in a text field',
    prefs: byKey,
    joined: true,
    async course() {
      const field = document.body.appendChild(document.createElement('input'));
      // The event has to bubble to reach a listener on the window. Without that the course would
      // pass even if text fields were not treated differently.
      field.dispatchEvent(new KeyboardEvent('keydown', { key: 'F2', bubbles: true }));
      field.remove();
    },
    asks: [],
    endsIn: ['A', false],
  },
  {
    does: 'retries a refused denoiser only when the user switches it on again',
    prefs: { ...byKey, aiDenoise: true },
    async course({ join, fail, clock, voice, asked }) {
      const prefs = { ...getVoicePrefs(), ...byKey };
      const talk = async () => {
        for (const type of ['keydown', 'keyup'] as const) {
          press(type);
          await clock.pass(0);
        }
      };
      fail('denoise');
      await join('A');
      await clock.pass(0);
      // The setting was already on, so applying it again isn't a new request, and the next talk
      // logs no "denoise".
      voice.applyVoicePrefs({ ...prefs, aiDenoise: true });
      await talk();
      expect(asked()).toEqual(['join A', 'enter A', 'denoise', 'speak', 'mute']);
      // Off and then on is a real change by the user, which permits one more try. It succeeds, as
      // the queued failure has been used up.
      for (const aiDenoise of [false, true]) voice.applyVoicePrefs({ ...prefs, aiDenoise });
      await talk();
    },
    asks: ['denoise', 'speak', 'mute'],
    endsIn: ['A', false],
  },
  {
    does: 'mutes without waiting for a denoiser that is starting',
    joined: true,
    async course({ voice, hold, clock }) {
      hold('denoise');
      void voice.toggleAIDenoise();
      await clock.pass(0);
      // The denoiser is never answered, so this line would hang if muting waited for it.
      await voice.toggleMic();
    },
    asks: ['denoise', 'mute'],
    endsIn: ['A', false],
  },
  {
    does: 'mutes for push-to-talk without waiting for the warm-up',
    joined: true,
    async course({ voice, hold }) {
      hold('denoise');
      // The denoiser is still pending when the course ends, so "mute" in the log shows that the
      // change of mode closed the microphone by itself.
      voice.applyVoicePrefs({ ...getVoicePrefs(), ...byKey, aiDenoise: true });
    },
    asks: ['denoise', 'mute'],
    endsIn: ['A', false],
  },
  {
    does: 'mutes a microphone that the SDK refuses to stop',
    joined: true,
    async course({ voice, fail }) {
      // The refused stop leaves the mock speaking and logs nothing, so the expected "mute" has to
      // come from a further call. A failure here must not keep sending the user's voice.
      fail('stop microphone');
      await voice.toggleMic();
    },
    asks: ['mute'],
    endsIn: ['A', false],
  },
  {
    does: 'keeps a microphone and a speaker at volume 0 until another volume is chosen',
    joined: true,
    async course({ voice, engine }) {
      const volumesAfter = (change: Partial<VoicePrefs>) => {
        voice.applyVoicePrefs({ ...getVoicePrefs(), ...change });
        return [engine.get().micVolume, engine.get().speakerVolume];
      };
      voice.setMicVolume(0);
      voice.setSpeakerVolume(0);
      // These preferences name another device and leave the volumes as they were stored, so the 0
      // that the user chose must survive. In the next line the stored volumes themselves change,
      // and 40 and 30 take over.
      expect(volumesAfter({ micDevice: 'headset' })).toEqual([0, 0]);
      expect(volumesAfter({ micVolume: 40, speakerVolume: 30 })).toEqual([40, 30]);
    },
    asks: ['volume * 0', 'volume * 30'],
    endsIn: ['A', true],
  },
  {
    does: 'returns to the default speaker when the chosen one is deselected',
    joined: true,
    async course({ voice }) {
      // The first empty id changes nothing, as the default is already in use. "headset" then logs
      // an output, the next empty id returns to "default", and the last one is again no change.
      for (const deviceId of ['', 'headset', '', '']) voice.setSpeakerDevice(deviceId);
    },
    asks: ['output headset', 'output default'],
    endsIn: ['A', true],
  },
];

describe('the voice connection', () => {
  // Many courses make calls fail on purpose, so errors and warnings are kept out of the test
  // output.
  vi.spyOn(console, 'error').mockReturnValue();
  vi.spyOn(console, 'warn').mockReturnValue();

  test.each(courses)('$does', async ({ prefs, joined, course, asks, endsIn }) => {
    // A call persisted by an earlier test would make this engine rejoin as soon as it starts.
    sessionStorage.clear();
    const window = openWindow(prefs);
    onTestFinished(window.close);
    if (joined) {
      await window.join('A');
      await window.clock.pass(0);
      // Drops the calls of the preparatory join, so that `asks` describes what the course itself
      // causes.
      window.asked();
    }
    await course(window);
    await window.clock.pass(0);
    expect(window.asked()).toEqual(asks);
    expect([window.voice.connected ? window.voice.channelId : null, window.voice.micOn]).toEqual(endsIn);
  });

  test('lists the members, and marks those who speak', async () => {
    const { voice: _, ...room } = openWindow();
    const { join, tell, clock, listed, hold, answer, engine, close } = room;
    const shown = () => engine.get().participants.map(({ id, isSpeaking }) => (isSpeaking ? `${id}!` : id));
    const hear = (volume: number) => tell('AUDIO_VOLUME', { result: [{ userId: '8', volume }] });
    await join('A');
    listed.push('8', '9');
    for (const userId of ['8', '9']) await tell('REMOTE_USER_ENTER', { userId });
    expect(shown()).toEqual(['8', '9']);

    await hear(30);
    await hear(0);
    await clock.pass(300);
    // The user was last heard 300 ms ago and still counts as speaking, so a short pause doesn't
    // make the mark flicker. At 550 ms, below, it is gone without a further volume event. Losing
    // the audio track removes it at once.
    await hear(0);
    expect(shown()).toEqual(['8!', '9']);
    await clock.pass(250);
    expect(shown()).toEqual(['8', '9']);
    await hear(30);
    await tell('REMOTE_AUDIO_UNAVAILABLE', { userId: '8' });
    expect(shown()).toEqual(['8', '9']);

    hold('members');
    await clock.pass(15_000);
    await tell('REMOTE_USER_EXIT', { userId: '9' });
    // The answer still lists 9, who left while the request was open. A list requested before that
    // exit must not bring them back.
    await answer('members');
    expect(shown()).toEqual(['8']);
    close();
  });

  test('shows a room member as muted once no audio has followed their entry for 2 s', async () => {
    const { join, tell, clock, listed, engine, close } = openWindow();
    onTestFinished(close);
    const mutes = () => engine.get().participants.map(({ selfMute }) => selfMute);
    listed.push('8');
    await join('room_1');
    await tell('REMOTE_USER_ENTER', { userId: '8' });
    // Undefined means that it isn't known yet: audio may still follow the entry. After 2 s without
    // any, the member is taken to be muted.
    expect(mutes()).toEqual([undefined]);
    await clock.pass(2000);
    expect(mutes()).toEqual([true]);
  });

  test('follows a server mute in the member list, but not in an outdated one', async () => {
    const { join, engine, clock, listed, serverMuted, hold, answer, close } = openWindow();
    onTestFinished(close);
    const nextList = async () => {
      // Long enough for the engine to fetch the member list once more.
      await clock.pass(15_000);
      const { micOn, manualMute, serverMuted: muted } = engine.get();
      return { micOn, manualMute, muted };
    };
    await join('A');
    serverMuted.add(ME);
    // The mute was set at the service, but the user isn't in the list yet, so nothing changes.
    expect(await nextList()).toEqual({ micOn: true, manualMute: false, muted: false });
    listed.push(ME);
    expect(await nextList()).toEqual({ micOn: false, manualMute: false, muted: true });
    listed.pop();
    // Being absent from a list says nothing about the mute, so it stays. When the user is listed
    // again without it, the mute ends, but the microphone stays closed as a manual mute.
    expect(await nextList()).toMatchObject({ muted: true });
    listed.push(ME);
    serverMuted.clear();
    expect(await nextList()).toEqual({ micOn: false, manualMute: true, muted: false });

    hold('members');
    await nextList();
    // The mute arrives while a list is being fetched. The answer says that the user isn't muted,
    // but it was requested earlier, so the newer information stands.
    engine.get().setServerMuted(true);
    await answer('members');
    expect(engine.get().serverMuted).toBe(true);
  });

  test('ends music and share when the connection is lost, and resumes neither', async () => {
    const capture = { status: 'authorized' };
    const answers: Record<string, unknown> = { checkPermission: capture, getProcessList: [{ pid: 1 }] };
    // Stands in for the whole capture bridge: `on` returns an unsubscribe function, and other
    // methods resolve to their entry in `answers` or else to true.
    const processAudioCapture = new Proxy(
      {},
      { get: (_, name: string) => (name === 'on' ? () => () => {} : async () => answers[name] ?? true) },
    );
    const desktop = { processAudioCapture } as VoiceDeps['desktop'];
    const { join, engine, clock, fail, tell, lose, notices, close } = openWindow({}, desktop);
    onTestFinished(close);
    const isSending = () => [engine.get().bgmOn, engine.get().screenSharing];
    await join('A');
    await engine.get().startBgm(1);
    // Replacing the client for new credentials doesn't end the music: it still counts as on in the
    // check below.
    await tell('ERROR', { code: 5500, extraCode: 5502 });
    await engine.get().startScreenShare({ resolution: '720p', frameRate: 30, shareAudio: false });
    expect(isSending()).toEqual([true, true]);
    fail('join A', 4);
    await lose();
    // Checked while the recovery is still failing, so sending ends with the loss itself and not
    // when the attempts run out. The later join by the user starts neither again.
    expect([isSending(), notices.at(-1)]).toEqual([[false, false], '网络异常，屏幕共享已中断，请检查网络后重试']);
    await clock.pass(7000);
    expect([await join('A'), isSending()]).toEqual(['joined', [false, false]]);
  });

  test('rejoins muted, and without the share, after the computer has slept', async () => {
    let resume = (_reason: string) => {};
    const appLifecycle = {
      onResumed: (listener: typeof resume) => {
        resume = listener;
        return () => {};
      },
    };
    const { join, clock, engine, notices, asked, close } = openWindow({}, { appLifecycle } as VoiceDeps['desktop']);
    onTestFinished(close);
    await join('A');
    await engine.get().startScreenShare({ resolution: '720p', frameRate: 30, shareAudio: true });
    asked();
    // Regaining the focus must not disturb the call, so no calls are logged and the share
    // continues. A resume of the system does replace the connection.
    resume('window-focus');
    await clock.pass(1000);
    expect([asked(), engine.get().micOn, engine.get().screenSharing]).toEqual([[], true, true]);
    resume('system-resume');
    await clock.pass(1000);
    expect(asked()).toEqual(['mute', 'join A', 'exit A', 'enter A']);
    expect(engine.get()).toMatchObject({ connected: true, micOn: false, manualMute: true, screenSharing: false });
    expect(notices).toContain('网络异常，屏幕共享已中断，请检查网络后重试');
  });

  test('lets a member end only their own share', async () => {
    const { join, tell, engine, close } = openWindow();
    await join('A');
    const endsShare = async (sender: string) => {
      const before = engine.get().remoteScreenSharers;
      await tell('CUSTOM_MESSAGE', { cmdId: 1, userId: sender, data: new TextEncoder().encode('{"userId":"8"}') });
      // Compares the reference, so a message that the engine ignores has to leave the very same
      // collection in place.
      return engine.get().remoteScreenSharers !== before;
    };
    await tell('REMOTE_VIDEO_AVAILABLE', { userId: '8', streamType: 'sub' });
    // Both messages name 8 as the one whose share ends, so what decides is who sent them. The
    // order matters: once 8 has ended the share, a message from 9 would have nothing left to end.
    expect([await endsShare('9'), await endsShare('8')]).toEqual([false, true]);
    close();
  });

  test('registers the global talk key while connected, and the toggle keys until the user leaves', async () => {
    const calls: unknown[] = [];
    const heard = new Map<string, (payload: never) => void>();
    const bridge = new Proxy(
      {},
      {
        // One proxy serves both bridges. Methods whose names begin with "on" store their listener,
        // and the others are logged, with their argument if there is one. All return a function
        // that can serve as an unsubscriber.
        get: (_, name: string) => (given?: never) => {
          if (name.startsWith('on')) heard.set(name, given as never);
          else calls.push(given ? [name, given] : name);
          return () => {};
        },
      },
    );
    const keys = { micShortcut: 'Ctrl+M', speakerShortcut: '' };
    const { join, clock, engine, notices, asked, close, hold, lose } = openWindow({ ...byKey, ...keys }, {
      ipc: {},
      pushToTalk: bridge,
      voiceShortcuts: bridge,
    } as VoiceDeps['desktop']);
    const tell = (name: string, payload?: object) => {
      heard.get(name)?.(payload as never);
      return clock.pass(0);
    };
    // Starting the engine clears registrations first, before there is a call.
    expect(calls.splice(0)).toEqual(['unregister', 'deactivate']);
    await join('A');
    expect(calls.splice(0)).toEqual([
      ['register', keys],
      ['activate', 'F2'],
    ]);
    // The second press repeats a key that is already down and logs nothing. After the release the
    // toggle switches the microphone off, so the last press has no effect, and one "speak" and one
    // "mute" remain.
    for (const name of ['onKeyDown', 'onKeyDown', 'onKeyUp', 'onMicToggle', 'onKeyDown']) await tell(name);
    expect(asked()).toEqual(['join A', 'enter A', 'speak', 'mute']);
    await tell('onRegistrationResult', { shortcut: 'F2', success: false });
    expect(notices).toContain('快捷键 F2 注册失败，请重新设置');
    hold('join A');
    await lose();
    // The talk key is released as soon as the connection is lost, while the toggle keys stay
    // registered. They go when the user leaves, though the recovery is still pending.
    expect(calls.splice(0)).toEqual(['deactivate']);
    void engine.get().leaveVoice();
    expect(calls).toEqual(['unregister']);
    close();
  });

  test('rejoins after a reload, and shows a notice only on failure', async () => {
    // Cleared once, at the start. The four windows share this storage, as one window does across
    // reloads, so each finds what the one before it left.
    sessionStorage.clear();
    const first = openWindow();
    await first.join('room_1');
    window.dispatchEvent(new Event('pagehide'));
    first.close();
    await first.clock.pass(0);
    expect(first.asked()).toEqual(['join room_1', 'enter room_1', 'unload room_1', 'exit room_1']);

    const second = openWindow();
    second.hold('enter room_1');
    // Held and failing, so that the entry rejects after the page has begun to unload. That must
    // neither show a notice nor forget the call: the third window still tries to rejoin.
    second.fail('enter room_1');
    await second.clock.pass(0);
    expect(second.asked()).toEqual(['join room_1 again', 'enter room_1']);
    expect(second.notices).toEqual([]);
    // Unloading the page fails its pending calls.
    window.dispatchEvent(new Event('pagehide'));
    await second.answer('enter room_1');
    second.close();

    const third = openWindow();
    third.fail('join room_1 again');
    await third.clock.pass(0);
    expect(third.notices).toEqual(['语音重连失败，请重新加入语音频道']);
    third.close();

    const fourth = openWindow();
    await fourth.clock.pass(0);
    // The failure in the third window removed the stored call, so a further reload doesn't try
    // again.
    expect(fourth.asked()).toEqual([]);
    fourth.close();
  });
});
