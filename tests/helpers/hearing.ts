// Measures what a page hears from the other users in a room.
import type { Page } from 'playwright-core';

/** The fake microphone peaks at 1, the stand-in's music and system sound at 0.2. */
export type Sound = 'nothing' | 'music' | 'microphone';

const soundOf = (peak: number): Sound => (peak > 0.5 ? 'microphone' : peak > 0.05 ? 'music' : 'nothing');

/** Runs in the page, so it can't refer to anything outside. */
function measure() {
  const players = new Set<HTMLMediaElement>();
  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    players.add(this);
    return play.call(this);
  };
  const context = new AudioContext();
  // The window of 0.7 s is longer than the pause between two readings and between two beeps of the fake microphone.
  const analyser = new AnalyserNode(context, { fftSize: 32768 });
  const samples = new Float32Array(analyser.fftSize);
  const connected = new Map<MediaStreamTrack, AudioNode>();
  const peaks = { latest: 0, highest: 0 };
  setInterval(() => {
    const audible = [...players]
      .filter(({ muted, paused }) => !muted && !paused)
      .flatMap(({ srcObject }) => (srcObject instanceof MediaStream ? srcObject.getAudioTracks() : []));
    for (const [track, node] of connected) {
      if (audible.includes(track)) continue;
      node.disconnect();
      connected.delete(track);
    }
    for (const track of audible) {
      if (connected.has(track)) continue;
      const node = new MediaStreamAudioSourceNode(context, { mediaStream: new MediaStream([track]) });
      connected.set(track, node.connect(analyser) && node);
    }
    analyser.getFloatTimeDomainData(samples);
    peaks.latest = samples.reduce((peak, sample) => Math.max(peak, sample), 0);
    peaks.highest = Math.max(peaks.highest, peaks.latest);
  }, 100);
  return peaks;
}

export interface Hearing {
  /** The loudest sound of the last moment. */
  now(): Promise<Sound>;
  /** The loudest sound while `work` runs and for two seconds after it. */
  during(work: () => Promise<unknown>): Promise<Sound>;
}

/** Call it before the page joins. */
export async function startHearing(page: Page): Promise<Hearing> {
  const peaks = await page.evaluateHandle(measure);
  return {
    now: async () => soundOf(await peaks.evaluate(({ latest }) => latest)),
    async during(work) {
      await peaks.evaluate((all) => Object.assign(all, { highest: 0 }));
      await work();
      await page.waitForTimeout(2000);
      return soundOf(await peaks.evaluate(({ highest }) => highest));
    },
  };
}
