import { debug } from '../../kit/debug.ts';
import { withTimeOut } from '../../kit/flow.ts';

/** Music is a ready track, or samples of the given format that are fed in later. */
export interface BgmMixOptions {
  track?: MediaStreamTrack;
  sampleRate?: number;
  channels?: number;
  /** 0 to 100. */
  volume?: number;
}

const WORKLET = '/bgm-pcm-worklet.js';
const WORKLET_END_WAIT = 1000;

/** Makes the track that the SDK mixes in. The SDK ignores its own volume for a track, so the gain is applied here. */
export class BgmGraph {
  readonly #options: BgmMixOptions;
  #volume: number;
  #closed = false;
  #context?: AudioContext;
  #gain?: GainNode;
  #worklet?: AudioWorkletNode;
  #output?: MediaStreamTrack;

  constructor(options: BgmMixOptions) {
    this.#options = options;
    this.#volume = options.volume ?? 100;
  }

  async open(): Promise<MediaStreamTrack> {
    const { track, sampleRate, channels } = this.#options;
    if (!track && !(sampleRate && channels)) throw new Error('指定音源模式需提供 sampleRate 和 channels');
    this.#throwIfClosed();
    // Use the samples' rate, so that the worklet never resamples.
    const context = new AudioContext({ sampleRate });
    this.#context = context;
    const source = track
      ? new MediaStreamAudioSourceNode(context, { mediaStream: new MediaStream([track]) })
      : await this.#loadWorklet(context, channels as number);
    const destination = new MediaStreamAudioDestinationNode(context);
    this.#gain = new GainNode(context, { gain: this.#volume / 100 });
    source.connect(this.#gain).connect(destination);
    [this.#output] = destination.stream.getAudioTracks();
    if (!this.#output) throw new Error('未生成伴奏音轨');
    return this.#output;
  }

  async #loadWorklet(context: AudioContext, channels: number): Promise<AudioNode> {
    await context.audioWorklet.addModule(WORKLET);
    this.#throwIfClosed();
    const shape = { numberOfInputs: 0, outputChannelCount: [channels] };
    this.#worklet = new AudioWorkletNode(context, 'bgm-pcm-processor', shape);
    return this.#worklet;
  }

  #throwIfClosed(): void {
    if (this.#closed) throw new Error('The mix was stopped');
  }

  /** The caller keeps its samples: a copy is transferred to the audio thread. */
  feed(samples: Float32Array | readonly number[]): void {
    if (!this.#worklet || samples.length === 0) return;
    const copy = new Float32Array(samples);
    this.#worklet.port.postMessage(copy, [copy.buffer]);
  }

  setVolume(volume: number): void {
    this.#volume = volume;
    if (this.#gain) this.#gain.gain.value = volume / 100;
  }

  close(): void {
    if (this.#closed) return;
    this.#closed = true;
    this.#options.track?.stop();
    this.#output?.stop();
    const [context, worklet] = [this.#context, this.#worklet];
    this.#worklet = undefined;
    if (context) void endWorklet(worklet).then(() => context.close().catch(debug));
  }
}

/** The browser never frees an unfinished processor, its ring buffer or its context, even after the context closes. */
async function endWorklet(worklet: AudioWorkletNode | undefined): Promise<void> {
  if (!worklet) return;
  const { port } = worklet;
  const finished = new Promise((resolve) => {
    port.onmessage = resolve;
  });
  port.postMessage('close');
  await withTimeOut(WORKLET_END_WAIT, () => finished).catch(debug);
  port.close();
  worklet.disconnect();
}
