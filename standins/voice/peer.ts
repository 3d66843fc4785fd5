/*
 * Negotiates one WebRTC connection and plays the audio that arrives on it. The calling side adds
 * an audio and a video transceiver and sends an offer; the other side answers it in `hear`, and
 * both pass ICE candidates along as they appear. `publish` then swaps the tracks on the existing
 * senders, which needs no new offer.
 */
import type { Other, Published, Signal } from './protocol.ts';

interface Outgoing {
  audio: MediaStreamTrack | null;
  screen: MediaStreamTrack | null;
}

/** The peer connection to another page. Both transceivers exist from the start, so nothing is ever renegotiated. */
export class Peer {
  readonly userId: string;
  published: Published;
  readonly #connection = new RTCPeerConnection();
  readonly #player = new Audio();
  readonly #send: (signal: Signal) => void;
  /**
   * Candidates that arrive before the remote description, which the connection would reject at
   * that point.
   */
  readonly #early: RTCIceCandidateInit[] = [];
  #tracks: Outgoing;
  screen?: MediaStreamTrack;

  constructor({ userId, published }: Other, tracks: Outgoing, send: (signal: Signal) => void) {
    this.userId = userId;
    this.published = published;
    this.#tracks = tracks;
    this.#send = send;
    this.#connection.onicecandidate = ({ candidate }) => candidate && send({ candidate: candidate.toJSON() });
    this.#connection.ontrack = ({ track }) => {
      // The track arrives with the negotiation, whether or not a picture is being sent;
      // `published.screen` tells that.
      if (track.kind === 'video') this.screen = track;
      else {
        this.#player.srcObject = new MediaStream([track]);
        this.#player.play().catch(() => {});
      }
    };
  }

  /** The later joiner sends the offer to those already in the room. */
  async call(): Promise<void> {
    // The order matters: `publish` takes the first transceiver for audio and the second for video.
    for (const kind of ['audio', 'video']) this.#connection.addTransceiver(kind);
    await this.publish(this.#tracks);
    const description = await this.#connection.createOffer();
    await this.#connection.setLocalDescription(description);
    this.#send({ description });
  }

  async hear({ description, candidate }: Signal): Promise<void> {
    if (candidate && !this.#connection.remoteDescription) this.#early.push(candidate);
    else if (candidate) await this.#connection.addIceCandidate(candidate);
    if (!description) return;
    await this.#connection.setRemoteDescription(description);
    for (const early of this.#early.splice(0)) await this.#connection.addIceCandidate(early);
    if (description.type !== 'offer') return;
    // Transceivers created by an incoming offer only receive by default, so without this the
    // answering side could not send.
    for (const transceiver of this.#connection.getTransceivers()) transceiver.direction = 'sendrecv';
    await this.publish(this.#tracks);
    const answer = await this.#connection.createAnswer();
    await this.#connection.setLocalDescription(answer);
    this.#send({ description: answer });
  }

  async publish(tracks: Outgoing): Promise<void> {
    // Remembered even while there are no transceivers yet, so that `hear` can attach the latest
    // tracks when the offer comes.
    this.#tracks = tracks;
    const [audio, video] = this.#connection.getTransceivers();
    await Promise.all([audio?.sender.replaceTrack(tracks.audio), video?.sender.replaceTrack(tracks.screen)]);
  }

  setVolume(volume: number): void {
    // A media element accepts 0 to 1, so 50 becomes 0.5 and 150 plays at 1.
    this.#player.volume = Math.min(1, volume / 100);
  }

  set muted(muted: boolean) {
    this.#player.muted = muted;
  }

  async setSpeaker(deviceId: string): Promise<void> {
    await this.#player.setSinkId(deviceId);
  }

  /** The level of the received audio, 0 to 100. */
  get level(): number {
    if (!this.published.audio || this.#player.muted) return 0;
    const [audio] = this.#connection.getReceivers();
    return Math.round(100 * (audio?.getSynchronizationSources()[0]?.audioLevel ?? 0));
  }

  close(): void {
    this.#connection.close();
    this.#player.srcObject = null;
  }
}
