/** The guild record. The UI calls a guild a server. */
import { listOf, readRecord, recordsOf, textOf } from '../../kit/record.ts';
import type { UserSummary } from '../people/friend.ts';
import type { CurrentUser } from '../session/current-user.ts';
import type { GuildOrigin } from './play-style.ts';

/** An announcement channel is shown like a text channel; kind 3 is never shown. */
export const ChannelKind = { text: 0, voice: 1, announcement: 2 } as const;

export interface GuildChannel {
  id: string;
  name: string;
  /** A `ChannelKind`. */
  type: number;
  topic?: string;
  online_count?: number;
  /** Voice channels only, like `audio_quality` (in kbps). */
  max_users?: number;
  audio_quality?: number;
  has_password?: boolean;
  /** Whether the signed-in user has already given the password. */
  verified?: boolean;
  /** The signed-in user's permissions in this channel; see `hasPermission`. */
  my_permissions?: number;
  /** The community home. */
  is_home?: boolean;
  /** Only in channel lists; empty for a channel without a category. */
  category_id?: string;
}

export interface ChannelCategory {
  id: string;
  name: string;
  description?: string;
  children: GuildChannel[];
}

export interface Guild extends GuildOrigin {
  id: string;
  name: string;
  description?: string;
  avatar?: string;
  cover_image?: string;
  home_cover_image?: string;
  discover_cover_image?: string;
  /** 1 is private, everything else public; written as "private" or "public". */
  type?: number;
  owner_id?: number;
  /** The short public number, shown in place of the id while `sid_enabled`. */
  sid?: string;
  sid_enabled?: boolean;
  /** The signed-in user's guild-wide permissions; see `hasPermission`. */
  my_permissions?: number;
  /** Channels without a category. Guild lists come without channels. */
  top_channels: GuildChannel[];
  categories: ChannelCategory[];
  online_count?: number;
  member_count?: number;
  /** Avatars and user ids of a few members, in the same order. */
  member_avatars?: string[];
  member_user_ids?: number[];
  guild_level?: number;
  guild_boost_points?: number;
  game_id?: number | null;
  game_name?: string;
  /** University communities only; defaults to true. */
  allow_external_students?: boolean;
  welcome_channel_id?: string | null;
}

/** A guild as the discover lists return it. */
export type ListedGuild = Omit<Guild, 'id' | 'top_channels' | 'categories'> & { id: string | number };

export interface GuildRole {
  id: string;
  name: string;
  /** "#" and six digits, or empty. */
  color?: string;
  description?: string;
  position: number;
  permissions: number;
  /** The default role, which every member has. */
  is_default?: boolean;
  mentionable?: boolean;
  /** Shown as a separate group in the member list. */
  hoist?: boolean;
}

export interface MemberRole extends Partial<Pick<GuildRole, 'name' | 'color' | 'hoist'>> {
  role_id: string;
}

/** `nickname` is the member's nickname in this guild. */
export interface GuildMember extends UserSummary {
  /** Anything but "online" and "away" is offline. */
  presence_status?: string;
  /** See `memberMeritLabel`. */
  merit_level?: number;
  merit_level_name?: string;
  battle_level_name?: string;
  roles?: MemberRole[];
  /** In a university's guild: "local_student" or "verified_guest". */
  university_relation?: string;
  muted?: boolean;
  deafened?: boolean;
  joined_at?: string;
}

/** Fallback colours for roles without one, by position in the list. */
export const MEMBER_ROLE_COLORS = ['#ed4245', '#f67926', '#00ffa3', '#00d3dd', '#e8e8e8'] as const;

export const readChannels = (given: unknown): GuildChannel[] =>
  recordsOf(given).map((channel) => ({
    ...channel,
    id: textOf(channel.id),
    name: textOf(channel.name),
    type: Number(channel.type ?? ChannelKind.text),
  }));

export const readCategories = (given: unknown): ChannelCategory[] =>
  recordsOf(given).map((category) => ({
    ...category,
    id: textOf(category.id),
    name: textOf(category.name),
    children: readChannels(category.children),
  }));

/** Normalises the service's record: ids as strings, no missing lists. Undefined if it isn't a guild. */
export function readGuild(given: unknown): Guild | undefined {
  const guild = readRecord(given);
  if (!guild || !textOf(guild.id)) return undefined;
  return {
    ...guild,
    id: textOf(guild.id),
    name: textOf(guild.name),
    top_channels: readChannels(guild.top_channels),
    categories: readCategories(guild.categories),
  };
}

export const readGuilds = (given: unknown): Guild[] => listOf(given).flatMap((guild) => readGuild(guild) ?? []);

export const isGuildOwner = (guild: Guild | undefined, user: CurrentUser | undefined): boolean =>
  Boolean(user?.id) && guild?.owner_id === user?.id;

/** The channels that count towards the guild's unread total: those in categories, except voice channels. */
export const countedChannels = (guild: Guild): string[] =>
  guild.categories
    .flatMap(({ children }) => children)
    .filter(({ id, type }) => id && type !== ChannelKind.voice)
    .map(({ id }) => id);
