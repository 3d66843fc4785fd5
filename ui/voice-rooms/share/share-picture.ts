// Attaches a shared screen's video to an element, and detaches it again.
import { debug } from '../../kit/debug.ts';
import { type Clock, systemClock, withTimeOut } from '../../kit/flow.ts';
import { type RoomAdapter, rtc } from '../../voice/rtc/adapter.ts';

const FIRST_STILL_AFTER = 800;
const STILL_EVERY = 30_000;
/** How long a hanging start or stop may block the next view of the same sharer. */
const PATIENCE = 5000;

type Views = Pick<
  RoomAdapter,
  'startRemoteVideo' | 'stopRemoteVideo' | 'getVideoSnapshot' | 'getLocalScreenVideoTrack'
>;

/** Each method returns a cleanup function; no callback fires after it is called. */
export class SharePictures {
  readonly #views: Views;
  readonly #clock: Clock;
  /** A sharer has one remote view: the next one starts only when the one before has stopped. */
  readonly #stopping = new Map<string, Promise<void>>();

  constructor(views: Views, clock: Clock = systemClock) {
    this.#views = views;
    this.#clock = clock;
  }

  showLocal(host: HTMLElement, onReady: () => void): () => void {
    const track = this.#views.getLocalScreenVideoTrack();
    if (!track) {
      debug('[ScreenShareTile] 本地辅流 track 未就绪');
      return () => {};
    }
    const video = document.createElement('video');
    Object.assign(video, { autoplay: true, muted: true, playsInline: true, srcObject: new MediaStream([track]) });
    video.className = 'size-full bg-black object-contain';
    video.addEventListener('loadeddata', onReady, { once: true });
    host.append(video);
    return () => {
      video.removeEventListener('loadeddata', onReady);
      video.srcObject = null;
      video.remove();
    };
  }

  showRemote(userId: string, view: HTMLElement, onReady: () => void): () => void {
    const stream = { userId, streamType: 'sub' } as const;
    let ended = false;
    let starting: Promise<void> | undefined;
    const start = async () => {
      await this.#stopping.get(userId);
      if (ended) return;
      starting = this.#views.startRemoteVideo({ ...stream, view });
      await starting;
      if (!ended) onReady();
    };
    start().catch((error) => debug('[ScreenShareTile] startRemoteVideo 失败:', error));

    return () => {
      ended = true;
      if (!starting) return;
      const stopping = this.#settled(starting).then(async () => {
        await this.#settled(this.#views.stopRemoteVideo(stream));
        if (this.#stopping.get(userId) === stopping) this.#stopping.delete(userId);
      });
      this.#stopping.set(userId, stopping);
    };
  }

  /** Takes periodic snapshots of a running remote view. Empty snapshots are skipped. */
  takeStills(userId: string, onStill: (address: string) => void): () => void {
    const take = () => {
      const still = this.#views.getVideoSnapshot({ userId, streamType: 'sub' });
      if (still) onStill(still);
    };
    const timers = [this.#clock.after(FIRST_STILL_AFTER, take), this.#clock.every(STILL_EVERY, take)];
    return () => {
      for (const cancel of timers) cancel();
    };
  }

  #settled(work: Promise<void>): Promise<void> {
    return withTimeOut(PATIENCE, () => work, this.#clock).catch(() => {});
  }
}

export const sharePictures = new SharePictures(rtc);
