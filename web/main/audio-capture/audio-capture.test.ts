/*
 * Tests the audio capture through the desktop process, by sending the messages that the main
 * window would send. Each test begins with one subscriber and a running capture, then checks what
 * the window receives or whether the capture has ended.
 */
import { expect, test, vi } from 'vitest';
import { startSignedIn, stopTime } from '../../../tests/helpers/desktop-process.ts';

stopTime();

/** Starts the desktop process, and captures the first program for one subscriber. */
async function startCapturing() {
  const desktop = await startSignedIn();
  const ask = (action: string, ...args: unknown[]) =>
    desktop.say('MainWindow', `process-audio-capture:${action}`, ...args);
  // The capture module loads asynchronously at start-up.
  const [program] = await vi.waitFor(() => ask('get-process-list') as { pid: number }[], { timeout: 15_000 });
  ask('on-audio-data', 'first');
  // The first start is refused, and must not prevent the second.
  expect([ask('start-capture', 1), ask('start-capture', program?.pid)]).toEqual([false, true]);
  return { ...desktop, ask };
}

test('a program’s audio goes to its subscribers', async () => {
  const { windows, pass } = await startCapturing();
  await pass(100);
  const [channel, sound] = windows.MainWindow?.webContents.sent.at(-1) ?? [];
  expect([channel, sound]).toEqual([
    'process-audio-capture:on-audio-data:first',
    { buffer: expect.any(Float32Array), sampleRate: 48_000, channels: 2 },
  ]);
  // 100 ms of stereo sound: 48,000 × 2 × 0.1 = 9600 samples.
  expect((sound as { buffer: Float32Array }).buffer).toHaveLength(9600);
});

test.each([
  ['unsubscribes', 'process-audio-capture:off-audio-data', 'first'],
  ['unsubscribes from everything', 'process-audio-capture:off-all', 'audio-data'],
  ['signs out', 'auth:logout', ''],
])('the capture stops, without waiting for a sound, when the last subscriber %s', async (_case, channel, given) => {
  const { say, ask, pass } = await startCapturing();
  const { default: capture } = await import('./windows-capture.ts');
  ask('on-audio-data', 'second');
  ask('off-audio-data', 'second');
  // One of two subscribers has left, and the capture goes on: it ends only when the set of
  // listeners is empty.
  expect(capture.isCapturing()).toBe(true);
  say('MainWindow', channel, given);
  // Lets pending work finish without advancing the time, so the stop can't depend on a later
  // sound.
  await pass(0);
  expect(capture.isCapturing()).toBe(false);
});

test('quitting stops the capture', async () => {
  const { app, ask } = await startCapturing();
  app.emit('will-quit', {});
  expect(ask('is-capturing')).toBe(false);
});
