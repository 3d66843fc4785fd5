// Which resolutions the user may share in: a duration card from the backpack unlocks all of them.

import { twoDigits } from '../../kit/display/time-text.ts';
import type { BackpackItem } from '../../service/points/backpack.ts';
import type { ScreenShareOptions } from '../voice.ts';

export type Resolution = ScreenShareOptions['resolution'];

export interface ResolutionCard {
  active: boolean;
  expiresAt?: Date | string;
  expiresText?: string;
}

export type ResolutionCards = Partial<Record<Resolution, ResolutionCard>>;

const hasValidScreenShareCard = ({ item_type_code, status, expire_at }: BackpackItem): boolean =>
  item_type_code === 'screen_share_time' && status === 1 && (!expire_at || Date.parse(expire_at) > Date.now());

export function cardsForAll(expiresAt?: string): ResolutionCards {
  const card = { active: true, expiresAt };
  return { '720p': card, '1080p': card, original: card };
}

export function cardsInBackpack(items: readonly BackpackItem[]): ResolutionCards {
  const item = items.find(hasValidScreenShareCard);
  return item ? cardsForAll(item.expire_at || undefined) : {};
}

export const isScreenShareResolutionUnlocked = (cards: ResolutionCards, key: Resolution, override = false): boolean =>
  override || cards[key]?.active === true;

export function formatCardExpiry(card: ResolutionCard | undefined): string | undefined {
  if (!card?.active) return undefined;
  if (card.expiresText) return card.expiresText;
  if (!card.expiresAt) return '有效期内';
  const date = new Date(card.expiresAt);
  if (Number.isNaN(date.getTime())) return String(card.expiresAt);
  return `${twoDigits(date.getMonth() + 1)}/${twoDigits(date.getDate())}到期`;
}
