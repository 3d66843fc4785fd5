/** Guild invites: the links, the message payload, and the contacts to invite. */

import { textOf } from '../../kit/record.ts';
import { type Friend, friendName } from '../people/friend.ts';
import { ACTIVITY_TYPES } from '../people/presence.ts';
import { settings } from '../settings.ts';
import { channelPath } from './channel-path.ts';

export type InviteTargetType = 'text_channel' | 'voice_channel' | 'voice_room' | 'recruit';

export interface InviteTarget {
  guildId?: string;
  guildName?: string;
  channelId?: string;
  channelName?: string;
  /** Defaults to the channel if there is one, otherwise the guild's recruit hall. */
  targetType?: InviteTargetType;
}

/** The data of the message in which the service delivers an invite. */
interface InviteLinkMessage {
  msg_type: 'invite_link';
  invite_title: string;
  server_name: string;
  server_type: string;
  invite_link: string;
  guild_id?: string;
  channel_id?: string;
  channel_name?: string;
  target_type: InviteTargetType;
}

/** The public lookup result of an invite; a missing field means that its target no longer exists. */
export interface GuildInviteLink {
  server?: { id: string; name: string; avatar?: string; online_count?: number } | null;
  inviter?: { user_id: number; nickname: string; avatar?: string } | null;
  target_type?: string;
  target?: { id: string; name?: string } | null;
  /** The in-app route that the invite opens. */
  target_url?: string;
  /** Unset for a permanent invite. */
  expires_at?: string | null;
}

/** The choices for an invite link's lifetime. */
export const INVITE_EXPIRY_OPTIONS = [
  { value: '1d', label: '1天' },
  { value: '3d', label: '3天' },
  { value: '7d', label: '7天' },
  { value: 'permanent', label: '永久' },
] as const;

export const buildInviteLink = (code: string) => `${settings.SERVICE_BASE_URL}/i/${code}`;

/** The invite code, if the text consists only of an invite link. */
export function extractGuildInviteCode(text: string): string | undefined {
  // The rich-text editor escapes the colon: "https\://".
  const [, host, code] = /^https?\\?:\/\/([^/]+)\/i\/([a-z0-9]{6})\/?$/.exec(text.trim().toLowerCase()) ?? [];
  return code && host === new URL(settings.SERVICE_BASE_URL).host ? code : undefined;
}

/** Also accepts the bare code, for search boxes. */
export function extractGuildInviteSearchCode(text: string): string | undefined {
  return extractGuildInviteCode(text) ?? /^[a-z0-9]{6}$/.exec(text.trim().toLowerCase())?.[0];
}

/** An invalid expiry time counts as expired; a missing one means a permanent link. */
export function isGuildInviteExpired(expiresAt: string | null | undefined, now = Date.now()): boolean {
  return Boolean(expiresAt) && !(Date.parse(expiresAt as string) > now);
}

export const targetTypeOf = ({ targetType, channelId }: InviteTarget): InviteTargetType =>
  targetType ?? (channelId ? 'text_channel' : 'recruit');

export function inviteTargetLabel(targetType: string | undefined, channelName?: string): string {
  const name = textOf(channelName).trim();
  if (targetType === 'voice_room') return name ? `开黑房 · ${name}` : '开黑语音房';
  if (targetType === 'voice_channel') return name ? `语音频道 · ${name}` : '语音频道';
  if (targetType === 'text_channel') return name ? `文本频道 · ${name}` : '文本频道';
  return '服务器招募大厅';
}

export function buildInviteMessageData(target: InviteTarget, link: string): InviteLinkMessage {
  const channelName = target.channelName?.trim();
  const targetType = targetTypeOf(target);
  return {
    msg_type: 'invite_link',
    invite_title: channelName ? `邀请你进入 #${channelName}` : '邀请你进入服务器',
    server_name: target.guildName?.trim() || 'ZOVO 服务器',
    server_type: inviteTargetLabel(targetType, channelName),
    invite_link: link,
    guild_id: target.guildId,
    channel_id: target.channelId,
    channel_name: target.channelName,
    target_type: targetType,
  };
}

export interface InviteCreateBody {
  guild_id: string;
  target_type: InviteTargetType;
  target_id: string;
  expire_type: string;
}

/** The request body for creating an invite link; undefined while the target is unknown. */
export function buildGuildInviteCreateBody(target: InviteTarget, expireType: string): InviteCreateBody | undefined {
  const target_type = targetTypeOf(target);
  const target_id = target_type === 'recruit' ? 'recruit' : target.channelId;
  if (!target.guildId || !target_id) return undefined;
  return { guild_id: target.guildId, target_type, target_id, expire_type: expireType };
}

export function buildChannelTargetUrl(base: string, { guildId, channelId }: InviteTarget): string {
  if (!guildId) return '';
  const path = `${channelPath(guildId, channelId || 'recruit')}/`;
  return base.trim().replace(/\/+$/, '') + path;
}

export interface InviteContact {
  id: string;
  avatar?: string;
  name: string;
  /** The friend's activity or online status. */
  secondary: string;
  online: boolean;
}

export function toInviteContact(friend: Friend): InviteContact {
  const { user_id, avatar, online = false, activity } = friend;
  return {
    id: String(user_id ?? ''),
    avatar,
    name: friendName(friend),
    secondary: activity?.name ? `${ACTIVITY_TYPES.playing} ${activity.name}` : online ? '在线' : '离线',
    online,
  };
}

export function filterInviteContacts<T extends { id: string; name?: string; secondary?: string }>(
  contacts: T[],
  query: string,
): T[] {
  const wanted = query.trim().toLowerCase();
  return contacts.filter(({ name, secondary, id }) =>
    [name, secondary, id].some((field) => (field ?? '').toLowerCase().includes(wanted)),
  );
}
