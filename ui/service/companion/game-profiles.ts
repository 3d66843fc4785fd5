import { recordsOf, textOf } from '../../kit/record.ts';
import type { CompanionPerson } from './companion-person.ts';
import { companionGameInfo } from './service-games.ts';

/** A companion's offer for one game; prices in cents. */
export interface CompanionGameProfile {
  game: string;
  rank: string;
  description: string;
  /** Joined by commas. */
  service_type: string;
  price_hour: number;
  /** 0 when there is no per-game price. */
  price_game: number;
  availability: string;
  region: string;
}

/** A companion's games. The flat fields describe the first game, or all of them on a record without profiles. */
export interface CompanionSettings extends Partial<CompanionGameProfile> {
  /** Ids or names, joined by commas: see `companionGameIds`. */
  game?: string;
  game_profiles?: CompanionGameProfile[];
}

/** The entries of a comma-joined list. */
export const serviceOptions = (text: string | undefined): string[] =>
  textOf(text)
    .split(',')
    .map((option) => option.trim())
    .filter(Boolean);

const canonicalName = (game: string) => companionGameInfo(textOf(game)).name;
const withCanonicalName = (profile: CompanionGameProfile) => ({ ...profile, game: canonicalName(profile.game) });

/** One profile for each listed game that has one, in the order of the list. */
export function normalizeCompanionGameProfiles(settings: CompanionSettings): CompanionGameProfile[] {
  const games = [...new Set(serviceOptions(settings.game).map(canonicalName))];
  const profiles = recordsOf(settings.game_profiles).map(withCanonicalName);
  if (profiles.length > 0) return games.flatMap((game) => profiles.find((profile) => profile.game === game) ?? []);
  const { rank = '', description = '', service_type = '', availability = '', region = '' } = settings;
  const { price_hour = 0, price_game = 0 } = settings;
  return games.map((game) => ({ game, rank, description, service_type, price_hour, price_game, availability, region }));
}

/** The record to save, with the flat fields mirroring the first game. */
export function buildCompanionSettingsWithGameProfiles<Settings extends CompanionSettings>(
  settings: Settings,
  profiles: readonly CompanionGameProfile[],
): Settings & { game: string; game_profiles: CompanionGameProfile[] } {
  const game_profiles = profiles.map(withCanonicalName);
  return { ...settings, ...game_profiles[0], game: game_profiles.map(({ game }) => game).join(','), game_profiles };
}

export function companionDisplayGameProfile(person: CompanionPerson, game: string): CompanionGameProfile | undefined {
  const { rank, description, availability, region } = person;
  return normalizeCompanionGameProfiles({
    game: person.games.join(','),
    rank,
    description,
    availability,
    region,
    service_type: person.serviceType,
    price_hour: Math.round(person.price * 100),
    price_game: Math.round(person.priceGame * 100),
    game_profiles: person.gameProfiles,
  }).find((profile) => profile.game === canonicalName(game));
}
