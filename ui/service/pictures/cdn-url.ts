/** Turns object keys into URLs, with built-in images as the fallback. */
import { settings } from '../settings.ts';

export const DEFAULT_USER_AVATAR = '/images/default-avatar.png';
export const DEFAULT_USER_COVER = '/images/home/user-popup-default-banner.svg';
export const DEFAULT_GUILD_AVATAR = '/images/logo.webp';
export const DEFAULT_GUILD_COVER = '/images/channel/default-guild-cover.webp';

type Key = string | null | undefined;

export function cdnUrl(key: Key): string {
  if (!key || /^https?:\/\//.test(key)) return key ?? '';
  return `${settings.STORAGE_BASE_URL.replace(/\/$/, '')}/${key}`;
}

const withDefault = (image: string) => (key: Key) => (key && key !== image ? cdnUrl(key) : image);

export const avatarUrl = withDefault(DEFAULT_USER_AVATAR);
export const userCoverUrl = withDefault(DEFAULT_USER_COVER);
export const guildAvatarUrl = withDefault(DEFAULT_GUILD_AVATAR);
export const guildCoverUrl = withDefault(DEFAULT_GUILD_COVER);

/** An activity's icon may also be a local path, or a data URL that the main process read from a game. */
export const activityIconUrl = (icon: Key): string => (icon && /^(\/|data:)/.test(icon) ? icon : cdnUrl(icon));
