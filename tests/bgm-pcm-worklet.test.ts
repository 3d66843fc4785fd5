import { readFileSync } from 'node:fs';
import { runInNewContext } from 'node:vm';
import { describe, expect, test } from 'vitest';

interface Processor {
  port: { onmessage(event: { data: unknown }): void };
  process(inputs: [], outputs: Float32Array[][]): boolean;
}

/** Sends the messages to a new processor and returns its output for one stereo quantum of two frames. */
function played(messages: unknown[]): number[][] {
  const output = [Float32Array.of(9, 9), Float32Array.of(9, 9)];
  runInNewContext(readFileSync('resources/bgm-pcm-worklet.js', 'utf8'), {
    Float32Array,
    AudioWorkletProcessor: class {
      port = {};
    },
    registerProcessor(_name: string, Type: new () => Processor) {
      const processor = new Type();
      for (const data of messages) processor.port.onmessage({ data });
      processor.process([], [output]);
    },
  });
  return output.map((channel) => [...channel]);
}

const counting = (length: number, first = 1) => Float32Array.from({ length }, (_, place) => first + place);

describe('the music worklet', () => {
  test.each([
    ['de-interleaves the channels', [counting(3), 'noise', counting(1, 4)], '1,3,2,4'],
    ['is silent without a whole quantum', [counting(3)], '0,0,0,0'],
    [
      'drops the oldest samples when the ring buffer is full',
      [counting(95_000), counting(2000)],
      '1001,1003,1002,1004',
    ],
    [
      'keeps the end of a chunk longer than the ring buffer',
      [counting(10), counting(200_000)],
      '104001,104003,104002,104004',
    ],
  ])('%s', (_, messages, samples) => expect(played(messages).join()).toBe(samples));
});
