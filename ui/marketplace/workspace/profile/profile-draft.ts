/** The profile editor's draft state, and the record that it saves. */
import { textOf } from '../../../kit/record.ts';
import { type CompanionProfile, money } from '../../../service/companion/companion.ts';
import {
  buildCompanionSettingsWithGameProfiles,
  type CompanionGameProfile,
  normalizeCompanionGameProfiles,
  serviceOptions,
} from '../../../service/companion/game-profiles.ts';
import { SERVICE_GAMES } from '../../../service/companion/service-games.ts';
import type { VoiceIntro } from '../../onboarding/voice-intro/voice-intro-file.ts';
import { type GameForms, listedForms } from '../../parts/game-forms.ts';
import { priceCents } from '../../parts/yuan.ts';

const TAGS_LENGTH = 50;

export interface GameDraft extends Pick<CompanionGameProfile, 'game' | 'service_type' | 'description'> {
  /** Yuan, as typed. */
  priceText: string;
  /** The tag that is being typed. */
  tagText: string;
  /** Added in the editor: nothing of a stored game of that name is kept. */
  added?: boolean;
}

/** By the games' names. */
type GameDrafts = GameForms<GameDraft>;

export function draftsOf(profile: CompanionProfile): GameDrafts {
  const drafts = normalizeCompanionGameProfiles(profile).map(({ game, service_type, description, price_hour }) => ({
    game,
    service_type: textOf(service_type),
    description: textOf(description),
    priceText: money(price_hour),
    tagText: '',
  }));
  return {
    games: drafts.map(({ game }) => game),
    forms: new Map(drafts.map((draft) => [draft.game, draft])),
    edited: drafts[0]?.game ?? SERVICE_GAMES[0].name,
  };
}

export const addedDraft = (game: string): GameDraft => ({
  game,
  service_type: '陪玩上分',
  description: '',
  priceText: '50.00',
  tagText: '',
  added: true,
});

/** The game's tags with the typed one added, or a validation error. */
export function withTypedTag({ service_type, tagText }: GameDraft): { service_type: string } | { error: string } {
  const tag = tagText.trim();
  const tags = serviceOptions(service_type);
  const joined = [...tags, tag].join(',');
  if (!tag) return { error: '请输入标签名称' };
  if (/[,，\r\n]/.test(tag)) return { error: '标签名称不能包含逗号或换行' };
  if (tags.includes(tag)) return { error: '该标签已存在' };
  if ([...joined].length > TAGS_LENGTH) return { error: '当前游戏的标签总长度不能超过50字' };
  return { service_type: joined };
}

/**
 * Applies the edits to the current profile, whose presence may have changed since the editor opened. Throws the error
 * message of the first invalid game.
 */
export function editedProfile(
  profile: CompanionProfile,
  drafts: GameDrafts,
  media: VoiceIntro & { photos: string[] },
): CompanionProfile {
  if (drafts.games.length === 0) throw new Error('至少选择一个游戏');
  const stored = normalizeCompanionGameProfiles(profile);
  const profiles = listedForms(drafts).map(({ game, service_type, description, priceText, added }) => {
    const price_hour = priceCents(priceText);
    if (price_hour === undefined) throw new Error(`${game}：请输入0.01至10000元之间的小时价格`);
    if (!service_type) throw new Error(`${game}：至少选择一个服务方向`);
    const kept = added ? undefined : stored.find((one) => one.game === game);
    return {
      rank: '',
      region: '',
      availability: '',
      price_game: 0,
      ...kept,
      game,
      service_type,
      description,
      price_hour,
    };
  });
  return buildCompanionSettingsWithGameProfiles({ ...profile, ...media }, profiles);
}
