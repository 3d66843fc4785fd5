import { asNumber, asText, isText, listOf, textOf } from '../../kit/record.ts';
import { avatarUrl, cdnUrl } from '../pictures/cdn-url.ts';
import type { CompanionPresenceState, CompanionProfile } from './companion.ts';
import type { CompanionGameProfile } from './game-profiles.ts';
import { companionGameIds } from './service-games.ts';

/** A companion as cards and the booking panel show them. */
export interface CompanionPerson {
  id: number;
  userId: string;
  name: string;
  gender: 'male' | 'female' | 'unknown';
  city: string;
  accepting: boolean;
  presenceState?: CompanionPresenceState;
  /** Game ids; see `companionGameIds`. */
  games: string[];
  /** How many further games `games` leaves out. */
  extra: number;
  /** Yuan per hour (NaN when the record has no price), and per game. */
  price: number;
  priceGame: number;
  gameProfiles?: CompanionGameProfile[];
  rank?: string;
  serviceType?: string;
  description?: string;
  region?: string;
  availability?: string;
  /** A URL. */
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
  /** 1 to 8; the number of games for a service that is priced per game. */
  hours: number;
}

const yuanOr = (cents: unknown, fallback: number) => (asNumber(cents) === undefined ? fallback : Number(cents) / 100);

/** Merges a fresh profile into a displayed person; fields missing from the profile are kept. */
export function mergeCompanionPerson(person: CompanionPerson, fresh: CompanionProfile): CompanionPerson {
  const { gender, game, voice_intro_key: voice } = fresh;
  return {
    ...person,
    name: textOf(fresh.nickname) || person.name,
    gender: gender === 'male' || gender === 'female' ? gender : person.gender,
    city: asText(fresh.city) ?? person.city,
    accepting: Boolean(fresh.online ?? person.accepting),
    presenceState: fresh.presence_state ?? person.presenceState,
    games: game === undefined ? person.games : companionGameIds(textOf(game)),
    price: yuanOr(fresh.price_hour, person.price),
    priceGame: yuanOr(fresh.price_game, person.priceGame),
    gameProfiles: fresh.game_profiles ?? person.gameProfiles,
    rank: asText(fresh.rank),
    serviceType: asText(fresh.service_type),
    description: asText(fresh.description),
    region: asText(fresh.region),
    availability: asText(fresh.availability),
    avatar: isText(fresh.avatar) ? avatarUrl(fresh.avatar) : person.avatar,
    photos: listOf(fresh.photos).filter(isText),
    voiceIntroUrl: voice === undefined ? person.voiceIntroUrl : cdnUrl(asText(voice)) || undefined,
    voiceIntroDuration: asNumber(fresh.voice_intro_duration) ?? person.voiceIntroDuration,
  };
}

export const toCompanionPerson = (profile: CompanionProfile): CompanionPerson =>
  mergeCompanionPerson(
    {
      id: profile.id,
      userId: textOf(profile.user_id),
      name: 'ZOVO 战友',
      gender: 'unknown',
      city: '',
      accepting: false,
      games: [],
      extra: 0,
      price: Number.NaN,
      priceGame: 0,
      avatar: avatarUrl(''),
      photos: [],
    },
    profile,
  );
