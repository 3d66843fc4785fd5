/*
 * Tests CaptureProgram with real child processes: Node.js runs a short script that behaves as the
 * capture program would. The scripts imitate its contract, which is to write samples to the
 * output, to end with the input, and to say something on the error output when that happens. The
 * tests collect the sounds passed to the callback, and tell the inserted silence from the script's
 * own output by whether any sample differs from zero.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import type { CapturedSound } from '../../../bridge/payloads.ts';
import { sleep } from '../sleep.ts';
import { CaptureProgram } from './capture-program.ts';

/** The capture of this process's audio, with a script of Node.js in the program's place. */
function captureWith(script: string, { option = '-e', afterwards = onTestFinished } = {}) {
  // CaptureProgram appends the process id to these arguments; the scripts ignore it.
  const program = new CaptureProgram(process.execPath, option, script);
  // Concurrent tests pass in the hook of their own context, since the global one can't tell which
  // of them is running.
  afterwards(() => program.stop());
  const heard: CapturedSound[] = [];
  return { program, heard, start: () => program.start(process.pid, (sound) => heard.push(sound)) };
}

/** On a busy machine a script starts slowly. */
const soon = { timeout: 15_000 };

/** The program does so when its input ends. */
const SAYS_GOODBYE = `process.on('exit', () => console.error('The input has ended'));`;
/**
 * Reading the input keeps the script alive until that input ends. The goodbye matters: a program
 * that ends without one counts as failed.
 */
const WAITS = `${SAYS_GOODBYE} process.stdin.resume();`;
const reports = (text: string) =>
  `${WAITS} process.stdin.on('end', () => process.stdout.write(Buffer.from('${text}', 'utf16le')));`;
/** Writes its process id as a frame. */
const PLAYS = `${WAITS} const frame = Buffer.alloc(4); frame.writeInt32LE(process.pid); process.stdout.write(frame);`;

const isSound = ({ buffer }: CapturedSound) => buffer.some((sample) => sample !== 0);
const soundsOf = (heard: CapturedSound[]) => heard.filter(isSound);

/**
 * Puts the process id together again from the two samples of its frame. For 70,000 the script's
 * bytes hold 4464 and 1; these arrive divided by 32,768, are multiplied back, and give 1 × 65,536
 * + 4464.
 */
async function firstPid(heard: CapturedSound[]): Promise<number> {
  const { buffer } = await vi.waitFor(() => soundsOf(heard)[0] ?? expect.fail('nothing heard'), soon);
  const samples = Int16Array.from(buffer, (sample) => sample * 0x8000);
  return new Int32Array(samples.buffer)[0] ?? 0;
}
/**
 * Signal 0 ends nothing and only asks whether the process exists.
 */
const isGone = (pid: number) => vi.waitFor(() => expect(() => process.kill(pid, 0)).toThrow('ESRCH'), soon);

