import type { CompanionPresenceState } from './companion.ts';
import type { CompanionGameProfile } from './game-profiles.ts';

/** A companion as cards and the booking panel show them. */
export interface CompanionPerson {
  id: number;
  userId: string;
  name: string;
  gender: 'male' | 'female' | 'unknown';
  city: string;
  accepting: boolean;
  presenceState?: CompanionPresenceState;
  /** See `companionGameIds`. */
  games: string[];
  /** How many further games `games` leaves out. */
  extra: number;
  /** Yuan for an hour, and for a game. */
  price: number;
  priceGame: number;
  gameProfiles?: CompanionGameProfile[];
  rank?: string;
  serviceType?: string;
  description?: string;
  region?: string;
  availability?: string;
  /** An address. */
  avatar: string;
  /** Object keys. */
  photos: string[];
  voiceIntroUrl?: string;
  voiceIntroDuration?: number;
}

export interface BookingSelection {
  /** The game's name. */
  game: string;
  service: string;
  /** 1 to 8; it counts games for a service that is priced by the game. */
  hours: number;
}
