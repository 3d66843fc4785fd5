import { debug } from '../../kit/debug.ts';
import { type Disposables, disposables } from '../../kit/disposables.ts';
import { createStore } from '../../kit/store.ts';
import { stopTracks } from '../rtc/capture-desktop.ts';

export type MeterStatus = 'idle' | 'starting' | 'listening' | 'error';

interface MeterListener {
  /** Called once the microphone is open; device labels are readable from then on. */
  onOpen?(): void;
  onFail?(error: unknown): void;
}

/** The loudness, from 0 to 1, of byte samples centred on 128. */
export function levelOf(samples: Uint8Array): number {
  let sum = 0;
  for (let place = 0; place < samples.length; place++) sum += (((samples[place] as number) - 128) / 128) ** 2;
  return samples.length === 0 ? 0 : Math.min(1, 2.2 * Math.sqrt(sum / samples.length));
}

/** Measures a microphone's level on every frame, with its own capture, separate from a call's. */
export class MicLevelMeter {
  readonly level = createStore(0);
  readonly status = createStore<MeterStatus>('idle');

  /** An empty id is the default input. Returns a function that releases the microphone. */
  start(deviceId: string, { onOpen, onFail }: MeterListener = {}): () => void {
    const run = disposables();
    run.add(() => this.level.set(0));
    this.status.set('starting');
    this.#listen(run, deviceId).then(
      () => {
        if (run.disposed) return;
        this.status.set('listening');
        onOpen?.();
      },
      (error) => {
        if (run.disposed) return;
        run.dispose();
        this.status.set('error');
        onFail?.(error);
      },
    );
    return () => {
      run.dispose();
      this.status.set('idle');
    };
  }

  async #listen(run: Disposables, deviceId: string): Promise<void> {
    const audio = deviceId ? { deviceId: { exact: deviceId } } : true;
    const stream = await navigator.mediaDevices.getUserMedia({ audio });
    run.add(() => stopTracks(stream));
    if (run.disposed) return;
    const context = new AudioContext();
    run.add(() => void context.close().catch(debug));
    const analyser = new AnalyserNode(context, { fftSize: 512 });
    context.createMediaStreamSource(stream).connect(analyser);
    const samples = new Uint8Array(analyser.frequencyBinCount);
    const measure = () => {
      frame = requestAnimationFrame(measure);
      analyser.getByteTimeDomainData(samples);
      this.level.set(levelOf(samples));
    };
    let frame = requestAnimationFrame(measure);
    run.add(() => cancelAnimationFrame(frame));
  }
}
