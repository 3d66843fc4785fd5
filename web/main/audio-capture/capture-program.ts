import { type ChildProcessByStdio, spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import { text } from 'node:stream/consumers';
import type { CapturedSound } from '../../../bridge/payloads.ts';
import { sleep } from '../sleep.ts';

/** Its file, in node_modules and in the resources of the installed application. */
export const CAPTURE_PROGRAM = 'application-loopback/bin/win32-x64/ApplicationLoopback.exe';

type Program = ChildProcessByStdio<Writable, Readable, Readable>;

const SAMPLE_RATE = 48_000;
const CHANNELS = 2;
const SAMPLE_BYTES = 2;
const FRAME_BYTES = CHANNELS * SAMPLE_BYTES;

const QUIET_MS = 1000;
const REPORT_LIMIT_MS = 3000;
const FAILURE = 'Failed to start capture';

/** Played ahead of sound that sets in: without this reserve, each block that comes a little late would crackle. */
const LEAD_MS = 100;

/**
 * Runs the program that captures the audio of a process and its children. It writes 16-bit samples to its output, but
 * nothing while they are silent, and ends with its input: so it doesn't outlive a crash of this process.
 */
export class CaptureProgram {
  readonly #command: string;
  readonly #args: readonly string[];
  #running: Program | undefined;
  /** Incremented by a stop, which makes earlier starts stale. */
  #generation = 0;

  constructor(command: string, ...args: string[]) {
    this.#command = command;
    this.#args = args;
  }

  get isRunning(): boolean {
    return this.#running !== undefined;
  }

  /** Replaces the current capture. Resolves to false if the new one fails, or is stopped before it has started. */
  async start(pid: number, onSound: (sound: CapturedSound) => void): Promise<boolean> {
    this.stop();
    if (!isAlive(pid)) return false;
    const generation = this.#generation;
    const isStale = () => generation !== this.#generation;

    let program = this.#launch(pid);
    if (!program) return false;
    const output = await firstOutput(program);
    // The process is silent, or the start has failed: the program reports that only when its input ends.
    const failed = output === 'ended' || (output === 'none' && (await hasFailed(program)));
    if (isStale()) return false;
    if (failed) {
      this.stop();
      return false;
    }
    if (output === 'none') program = this.#launch(pid);
    const hear = framesTo(onSound);
    program?.stdout.on('data', (bytes: Buffer) => {
      if (!isStale()) hear(bytes);
    });
    return program !== undefined;
  }

  stop(): void {
    this.#generation += 1;
    this.#running?.kill();
    this.#running = undefined;
  }

  #launch(pid: number): Program | undefined {
    const forget = () => {
      if (program === this.#running) this.#running = undefined;
    };
    const fail = (error: unknown) => {
      console.error('[AudioCapture] 采集程序启动失败:', error);
      forget();
    };
    let program: Program | undefined;
    try {
      program = spawn(this.#command, [...this.#args, String(pid)], {
        stdio: ['pipe', 'pipe', 'pipe'],
        windowsHide: true,
      });
      program.on('exit', forget).on('error', fail);
      this.#running = program;
    } catch (error) {
      fail(error); // Windows refuses a damaged file at once, and one that a virus scanner blocks
    }
    return program;
  }
}

function isAlive(pid: number): boolean {
  try {
    return pid > 0 && process.kill(pid, 0);
  } catch (error) {
    return (error as NodeJS.ErrnoException).code === 'EPERM'; // alive, but with more rights
  }
}

function firstOutput({ stdout }: Program): Promise<'sound' | 'none' | 'ended'> {
  const output = once(stdout, 'readable').then(() => (stdout.readableLength > 0 ? 'sound' : 'ended'));
  return Promise.race([output, sleep(QUIET_MS).then(() => 'none' as const)]);
}

/**
 * Ends the program's input, on which it always writes to its error output, and then reports a failed start on the other.
 * Its exit code says nothing: it can crash after that.
 */
async function hasFailed(program: Program): Promise<boolean> {
  const hung = setTimeout(() => program.kill(), REPORT_LIMIT_MS);
  program.stdin.end();
  const [report, farewell] = await Promise.all([text(program.stdout), text(program.stderr)]);
  clearTimeout(hung);
  return farewell === '' || report.replaceAll('\0', '').startsWith(FAILURE); // the report is in UTF-16
}

/** Converts the output to samples from -1 to 1; its chunks can end inside a frame. */
function framesTo(onSound: (sound: CapturedSound) => void): (bytes: Buffer) => void {
  const send = (buffer: Float32Array) => onSound({ buffer, sampleRate: SAMPLE_RATE, channels: CHANNELS });
  let rest = Buffer.alloc(0);
  let last = -Infinity;
  return (added) => {
    const bytes = Buffer.concat([rest, added]);
    const end = bytes.length - (bytes.length % FRAME_BYTES);
    rest = bytes.subarray(end);
    if (end === 0) return;
    const buffer = new Float32Array(end / SAMPLE_BYTES);
    for (let place = 0; place < buffer.length; place += 1) {
      buffer[place] = bytes.readInt16LE(place * SAMPLE_BYTES) / 0x8000;
    }
    const now = performance.now();
    if (now - last > LEAD_MS) send(new Float32Array((SAMPLE_RATE * CHANNELS * LEAD_MS) / 1000));
    last = now;
    send(buffer);
  };
}
