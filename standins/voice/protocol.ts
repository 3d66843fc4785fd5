// The JSON messages that the page and the service side of the voice cloud exchange over a socket.

/** The streams that a user publishes. */
export interface Published {
  audio: boolean;
  screen: boolean;
}

/** The data that a page needs to simulate a user who has no page of their own. */
export interface Played {
  /** The user speaks in turn number `turn` out of `turns`. */
  turn: number;
  turns: number;
  /** The SVG that they share. */
  picture?: string;
}

export interface Other {
  /** The connection's id: a user who reconnects gets a new one. */
  id: number;
  userId: string;
  published: Published;
  played?: Played;
}

/** The WebRTC signalling data that two pages exchange. */
export interface Signal {
  description?: RTCSessionDescriptionInit;
  candidate?: RTCIceCandidateInit;
}

export type FromPage =
  | { kind: 'enter'; userId: string; userSig: string; roomId: number }
  | { kind: 'signal'; to: number; signal: Signal }
  | { kind: 'publish'; published: Published }
  | { kind: 'command'; cmdId: number; text: string };

export type ToPage =
  /** The first response: the users already in the room, or the rejection code. */
  | { kind: 'welcome'; others: Other[] }
  | { kind: 'refused'; extraCode: number }
  | { kind: 'entered'; other: Other }
  | { kind: 'left'; id: number }
  | { kind: 'published'; id: number; published: Published }
  | { kind: 'signal'; from: number; signal: Signal }
  | { kind: 'command'; userId: string; cmdId: number; text: string }
  | { kind: 'kicked'; reason: 'kick' | 'banned' }
  | { kind: 'share-timeout' }
  | { kind: 'expired' };

export const PATH = '/voice-cloud';
