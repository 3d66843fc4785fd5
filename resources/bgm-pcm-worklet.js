// Plays the interleaved samples that the page posts. It runs on the audio thread, so it neither waits nor allocates.

/** One second of 48 kHz stereo, which bounds the delay. */
const RING_CAPACITY = 96000;

class BgmPcmProcessor extends AudioWorkletProcessor {
  #ring = new Float32Array(RING_CAPACITY);
  #write = 0;
  #read = 0;
  #fill = 0;
  #closing = false;

  constructor() {
    super();
    this.port.onmessage = ({ data }) => {
      if (data instanceof Float32Array) this.#store(data);
      if (data === 'close') this.#closing = true;
    };
  }

  /** A full ring drops its oldest samples. */
  #store(samples) {
    const overflow = Math.max(0, samples.length + this.#fill - RING_CAPACITY);
    this.#read = (this.#read + overflow) % RING_CAPACITY;
    for (let place = 0; place < samples.length; place++) {
      this.#ring[this.#write] = samples[place];
      this.#write = (this.#write + 1) % RING_CAPACITY;
    }
    this.#fill += samples.length - overflow;
  }

  /** With too few samples for the whole quantum it is silent, and they stay for the next one. */
  process(_inputs, outputs) {
    if (this.#closing) {
      this.port.postMessage('closed');
      return false;
    }
    const output = outputs[0];
    if (!output?.length) return true;
    const frames = output[0].length;
    const need = frames * output.length;
    if (this.#fill < need) {
      for (let channel = 0; channel < output.length; channel++) output[channel].fill(0);
      return true;
    }
    for (let frame = 0; frame < frames; frame++) {
      for (let channel = 0; channel < output.length; channel++) {
        output[channel][frame] = this.#ring[this.#read];
        this.#read = (this.#read + 1) % RING_CAPACITY;
      }
    }
    this.#fill -= need;
    return true;
  }
}

registerProcessor('bgm-pcm-processor', BgmPcmProcessor);
