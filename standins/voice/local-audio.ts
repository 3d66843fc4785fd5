/*
 * Builds a Web Audio graph that merges the microphone and added tracks into a single output track.
 * The microphone passes a voice gain and then a shared gain, while music joins at the shared gain,
 * so the microphone's mute and volume leave music alone. The output track stays the same object
 * while sources come and go. `update` opens the microphone when needed and then applies mute and
 * volume, and its callers have to run it one call at a time because it awaits the capture.
 */
import { ERROR_CODE, RtcError } from './failure.ts';

export interface LocalAudioConfig {
  mute?: boolean | 'microphone';
  option?: { microphoneId?: string; captureVolume?: number };
}

/** The loudness of the samples that pass a node, 0 to 100. */
const meter = (node: AudioNode) => {
  const analyser = new AnalyserNode(node.context, { fftSize: 2048 });
  node.connect(analyser);
  const samples = new Float32Array(analyser.fftSize);
  return () => {
    analyser.getFloatTimeDomainData(samples);
    let peak = 0;
    for (const sample of samples) peak = Math.max(peak, Math.abs(sample));
    // The loudest sample counts whatever its sign: a peak of -0.25 gives 25.
    return Math.round(100 * peak);
  };
};

/** Mixes microphone, music and the sound of a shared screen into one track. */
export class LocalAudio {
  readonly #context = new AudioContext();
  readonly #voice = new GainNode(this.#context);
  readonly #all = new GainNode(this.#context);
  readonly #out = new MediaStreamAudioDestinationNode(this.#context);
  readonly #music = new Map<string, AudioNode>();
  readonly level: () => number;
  #microphone?: { source: AudioNode; stream: MediaStream };
  /**
   * `true` silences the whole mix, and 'microphone' silences the voice only.
   */
  #muted: boolean | 'microphone' = false;
  #volume = 100;

  constructor() {
    this.#voice.connect(this.#all).connect(this.#out);
    this.level = meter(this.#all);
  }

  get track(): MediaStreamTrack {
    return this.#out.stream.getAudioTracks()[0] as MediaStreamTrack;
  }

  /** Whether any audio is being sent: a muted microphone without music counts as none. */
  get audible(): boolean {
    return this.#muted !== true && ((this.capturing && !this.#muted) || this.#music.size > 0);
  }

  get capturing(): boolean {
    return this.#microphone !== undefined;
  }

  /** The microphone before mixing. */
  get captured(): MediaStreamTrack | null {
    return this.#microphone?.stream.getAudioTracks()[0] ?? null;
  }

  async update({ mute = this.#muted, option = {} }: LocalAudioConfig): Promise<void> {
    const { microphoneId, captureVolume = this.#volume } = option;
    // Capture comes first, so a refused device leaves the previous mute and volume in force.
    // Naming a device reopens the microphone even during a capture.
    if (!this.#microphone || microphoneId) await this.#capture(microphoneId);
    this.#muted = mute;
    this.#volume = captureVolume;
    if (this.captured) this.captured.enabled = !mute;
    this.#voice.gain.value = mute ? 0 : captureVolume / 100;
    this.#all.gain.value = mute === true ? 0 : 1;
  }

  async #capture(deviceId?: string): Promise<void> {
    // `exact` makes the request fail instead of falling back to another device.
    const audio = deviceId && deviceId !== 'default' ? { deviceId: { exact: deviceId } } : true;
    const stream = await navigator.mediaDevices.getUserMedia({ audio }).catch((error) => {
      throw new RtcError(ERROR_CODE.DEVICE_ERROR, String(error));
    });
    // The old microphone is let go only once the new one is granted, so a failed switch keeps it
    // running.
    this.#release();
    const source = new MediaStreamAudioSourceNode(this.#context, { mediaStream: stream });
    source.connect(this.#voice);
    this.#microphone = { source, stream };
  }

  #release(): void {
    this.#microphone?.source.disconnect();
    for (const track of this.#microphone?.stream.getTracks() ?? []) track.stop();
  }

  addMusic(id: string, track: MediaStreamTrack): void {
    const source = new MediaStreamAudioSourceNode(this.#context, { mediaStream: new MediaStream([track]) });
    source.connect(this.#all);
    this.#music.set(id, source);
  }

  removeMusic(id: string): void {
    this.#music.get(id)?.disconnect();
    this.#music.delete(id);
  }

  /** Music and shared sound keep playing. */
  stopMicrophone(): void {
    this.#release();
    this.#microphone = undefined;
    // A full mute would otherwise go on silencing the music. The volume is kept for the next
    // start.
    this.#muted = false;
    this.#all.gain.value = 1;
  }

  close(): void {
    this.stopMicrophone();
    if (this.#context.state !== 'closed') void this.#context.close();
  }
}
