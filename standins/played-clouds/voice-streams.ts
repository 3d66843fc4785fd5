// What the users of the played voice cloud publish. The sound and pictures themselves pass through its relay.
import type { MediaRelay } from './media-relay.ts';

/** The commands about streams, with the numbers of their replies. */
const REPLIES: Record<string, number | undefined> = {
  publish: 4098,
  unpublish: 4100,
  subscribe: 4102,
  unsubscribe: 4104,
  subscribe_change: 4106,
  mute_uplink: 4108,
  publish_state_change: 4112,
  update_constraint_config: 772,
};

/** The fields of those commands that the cloud reads. */
export interface StreamRequest {
  sdp: string;
  srcUserId: string;
  /** The microphone is muted. */
  audio: boolean;
  state: { audio: boolean; auxVideo: boolean };
}

interface Published {
  audio?: boolean;
  auxVideo?: boolean;
  muted?: boolean;
}

export const replyTo = (command: string): number | undefined => REPLIES[command];

export class VoiceStreams {
  readonly #published = new Map<string, Published>();

  /** Returns the relay's answer if the command carries an offer. */
  async change(relay: MediaRelay, command: string, userId: string, request: StreamRequest) {
    if (command === 'subscribe') return relay.subscribe(request.srcUserId, request.sdp);
    const sdp = command === 'publish' ? await relay.publish(userId, request.sdp) : undefined;
    const before = this.#published.get(userId);
    if (command === 'unpublish') this.end(userId);
    if (command === 'mute_uplink' && before) before.muted = request.audio;
    if (command.startsWith('publish')) this.#published.set(userId, { ...before, ...request.state });
    return sdp;
  }

  end(userId: string): void {
    this.#published.delete(userId);
  }

  /** Each user's streams as the SDK's bit mask. */
  get flags(): [userId: string, flag: number][] {
    return [...this.#published].map(([userId, { audio, auxVideo, muted }]) => [
      userId,
      (audio ? 8 : 0) | (auxVideo ? 4 : 0) | (audio && muted ? 64 : 0),
    ]);
  }
}
