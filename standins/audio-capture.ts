// Stand-in for the per-program audio capture module: two fake programs, each playing its own tone.
import type { AudioCapture } from '../web/main/audio-capture/audio-capture.ts';

const PROGRAMS = [
  { pid: 4101, name: '云雀音乐', tone: 440 },
  { pid: 4102, name: '晚风电台', tone: 330 },
];
const SAMPLE_RATE = 48_000;
const CHANNELS = 2;
const BLOCK_MS = 100;
const LOUDNESS = 0.2;

let timer: NodeJS.Timeout | undefined;

export default {
  isPlatformSupported: () => true,
  checkPermission: () => ({ status: 'authorized' }),
  requestPermission: () => ({ status: 'authorized' }),
  getProcessList: () => PROGRAMS.map(({ pid, name }) => ({ pid, name })),
  // Stops the running capture before looking up the pid, so one timer at most exists and an
  // unknown pid both ends the old capture and returns false.
  startCapture(pid, onSound) {
    this.stopCapture();
    const program = PROGRAMS.find((candidate) => candidate.pid === pid);
    if (!program) return false;
    const started = performance.now();
    let frame = 0;
    timer = setInterval(() => {
      // Derive the frame count from the elapsed time, since timers fire late.
      const frames = Math.round(((performance.now() - started) / 1000) * SAMPLE_RATE) - frame;
      // A first tick at 130 ms gives 6240 frames, so 12480 samples; a second at 200 ms gives the
      // remaining 3360 frames.
      const buffer = new Float32Array(frames * CHANNELS);
      for (let place = 0; place < buffer.length; place += 1) {
        // Places 0 and 1 share a frame, so both channels carry the same value. Counting on from
        // `frame` keeps the wave unbroken between blocks.
        const at = frame + Math.floor(place / CHANNELS);
        buffer[place] = LOUDNESS * Math.sin((2 * Math.PI * program.tone * at) / SAMPLE_RATE);
      }
      frame += frames;
      onSound({ buffer, sampleRate: SAMPLE_RATE, channels: CHANNELS });
    }, BLOCK_MS);
    return true;
  },
  stopCapture() {
    clearInterval(timer);
    // `isCapturing` reads this variable, so clearing the interval alone isn't enough.
    timer = undefined;
  },
  isCapturing: () => timer !== undefined,
} satisfies AudioCapture;
