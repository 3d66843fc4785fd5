/** A companion application: one form per game, and the request built from them. */
import { type CompanionProfile, companionGet, companionPost } from '../../service/companion/companion.ts';
import {
  buildCompanionSettingsWithGameProfiles,
  type CompanionGameProfile,
  serviceOptions,
} from '../../service/companion/game-profiles.ts';
import { serviceGameName } from '../../service/companion/service-games.ts';
import { createOnce } from '../../service/send-once.ts';
import { chooseGame, type GameForms, removeGame } from '../parts/game-forms.ts';
import { priceCents } from '../parts/yuan.ts';
import type { VoiceIntro } from './voice-intro/voice-intro-file.ts';

/**
 * While a form is being edited, `priceText` is the price that counts: `profileOf` derives the
 * submitted `price_hour` from it and ignores the inherited one.
 */
export interface OnboardingGameForm extends CompanionGameProfile {
  /** The hourly price in yuan, as typed. */
  priceText: string;
}

/** By the ids of `SERVICE_GAMES`. */
export type OnboardingForms = GameForms<OnboardingGameForm>;

/**
 * Rank and description start empty, so a new game fails `isFilled` until the user types both,
 * while its price and service are valid from the start. `price_hour` is in cents: 5000 is the same
 * price as the text '50'.
 */
export const createDefaultGameProfile = (id: string): OnboardingGameForm => ({
  game: serviceGameName(id),
  rank: '',
  description: '',
  service_type: '陪玩上分',
  price_hour: 5000,
  price_game: 0,
  availability: '工作日晚间',
  region: '',
  priceText: '50',
});

/** Adds or removes a game; a re-added game keeps its earlier input. */
export const toggleGame = (state: OnboardingForms, id: string): OnboardingForms =>
  state.games.includes(id)
    ? removeGame(state, id)
    : chooseGame(state, id, state.forms.get(id) ?? createDefaultGameProfile(id));

/**
 * Toggling a game in an empty state adds it, so the wizard opens with one game already chosen.
 */
export const FIRST_FORMS = toggleGame({ games: [], forms: new Map(), edited: '' }, 'lol');

/** Toggles a service direction; the last remaining one can't be turned off. */
export function toggleService(serviceType: string, service: string): string {
  const services = serviceOptions(serviceType);
  if (!services.includes(service)) return [...services, service].join(',');
  // Removing the only service leaves nothing to join, and the falsy result makes the old text
  // stand: '技术教学' toggled in '技术教学' stays '技术教学'.
  return services.filter((other) => other !== service).join(',') || serviceType;
}

/**
 * Blank text counts as missing, because `profileOf` trims both values before sending them.
 */
export const isFilled = ({ rank, description }: OnboardingGameForm): boolean =>
  rank.trim() !== '' && description.trim() !== '';

const hasService = (form: OnboardingGameForm) => serviceOptions(form.service_type).length > 0;

export const isPriced = (form: OnboardingGameForm): boolean =>
  hasService(form) && priceCents(form.priceText) !== undefined;

/**
 * The order of the checks decides which message is shown: a form with both a bad price and no rank
 * reports the price.
 */
function profileOf(form: OnboardingGameForm): CompanionGameProfile {
  const { game, service_type, price_game } = form;
  const price_hour = priceCents(form.priceText);
  if (price_hour === undefined) throw new Error(`${game}：时薪应在0.01至10000元之间`);
  if (!isFilled(form)) throw new Error(`请补充${game}的段位与介绍`);
  if (!hasService(form)) throw new Error(`请选择${game}的服务方向`);
  return {
    game,
    rank: form.rank.trim(),
    description: form.description.trim(),
    service_type,
    price_hour,
    price_game,
    region: form.region.trim(),
    availability: form.availability.trim(),
  };
}

/** Builds the request; throws the error message of the first invalid form. */
export const applicationOf = (forms: OnboardingGameForm[], voice: VoiceIntro) =>
  buildCompanionSettingsWithGameProfiles({ game: '', photos: [], ...voice }, forms.map(profileOf));

export async function submitCoachApplication(forms: OnboardingGameForm[], voice: VoiceIntro): Promise<void> {
  // Built before anything is sent, so an invalid form rejects without a request.
  const application = applicationOf(forms, voice);
  await createOnce(
    () => companionPost('/api/coach/apply', application),
    async () => {
      // Tells whether an application whose request failed did arrive. Only a profile with status
      // 0, under review, counts; for another status or no profile the result is undefined and the
      // failure stands.
      const profile = await companionGet<CompanionProfile | null>('/api/coach/profile');
      return profile?.status === 0 ? profile : undefined;
    },
  );
}