describe('the program that captures audio', () => {
  // A silent program is put to the test after one second by ending its input. The waiting script
  // says goodbye and so passes; the hanging one is killed three seconds later, and the last one
  // ends by itself after 1.5 seconds, both without a goodbye.
  test.concurrent.for([
    ['has started once it plays', PLAYS, true],
    ['has started for a process that is silent', WAITS, true],
    ['fails when the system refuses', reports('Failed to start capture\\n0x88890008'), false],
    ['fails when it hangs', 'setInterval(() => {}, 1000)', false],
    ['fails when it takes long to find that it can’t run', 'setTimeout(() => {}, 1500)', false],
  ] as const)('%s', async ([, script, started], { onTestFinished: afterwards }) => {
    const { program, start } = captureWith(script, { afterwards });
    expect([await start(), program.isRunning]).toEqual([started, started]);
  });

  test.concurrent('plays a process that was silent at the start', async ({ onTestFinished: afterwards }) => {
    // The first run is ended after one second, before it plays, as the unreferenced timer doesn't
    // keep it alive. The second keeps its input, and writes 'loud', four bytes and so exactly one
    // frame.
    const script = `${WAITS} setTimeout(() => process.stdout.write('loud'), 1500).unref()`;
    const { heard, start } = captureWith(script, { afterwards });
    expect(await start()).toBe(true);
    await vi.waitFor(() => expect(soundsOf(heard)).toHaveLength(1), soon);
  });

  test('plays a process that has more rights', async () => {
    const { start } = captureWith(PLAYS);
    // Only the check whether the process is alive gets this error, which stands for a process that
    // exists but can't be signalled.
    vi.spyOn(process, 'kill').mockImplementationOnce(() => {
      throw Object.assign(new Error(), { code: 'EPERM' });
    });
    expect(await start()).toBe(true);
  });

  test('fails for a process that is gone, without its file, and when it exits at once', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { program } = captureWith(PLAYS);
    // Zero and negative ids are turned down before any signal is sent; for the other two, the
    // signal call itself throws.
    for (const pid of [0, -1, 1.5, 0x7ffffffc]) expect(await program.start(pid, () => {})).toBe(false);
    // The second path fails in the call itself, as Windows does for a file that a virus scanner blocks.
    for (const path of ['no such program', `${process.execPath}/program`]) {
      expect(await new CaptureProgram(path).start(process.pid, () => {})).toBe(false);
    }
    // Node.js rejects the option and exits, so the output ends without a byte.
    expect(await captureWith('', { option: '--no-such-option' }).start()).toBe(false);
  });

  test('plays whole frames, however the output is split, until it exits', async () => {
    const { program, heard, start } = captureWith(`${SAYS_GOODBYE}
      const frames = Buffer.from([0, 64, 0, 192, 0, 32, 0, 128]);
      process.stdout.write(frames.subarray(0, 5));
      setTimeout(() => process.stdout.write(frames.subarray(5, 7)), 100);
      setTimeout(() => process.stdout.write(frames.subarray(7)), 200);`);
    expect(await start()).toBe(true);
    await vi.waitFor(() => expect(program.isRunning).toBe(false), soon);
    // Each sample is a little-endian pair: 0, 64 is 16,384, and divided by 32,768 gives 0.5. The
    // first write holds one frame and a byte of the next; the second completes nothing, and the
    // third completes the other frame.
    expect(soundsOf(heard).flatMap(({ buffer }) => [...buffer])).toEqual([0.5, -0.5, 0.25, -1]);
    for (const { buffer, ...format } of heard) {
      expect([buffer.length % 2, format]).toEqual([0, { sampleRate: 48_000, channels: 2 }]);
    }
  });

  test('puts a reserve of silence ahead of sound that sets in or returns, and nowhere else', async () => {
    // A faked clock sets the gap between sounds, while the script keeps writing in real time.
    const now = vi.spyOn(performance, 'now');
    onTestFinished(() => now.mockRestore());
    const { heard, start } = captureWith(`${WAITS} setInterval(() => process.stdout.write('loud'), 20).unref()`);
    // The silence needs a gap of more than 100 ms: from 0 to 100 is not enough, from 100 to 201
    // is.
    for (const [time, setsIn] of [
      [0, true],
      [100, false],
      [201, true],
    ] as const) {
      now.mockReturnValue(time);
      // Emptied in place, because the callback of the running capture keeps adding to this same
      // array.
      heard.length = 0;
      if (time === 0) await start();
      await vi.waitFor(() => expect(heard.length).toBeGreaterThan(3), soon);
      // Only the first block may be silent, and only where sound sets in.
      expect(heard.map(isSound)).toEqual(heard.map((_, place) => place > 0 || !setsIn));
      if (setsIn) expect(heard[0]?.buffer).toHaveLength(9600);
    }
  });

  test('is silent after a stop, whatever the program has already written', async () => {
    const { program } = captureWith(`${WAITS} process.stdout.write(Buffer.alloc(1e6, 1))`);
    // The first call brings the silent reserve, so the stop comes with the second, in the middle
    // of the output.
    const hear = vi.fn((sound: CapturedSound) => isSound(sound) && program.stop());
    await program.start(process.pid, hear);
    await vi.waitFor(() => expect(program.isRunning).toBe(false), soon);
    // Leaves time for the rest of the output to arrive, which must not reach the callback.
    await sleep(200);
    expect(hear).toHaveBeenCalledTimes(2);
  });

  test('ends with the next start and with a stop', async () => {
    const { program, heard, start } = captureWith(PLAYS);
    await start();
    const first = await firstPid(heard);
    heard.length = 0;
    // The second call stops the first before it has started, so the first resolves to false.
    expect(await Promise.all([start(), start()])).toEqual([false, true]);
    await isGone(first);
    const last = await firstPid(heard);
    program.stop();
    expect(program.isRunning).toBe(false);
    await isGone(last);
  });
});
