import type { Other, Played, Published } from './protocol.ts';

const TURN = 2400;
const FRAME_EVERY = 500;

/** A simulated peer, in place of a connection to another page: speaks in turns, silently, and may share a picture. */
export class PlayedPeer {
  readonly userId: string;
  published: Published;
  muted = false;
  readonly #played: Played;
  #screen?: MediaStreamTrack;
  #painting?: ReturnType<typeof setInterval>;

  constructor({ userId, published }: Other, played: Played) {
    this.userId = userId;
    this.published = published;
    this.#played = played;
  }

  get level(): number {
    const { turn, turns } = this.#played;
    const speaks = this.published.audio && !this.muted && Math.floor(Date.now() / TURN) % turns === turn;
    return speaks ? 20 + Math.round(Math.random() * 50) : 0;
  }

  get screen(): MediaStreamTrack | undefined {
    const { picture } = this.#played;
    if (picture) this.#screen ??= this.#paint(picture);
    return this.#screen;
  }

  /** A canvas produces frames only while it is drawn on. */
  #paint(svg: string): MediaStreamTrack | undefined {
    const canvas = Object.assign(document.createElement('canvas'), { width: 960, height: 540 });
    const context = canvas.getContext('2d');
    const image = new Image();
    const draw = () => image.complete && context?.drawImage(image, 0, 0, canvas.width, canvas.height);
    image.onload = draw;
    image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`;
    this.#painting = setInterval(draw, FRAME_EVERY);
    return canvas.captureStream().getVideoTracks()[0];
  }

  close(): void {
    clearInterval(this.#painting);
    this.#screen?.stop();
  }

  // No-ops: a simulated peer neither receives nor plays anything.
  async call(): Promise<void> {}
  async hear(): Promise<void> {}
  async publish(): Promise<void> {}
  async setSpeaker(): Promise<void> {}
  setVolume(): void {}
}
