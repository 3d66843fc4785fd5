// The twelve cues: short and soft, each a few plucked notes on the same scale. Synthesised here, written as MP3.
import { spawnSync } from 'node:child_process';
import { mkdirSync } from 'node:fs';

interface Note {
  /** Seconds from the cue's start. */
  at: number;
  /** Hertz. */
  pitch: number;
  /**
   * Seconds until the note has faded to silence.
   */
  length: number;
  /**
   * Factor on the volume; 1 if left out.
   */
  loud?: number;
  /** Hertz at the note's end, for a slide. */
  to?: number;
}

/**
 * A pentatonic scale in hertz; a 2 marks the same note an octave higher, so C2 is twice C.
 */
const [C, D, E, G, A, C2, E2, G2] = [523.25, 587.33, 659.25, 783.99, 880, 1046.5, 1318.5, 1568] as const;

const cues: Record<string, Note[]> = {
  'message-sent': [{ at: 0, pitch: G, to: C2, length: 0.12, loud: 0.5 }],
  'message-received': [
    { at: 0, pitch: E2, length: 0.22 },
    { at: 0.09, pitch: C2, length: 0.34 },
  ],
  'voice-joined': [
    { at: 0, pitch: C, length: 0.3 },
    { at: 0.1, pitch: G, length: 0.3 },
    { at: 0.2, pitch: C2, length: 0.5 },
  ],
  'voice-left': [
    { at: 0, pitch: C2, length: 0.3 },
    { at: 0.1, pitch: G, length: 0.3 },
    { at: 0.2, pitch: C, length: 0.5 },
  ],
  'user-joined': [
    { at: 0, pitch: A, length: 0.2, loud: 0.7 },
    { at: 0.08, pitch: E2, length: 0.3, loud: 0.7 },
  ],
  'user-left': [
    { at: 0, pitch: E2, length: 0.2, loud: 0.7 },
    { at: 0.08, pitch: A, length: 0.3, loud: 0.7 },
  ],
  'mic-on': [
    { at: 0, pitch: D, length: 0.09 },
    { at: 0.06, pitch: A, length: 0.16 },
  ],
  'mic-off': [
    { at: 0, pitch: A, length: 0.09 },
    { at: 0.06, pitch: D, length: 0.16 },
  ],
  'mic-muted': [
    { at: 0, pitch: D, length: 0.12 },
    { at: 0.1, pitch: D, length: 0.16 },
  ],
  'speaker-muted': [{ at: 0, pitch: G, to: C, length: 0.26 }],
  'voice-interaction': [
    { at: 0, pitch: G2, length: 0.14, loud: 0.5 },
    { at: 0.06, pitch: E2, length: 0.2, loud: 0.5 },
  ],
  error: [
    { at: 0, pitch: E, length: 0.16 },
    { at: 0.12, pitch: C, length: 0.3 },
  ],
};

const RATE = 44_100;

function samples(notes: Note[]): Float32Array {
  // The cue lasts until its latest note ends, which need not be the last one listed.
  const end = Math.max(...notes.map((note) => note.at + note.length));
  // The extra 0.05 seconds leave a short silence after the last note. `message-sent` gets 0.17
  // seconds, about 7,497 samples.
  const out = new Float32Array(Math.ceil((end + 0.05) * RATE));
  for (const { at, pitch, length, to = pitch, loud = 1 } of notes) {
    const total = Math.round(length * RATE);
    let turn = 0;
    for (let i = 0; i < total; i += 1) {
      const along = i / total;
      // Adds up the turns sample by sample instead of multiplying pitch by time, so a slide bends
      // smoothly without jumps in the wave.
      turn += (pitch + (to - pitch) * along) / RATE;
      // Rises over 4 ms, about 176 samples, then decays. The last factor brings the note down to
      // zero, since a sudden start or stop would click.
      const shape = Math.min(1, i / (0.004 * RATE)) * Math.exp(-5 * along) * (1 - along);
      // An overtone an octave up at a quarter of the strength; it dies away sooner, which gives
      // the plucked sound.
      const tone = Math.sin(2 * Math.PI * turn) + 0.25 * Math.sin(4 * Math.PI * turn) * Math.exp(-9 * along);
      const index = Math.round(at * RATE) + i;
      // Adds rather than assigns, because notes overlap. One note peaks below 0.4, so two together
      // stay within the range of 1.
      out[index] = (out[index] ?? 0) + tone * shape * loud * 0.32;
    }
  }
  return out;
}

/** Writes every cue into the folder; ffmpeg has to be on the path. */
export function writeSounds(folder: string): void {
  mkdirSync(folder, { recursive: true });
  for (const [name, notes] of Object.entries(cues)) {
    const input = Buffer.from(samples(notes).buffer);
    // Raw samples carry no header, so rate, sample format and channel count must be stated before
    // `-i`.
    const format = [
      '-f',
      'f32le',
      '-ar',
      String(RATE),
      '-ac',
      '1',
      '-i',
      'pipe:0',
      '-codec:a',
      'libmp3lame',
      '-b:a',
      '96k',
    ];
    const { status, stderr } = spawnSync('ffmpeg', ['-y', '-loglevel', 'error', ...format, `${folder}/${name}.mp3`], {
      input,
    });
    // The status is null if ffmpeg could not be started, so that ends here too. Cues written
    // before the failure stay in the folder.
    if (status !== 0) throw new Error(`ffmpeg: ${stderr}`);
  }
}
