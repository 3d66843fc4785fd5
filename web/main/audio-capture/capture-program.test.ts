import { describe, expect, onTestFinished, test, vi } from 'vitest';
import type { CapturedSound } from '../../../bridge/payloads.ts';
import { CaptureProgram } from './capture-program.ts';

/** The capture of this process's audio, with a script of Node.js in the program's place. */
function captureWith(script: string, option = '-e') {
  const program = new CaptureProgram(process.execPath, option, script);
  onTestFinished(() => program.stop());
  const heard: CapturedSound[] = [];
  return { program, heard, start: () => program.start(process.pid, (sound) => heard.push(sound)) };
}

/** On a busy machine a script starts slowly. */
const soon = { timeout: 15_000 };

const WAITS = 'process.stdin.resume();';
const reports = (text: string) =>
  `${WAITS} process.stdin.on('end', () => process.stdout.write(Buffer.from('${text}', 'utf16le')));`;
/** Writes its process id as a frame. */
const PLAYS = `${WAITS} const frame = Buffer.alloc(4); frame.writeInt32LE(process.pid); process.stdout.write(frame);`;

async function firstPid(heard: CapturedSound[]): Promise<number> {
  const { buffer } = await vi.waitFor(() => heard[0] ?? expect.fail('nothing heard'), soon);
  const samples = Int16Array.from(buffer, (sample) => sample * 0x8000);
  return new Int32Array(samples.buffer)[0] ?? 0;
}
const isGone = (pid: number) => vi.waitFor(() => expect(() => process.kill(pid, 0)).toThrow('ESRCH'), soon);

describe('the program that captures audio', () => {
  test.concurrent.each([
    ['has started once it plays', PLAYS, true],
    ['has started for a process that is silent', WAITS, true],
    ['fails when the system refuses', reports('Failed to start capture\\n0x88890008'), false],
    ['fails when it hangs', 'setInterval(() => {}, 1000)', false],
  ])('%s', async (_case, script, started) => {
    const { program, start } = captureWith(script);
    expect([await start(), program.isRunning]).toEqual([started, started]);
  });

  test('fails for a process that is gone, without its file, and when it exits at once', async () => {
    vi.spyOn(console, 'error').mockReturnValue();
    const { program } = captureWith(PLAYS);
    for (const pid of [0, -1, 1.5, 0x7ffffffc]) expect(await program.start(pid, () => {})).toBe(false);
    expect(await new CaptureProgram('no such program').start(process.pid, () => {})).toBe(false);
    expect(await captureWith('', '--no-such-option').start()).toBe(false);
  });

  test('plays whole frames, however the output is split, until it exits', async () => {
    const { program, heard, start } = captureWith(`
      const frames = Buffer.from([0, 64, 0, 192, 0, 32, 0, 128]);
      process.stdout.write(frames.subarray(0, 5));
      setTimeout(() => process.stdout.write(frames.subarray(5, 7)), 100);
      setTimeout(() => process.stdout.write(frames.subarray(7)), 200);`);
    expect(await start()).toBe(true);
    await vi.waitFor(() => expect(program.isRunning).toBe(false), soon);
    expect(heard.flatMap(({ buffer }) => [...buffer])).toEqual([0.5, -0.5, 0.25, -1]);
    for (const { buffer, ...format } of heard) {
      expect([buffer.length % 2, format]).toEqual([0, { sampleRate: 48_000, channels: 2 }]);
    }
  });

  test('ends with the next start and with a stop', async () => {
    const { program, heard, start } = captureWith(PLAYS);
    await start();
    const first = await firstPid(heard);
    heard.length = 0;
    expect(await Promise.all([start(), start()])).toEqual([false, true]);
    await isGone(first);
    const last = await firstPid(heard);
    program.stop();
    expect(program.isRunning).toBe(false);
    await isGone(last);
  });
});
