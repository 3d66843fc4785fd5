// What the page's half and the service's half of the voice cloud say to each other, as JSON over a socket.

/** What a user sends into the room. */
export interface Published {
  audio: boolean;
  screen: boolean;
}

/** What a page needs to play somebody who has no page of their own. */
export interface Played {
  /** They speak in this one of so many turns. */
  turn: number;
  turns: number;
  /** The SVG that they share. */
  picture?: string;
}

export interface Other {
  /** Of the connection: a user who comes back is another. */
  id: number;
  userId: string;
  published: Published;
  played?: Played;
}

/** What two pages need to find each other. */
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
  /** The first answer: who is there already, or why not. */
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
