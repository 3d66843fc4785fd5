// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import type { CapturedSound } from '../../../bridge/payloads.ts';
import { fakeClock } from '../../kit/fake-clock.ts';
import type { ScreenShareOptions } from '../voice.ts';
import { Connection } from './connection.ts';
import { Media, type MediaDeps } from './media.ts';
import { Microphone } from './microphone.ts';
import { Speaking } from './speaking.ts';
import { VoiceStore } from './state.ts';

const SHARE: ScreenShareOptions = { sourceId: 'screen:0', resolution: '720p', frameRate: 30, shareAudio: true };

/** A mock client in a room. Every call is recorded by name, and responds as `answers` specifies. */
function inRoom() {
  const clock = fakeClock();
  const state = new VoiceStore();
  const calls: string[] = [];
  const notices: string[] = [];
  const commands: [number, object][] = [];
  // Collects the tracks of each captured stream and of its clones, so that `held` notices one that
  // nobody stopped.
  const tracks: (EventTarget & { kind: string; readyState: string })[] = [];
  const listeners = new Set<(chunk: CapturedSound) => void>();
  // `clone` is this same function, so a clone gets live tracks of its own, and stopping the
  // original doesn't release them.
  const stream = () => {
    const [video, audio] = ['video', 'audio'].map((kind) => {
      const track = Object.assign(new EventTarget(), { kind, readyState: 'live', stop: () => {} });
      // As in a browser, `stop` changes the state but fires no `ended` event.
      track.stop = () => Object.assign(track, { readyState: 'ended' });
      tracks.push(track);
      return track;
    });
    return {
      getTracks: () => [video, audio],
      getVideoTracks: () => [video],
      getAudioTracks: () => [audio],
      clone: stream,
    };
  };
  // A call without an entry here resolves to `undefined`, which counts as success for methods that
  // return nothing. Tests replace entries to make a call fail.
  const answers: Record<string, (...input: never[]) => unknown> = {
    isPlatformSupported: () => true,
    checkPermission: () => ({ status: 'authorized' }),
    getProcessList: () => [{ pid: 1 }],
    startCapture: () => true,
    listSources: () => [{ id: 'screen:0', type: 'screen' }],
    getUserMedia: stream,
    sendCustomMessage: (id: number, payload: object) => commands.push([id, payload]),
  };
  // Ignores the event's name. The returned function must really unsubscribe, since `held` counts
  // the listeners that remain.
  const on = (_event: string, listener: (chunk: CapturedSound) => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const call =
    (name: string) =>
    async (...input: never[]) => {
      // Recorded before the answer, so a call that hangs or fails is listed too.
      calls.push(name);
      return answers[name]?.(...input);
    };
  // One proxy plays the RTC adapter, the media devices and both desktop modules, so their calls
  // land in a single ordered list. `on` is the exception, because its caller needs the unsubscribe
  // function at once and not a promise.
  const outside = new Proxy({}, { get: (_, name: string) => (name === 'on' ? on : call(name)) });
  const deps = {
    ...{ rtc: outside, devices: outside, clock, page: { screen: { width: 2560, height: 1440 } } },
    desktop: { ipc: {}, processAudioCapture: outside, screenShare: outside },
    notices: { toast: (_type: string, text: string) => notices.push(text) },
  } as unknown as MediaDeps;
  const media = new Media(deps, state);
  let connection: Connection;
  // `media` and `state` outlive a client, whereas each client gets its own connection and
  // microphone. `resume` hands these to `media`, which then takes up whatever was suspended.
  const connect = () => {
    connection = new Connection(clock);
    const choices = { micDevice: '', audioQuality: 64 };
    const microphone = new Microphone({ ...deps, state, connection, choices, speaking: new Speaking(clock, () => {}) });
    media.resume(connection, microphone);
    return microphone;
  };
  // Must precede the first `connect()`, which runs while the object below is built. The commands
  // sent to the room carry this id.
  state.ownId = '7';
  return {
    ...{ media, state, clock, calls, notices, commands, answers, connect, microphone: connect() },
    /** The number of live tracks and listeners. */
    held: () => tracks.filter(({ readyState }) => readyState === 'live').length + listeners.size,
    /** Ends every captured picture, as when the shared window is closed. */
    closeWindow() {
      // Leaves `readyState` at "live", so `held` falls to zero only if the code under test stops
      // the tracks itself.
      for (const track of tracks) if (track.kind === 'video') track.dispatchEvent(new Event('ended'));
    },
    // Leaving ends music and share for good; otherwise they are suspended and may continue on the
    // next client. Either way `media` is told before its connection ends.
    disconnect(leaving = false) {
      if (leaving) media.end();
      else media.suspend();
      connection.end();
    },
    /** Keeps the call pending until the returned function is called. */
    hold(name: string) {
      const usual = answers[name];
      let answer = () => {};
      // The usual answer is worked out on release and not at the call, so a held `getUserMedia`
      // creates its tracks only then, possibly after a leave.
      answers[name] = () => new Promise((resolve) => (answer = () => resolve(usual?.())));
      // Reads `answer` late, because the resolver exists only once the call has been made. A
      // release before that does nothing, and after several calls only the latest one is released.
      return () => answer();
    },
    hear(buffer: number[]) {
      for (const listener of listeners) listener({ buffer, sampleRate: 48_000, channels: 2 });
      return clock.pass(0);
    },
  };
}

const fail = () => Promise.reject(new Error('broken'));
vi.spyOn(console, 'error').mockImplementation(() => {});

describe('a start interrupted by a leave', () => {
  // A process id captures one program's sound, and `null` the sound of the whole system.
  const starts = {
    program: ({ music }: Media) => music.start(1),
    system: ({ music }: Media) => music.start(null),
    share: ({ share }: Media) => share.start(SHARE),
  };

  // The columns are what is started, the call that hangs, and the calls that must undo it. Where
  // the last is empty, nothing needs undoing through a recorded call, but a stream that arrives
  // late must still be stopped, which `held` checks.
  test.each([
    ['program', 'getProcessList', []],
    ['program', 'startCapture', ['stopCapture']],
    ['system', 'getUserMedia', []],
    ['system', 'startBgmMix', ['stopBgmMix']],
    ['share', 'getUserMedia', []],
    ['share', 'startScreenShare', ['stopScreenShare']],
  ] as const)('of the %s, waiting for %s, releases its resources', async (kind, wait, undone) => {
    const room = inRoom();
    const answer = room.hold(wait);
    const starting = starts[kind](room.media);
    await room.clock.pass(0);
    room.calls.length = 0;
    room.disconnect(true);
    // The next client is already connected when the old answer arrives, so a start that simply
    // went on would act on the wrong client and show up in `calls`.
    room.connect();
    answer();
    await starting;
    await room.clock.pass(0);
    expect([room.calls, room.held(), room.notices]).toEqual([undone, 0, []]);
    expect(room.state.get()).toMatchObject({ bgmOn: false, screenSharing: false });
  });
});

describe('music', () => {
  // Each row names the source (a process id or `null`), the call that goes wrong, its answer, and
  // the single notice that the user must see.
  test.each([
    [1, 'isPlatformSupported', () => false, '当前系统不支持伴奏采集（需 Windows 10+ 或 macOS 14.4+）'],
    [1, 'checkPermission', fail, '伴奏权限检查失败'],
    [1, 'getProcessList', () => [], '所选进程已不在播放音频的列表中，请重新选择'],
    [1, 'startMutedBgmCarrier', fail, '伴奏音频通道启动失败'],
    [1, 'startCapture', () => false, '开始采集伴奏失败'],
    [1, 'startBgmMix', fail, '伴奏混音启动失败，请稍后重试'],
    [null, 'listSources', () => [], '未发现可用的屏幕源'],
    [null, 'getUserMedia', fail, '系统音频采集失败，请检查权限'],
    [null, 'startBgmMix', fail, '伴奏混音启动失败'],
  ])('from %s stays off when %s fails', async (pid, call, answer, notice) => {
    const room = inRoom();
    room.answers[call] = answer;
    await room.media.music.start(pid);
    // A program's mix starts only with its first samples, so without this its `startBgmMix` would
    // never be called and could not fail.
    await room.hear([0.5, 0.5]);
    expect([room.notices, room.held(), room.state.get().bgmOn]).toEqual([[notice], 0, false]);
    // By these two calls the muted carrier is already running and must be stopped again. The other
    // rows fail before it has started.
    const hadCarrier = call === 'startCapture' || call === 'startBgmMix';
    expect(room.calls.includes('stopMic')).toBe(hadCarrier);
  });

  test('starts one mix with the first samples, and drops samples that arrive during the start', async () => {
    const room = inRoom();
    const fed: number[][] = [];
    room.answers.feedBgmPcm = (samples: number[]) => fed.push(samples);
    const answer = room.hold('startBgmMix');
    await room.media.music.start(1);
    // The empty chunk doesn't start the mix, `[1]` does and is fed once the mix runs, and `[2]`
    // arrives while the start is pending and is lost.
    for (const samples of [[], [1], [2]]) await room.hear(samples);
    answer();
    await room.clock.pass(0);
    await room.hear([3]);
    expect(fed).toEqual([[1], [3]]);
  });

  test('keeps the carrier when the microphone is closed during its start', async () => {
    const room = inRoom();
    const answer = room.hold('startCapture');
    const starting = room.media.music.start(1);
    await room.clock.pass(0);
    // Capture is still pending, but the carrier already runs. Stopping it here would take away the
    // track that the music is to be mixed into.
    await room.microphone.follow(true);
    answer();
    await starting;
    expect(room.calls).not.toContain('stopMic');
  });

  test('goes off when the next client can’t play it', async () => {
    const room = inRoom();
    await room.media.music.start(1);
    room.disconnect();
    // The music was only suspended, so the next client tries to resume it and finds that the
    // program is gone.
    room.answers.getProcessList = () => [];
    room.connect();
    await room.clock.pass(0);
    // The last command must say that the music is off, or the other members would go on showing it
    // as playing.
    expect([room.state.get().bgmOn, room.commands.at(-1)]).toEqual([false, [2, { userId: '7', playing: false }]]);
  });
});

describe('the user’s screen share', () => {
  // At 30 frames the two fixed sizes map to named profiles. 60 frames, or the original size, needs
  // explicit numbers; the original size here is that of the fake page's screen, 2560 by 1440.
  test.each([
    ['720p', 30, '720p_2'],
    ['1080p', 30, '1080p_2'],
    ['720p', 60, { width: 1280, height: 720, frameRate: 60, bitrate: 4000 }],
    ['original', 30, { width: 2560, height: 1440, frameRate: 30, bitrate: 3000 }],
  ] as const)('in %s at %i frames has the profile %o', async (resolution, frameRate, profile) => {
    const room = inRoom();
    room.answers.startScreenShare = vi.fn();
    await room.media.share.start({ ...SHARE, resolution, frameRate });
    expect(room.answers.startScreenShare).toHaveBeenCalledWith(expect.objectContaining({ profile }));
    // A share that is running refuses another start, whereas one that is still starting gives way,
    // as the next test shows.
    await expect(room.media.share.start(SHARE)).rejects.toThrow('已经在屏幕共享中');
  });

  test('shows the later of two sources when the first is still starting', async () => {
    const room = inRoom();
    const answer = room.hold('startScreenShare');
    void room.media.share.start(SHARE);
    await room.clock.pass(0);
    // Affects only later calls: the first start keeps waiting for the promise that it already has,
    // until `answer()`.
    delete room.answers.startScreenShare;
    room.calls.length = 0;
    await room.media.share.start({ ...SHARE, sourceId: 'window:1', frameRate: 15 });
    answer();
    await room.clock.pass(0);
    // The first attempt is withdrawn before the second is captured, and its late answer adds no
    // further call.
    expect(room.calls).toEqual(['stopScreenShare', 'getUserMedia', 'startScreenShare']);
    expect(room.state.get().screenProfile?.frameRate).toBe(15);
  });

  test('with its sound starts after the previous share has ended and the closed microphone is silent', async () => {
    const room = inRoom();
    await room.microphone.prepare();
    await room.media.share.start({ ...SHARE, shareAudio: false });
    const [ended, silenced] = [room.hold('stopScreenShare'), room.hold('setLocalAudioVolume')];
    room.calls.length = 0;
    void room.media.share.stop();
    void room.media.share.start(SHARE);
    await room.clock.pass(0);
    // The new capture begins at once; only its publication waits for the old share to end.
    expect(room.calls).toEqual(['stopScreenShare', 'getUserMedia']);
    ended();
    await room.clock.pass(0);
    // The old share has ended, but the microphone's volume is still being set, so nothing is
    // published yet. `splice` also empties the list for the last check.
    expect(room.calls.splice(0)).toEqual(['stopScreenShare', 'getUserMedia', 'setLocalAudioVolume']);
    silenced();
    await room.clock.pass(0);
    expect(room.calls).toEqual(['startScreenShare']);
  });

  test('leaves the microphone’s volume alone once it has ended', async () => {
    const room = inRoom();
    await room.microphone.prepare();
    await room.media.share.start(SHARE);
    await room.media.share.stop();
    room.state.patch({ micWanted: true });
    await room.microphone.follow();
    room.calls.length = 0;
    room.state.patch({ micWanted: false });
    await room.microphone.follow();
    // Muting is enough now. A `setLocalAudioVolume` here would mean that the ended share still
    // governs the microphone.
    expect(room.calls).toEqual(['setMicrophoneMuted']);
  });

  test('moves to the next client even if the previous one never answers', async () => {
    const room = inRoom();
    await room.media.share.start(SHARE);
    room.hold('stopScreenShare');
    room.disconnect();
    room.calls.length = 0;
    room.connect();
    await room.clock.pass(0);
    // There is no second `getUserMedia`: the capture outlives its client and is published again as
    // it is.
    expect(room.calls).toEqual(['startScreenShare']);
  });

  test('ends when its window is closed', async () => {
    const room = inRoom();
    await room.media.share.start(SHARE);
    room.closeWindow();
    // The SDK's report of an error comes after the share has already ended, so it must not produce
    // a notice.
    room.media.callbacks.onScreenSharePublishState?.('stopped', 'error', undefined);
    expect([room.held(), room.state.get().screenSharing, room.calls.at(-1)]).toEqual([0, false, 'stopScreenShare']);
    expect(room.notices).toEqual([]);
  });

  test('is never published if it is stopped while it waits for the microphone', async () => {
    const room = inRoom();
    await room.microphone.prepare();
    const silenced = room.hold('setLocalAudioVolume');
    void room.media.share.start(SHARE);
    await room.clock.pass(0);
    // The start is now waiting for the volume change. When that completes, the start has to notice
    // that it was stopped meanwhile.
    await room.media.share.stop();
    silenced();
    await room.clock.pass(0);
    expect(room.calls).not.toContain('startScreenShare');
  });

  test('releases its capture when publishing times out', async () => {
    const room = inRoom();
    room.hold('startScreenShare');
    const failure = room.media.share.start(SHARE).catch((error) => error.name);
    // The first pass lets the start reach the hanging publication, so that its time limit is
    // running before the 20 seconds pass.
    await room.clock.pass(0);
    await room.clock.pass(20_000);
    expect([await failure, room.held()]).toEqual(['TimeOutError', 0]);
  });

  // Without a `sourceId` the share doesn't carry over to the next client, even though that client
  // would accept it. The last row also fails to publish, but the earlier `interrupt` turns the
  // notice into one about the network.
  test.each([
    ['the browser had captured it', undefined, false, '屏幕共享异常中断，请稍后重试'],
    ['the next client refuses it', 'screen:0', false, '屏幕共享异常中断，请稍后重试'],
    ['the connection is lost', 'screen:0', true, '网络异常，屏幕共享已中断，请检查网络后重试'],
  ])('ends at a change of client when %s', async (_, sourceId, lost, notice) => {
    const room = inRoom();
    await room.media.share.start({ ...SHARE, sourceId });
    if (lost) room.media.interrupt();
    room.disconnect();
    if (sourceId) room.answers.startScreenShare = fail;
    room.connect();
    await room.clock.pass(0);
    expect([room.notices, room.held(), room.state.get().screenSharing]).toEqual([[notice], 0, false]);
    // The other members are told exactly once that the share has stopped.
    expect(room.commands.filter(([id]) => id === 1)).toEqual([[1, { userId: '7' }]]);
  });
});

describe('remote screen shares', () => {
  test('stay listed for five seconds, unless their own sharer ends them', async () => {
    const { media, state, clock } = inRoom();
    const { onRemoteVideoAvailable: come, onRemoteVideoUnavailable: go, onCustomMessage: command } = media.callbacks;
    for (const id of ['a', 'b', 'c', 'd']) come?.(id, 'sub');
    come?.('camera', 'main');
    for (const id of ['a', 'b']) go?.(id, 'sub');
    command?.(1, { userId: 'c' }, 'c');
    // Sent by `c` about `d`, so it is ignored; the command before it, where sender and sharer
    // match, removes `c` without delay.
    command?.(1, { userId: 'd' }, 'c');
    await clock.pass(4999);
    // `a` returns 1 ms before its five seconds are up, which cancels its removal and raises its
    // version to 2. `b` doesn't return and is gone at 5,000 ms.
    come?.('a', 'sub');
    expect(state.get().remoteScreenSharers).toEqual(['a', 'b', 'd']);
    await clock.pass(1);
    expect(state.get().remoteScreenSharers).toEqual(['a', 'd']);
    // `b` keeps its version after leaving the list, while `c`, which announced its end, has none
    // left.
    expect(Object.fromEntries(state.get().shareStreamVersions)).toEqual({ a: 2, b: 1, d: 1 });
  });
});
