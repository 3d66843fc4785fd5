/** Resolves and prices a selection in the booking panel. */

import { clamp } from '../../kit/clamp.ts';
import type { BookingSelection, CompanionPerson } from '../../service/companion/companion-person.ts';
import {
  type CompanionGameProfile,
  companionDisplayGameProfile,
  serviceOptions,
} from '../../service/companion/game-profiles.ts';
import { companionGameIds } from '../../service/companion/service-games.ts';

export const MOST_UNITS = 8;

interface ServicePrice {
  cents: number;
  unit: '局' | '小时';
}

/** A service with 局 in its name is priced per game, if the companion has such a price. */
export function servicePrice(profile: CompanionGameProfile | undefined, service: string): ServicePrice {
  const { price_game = 0, price_hour = 0 } = profile ?? {};
  return service.includes('局') && price_game > 0
    ? { cents: price_game, unit: '局' }
    : { cents: price_hour, unit: '小时' };
}

/** Makes a selection valid: a game or service that isn't offered falls back to the first that is. */
export function resolveBooking(person: CompanionPerson, wish: Partial<BookingSelection>) {
  const games = companionGameIds(person.games);
  const game = games.find((id) => id === wish.game) ?? games[0];
  const profile = game === undefined ? undefined : companionDisplayGameProfile(person, game);
  const services = [...new Set(serviceOptions(profile?.service_type))];
  const service = services.find((item) => item === wish.service) ?? services[0];
  const quantity = clamp(Math.trunc(wish.hours ?? 1) || 1, 1, MOST_UNITS);
  const { cents, unit } = servicePrice(profile, service ?? '');
  return {
    games,
    game,
    profile,
    services,
    service,
    quantity,
    unit,
    totalCents: cents * quantity,
    bookable: person.accepting && service !== undefined && Number.isFinite(cents) && cents > 0,
  };
}

export type Booking = ReturnType<typeof resolveBooking>;
