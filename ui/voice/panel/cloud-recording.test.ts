// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { fakeClock } from '../../kit/fake-clock.ts';
import { sleep } from '../../kit/flow.ts';
import { sessionEnd } from '../../service/session/session-end.ts';
import { CloudRecording, formatElapsed } from './cloud-recording.ts';
import { StartedRecordings } from './started-recordings.ts';

// Failed starts and stops are logged by the code under test, which would clutter the test output.
vi.spyOn(console, 'error').mockImplementation(() => {});
// Started recordings are kept in this storage, so leftovers of one test would be stopped by the
// next.
beforeEach(() => localStorage.clear());

/**
 * Builds real recording objects around a fake service and attaches them, since a start is dropped
 * while detached. Each call acts like a new page: it has its own clock and service but shares
 * `localStorage`. The numeric id 5 reaches `stop` as the string '5'.
 */
function attached() {
  const clock = fakeClock();
  const notices: string[] = [];
  const service = {
    start: vi.fn(async (): Promise<{ id?: number } | null> => ({ id: 5 })),
    stop: vi.fn(async (_id: string) => {}),
    find: vi.fn(async (_channelId: string): Promise<string | undefined> => undefined),
  };
  const started = new StartedRecordings({ service, clock, storage: localStorage });
  const recording = new CloudRecording({ started, clock, toast: (_type, text) => notices.push(text) });
  const start = () => recording.startRecording('g', 'c', '');
  return { clock, notices, service, started, recording, start, detach: recording.attach() };
}

describe('a cloud recording', () => {
  test('is stopped before the session ends, even if its start is still waiting for an answer', async () => {
    const { clock, service, recording, start } = attached();
    service.start.mockImplementation(() => sleep(1000, { clock }).then(() => ({ id: 5 })));
    void start();
    // Lets the start get past its initial `stopRest`, so that the request is already pending when
    // the recording is abandoned.
    await clock.pass(0);
    const stops = recording.abandon().then(() => service.stop.mock.calls);
    await clock.pass(1000);
    expect([await stops, recording.recordingId.get()]).toEqual([[['5']], null]);
  });

  test('doesn’t start while the session is ending', async () => {
    const { service, start } = attached();
    sessionEnd.begin();
    await start();
    // The session state is shared between tests, so it is reset before the assertion, which could
    // throw.
    sessionEnd.cancel();
    expect(service.start).not.toHaveBeenCalled();
  });

  test('starts once for two presses, and counts from the response', async () => {
    const { clock, service, recording, start } = attached();
    service.start.mockImplementation(() => sleep(3000, { clock }).then(() => ({ id: 5 })));
    void Promise.all([start(), start()]);
    await clock.pass(0);
    // The answer takes 3 of these 64 seconds, which leaves 61 counted seconds, shown as "01:01".
    await clock.pass(64_000);
    expect([service.start.mock.calls.length, formatElapsed(recording.elapsed.get())]).toEqual([1, '01:01']);
  });

  // A message from the service is shown as it is. A network error, or an answer without an id,
  // gets the general text.
  test.each([
    [() => Promise.reject({ code: 1, message: '该频道正在录音' }), '该频道正在录音'],
    [() => Promise.reject(new TypeError('Failed to fetch')), '启动录音失败'],
    [async () => ({}), '启动录音失败'],
    [async () => null, '启动录音失败'],
  ])('stays idle when its start fails (%#)', async (answer, notice) => {
    const { notices, service, recording, start } = attached();
    service.start.mockImplementation(answer);
    await start();
    expect([notices, recording.recordingId.get()]).toEqual([[notice], null]);
  });

  // Leaving after the request was sent makes its turn stale. In the other case, 20 seconds exceed
  // the 15 second wait for an answer. Either way the late id is stopped instead of shown, and no
  // timer may remain.
  test.each([
    ['the guild screens were left', 1000, true],
    ['the timeout', 20_000, false],
  ])('is stopped when the start response arrives after %s', async (_, delay, leaves) => {
    const { clock, service, recording, start, detach } = attached();
    service.start.mockImplementation(() => sleep(delay, { clock }).then(() => ({ id: 5 })));
    void start();
    await clock.pass(0);
    if (leaves) detach();
    await clock.pass(delay);
    expect([service.stop.mock.calls, recording.recordingId.get(), clock.waiting]).toEqual([[['5']], null, 0]);
  });

  // A failed stop still clears the shown id, but the recording stays remembered. Both a new start
  // and a detach call `stopRest`, which tries again. Only the first failure gives a notice.
  test.each(['start', 'detach'] as const)('silently retries a failed stop at the next %s', async (next) => {
    const panel = attached();
    await panel.start();
    panel.service.stop.mockRejectedValueOnce(new TypeError('Failed to fetch'));
    await panel.recording.stopRecording();
    expect(panel.recording.recordingId.get()).toBe(null);
    await panel[next]();
    expect([panel.service.stop.mock.calls, panel.notices]).toEqual([[['5'], ['5']], ['停止录音失败']]);
  });

  test('is stopped by the next page after a crash, however often that takes', async () => {
    // This page is never detached, so its recording stays in the storage, as after a crash.
    await attached().start();
    const { clock, service, started } = attached();
    service.stop.mockRejectedValueOnce(new TypeError('Failed to fetch'));
    await started.stopRest();
    await clock.pass(60_000);
    await started.stopRest();
    expect([service.stop.mock.calls, clock.waiting]).toEqual([[['5'], ['5']], 0]);
  });

  // Without an answer or an id the recording may still be running, so it is looked up by its
  // channel. A refusal with status 400 means that nothing was started, so nothing is stopped.
  test.each([
    ['without an answer', () => Promise.reject(new TypeError('Failed to fetch')), [['6']]],
    ['without an id', async () => null, [['6']]],
    ['and refused', () => Promise.reject({ code: 1, status: 400 }), []],
  ])('that was started %s is looked for, and stopped', async (_, answer, stops) => {
    const { clock, service, start } = attached();
    service.start.mockImplementation(answer);
    // The first lookup fails too, so the test also covers its repetition. The id '6' differs from
    // the usual 5, which proves that it came from the lookup.
    service.find.mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValue('6');
    await start();
    await clock.pass(60_000);
    expect(service.stop.mock.calls).toEqual(stops);
  });
});
