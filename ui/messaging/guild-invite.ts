import { settings } from '../service/settings.ts';

export type InviteTargetType = 'text_channel' | 'voice_channel' | 'voice_room' | 'recruit';

export interface InviteTarget {
  guildId?: string;
  guildName?: string;
  channelId?: string;
  channelName?: string;
  /** Without one: the channel when there is one, else the guild's recruit hall. */
  targetType?: InviteTargetType;
}

/** The data of the message in which the service delivers an invite. */
export interface InviteLinkMessage {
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

const targetTypeOf = ({ targetType, channelId }: InviteTarget): InviteTargetType =>
  targetType ?? (channelId ? 'text_channel' : 'recruit');

export function inviteTargetLabel(targetType: string | undefined, channelName?: string): string {
  const name = channelName?.trim();
  if (targetType === 'voice_room') return name ? `开黑房 · ${name}` : '开黑语音房';
  if (targetType === 'voice_channel') return name ? `语音频道 · ${name}` : '语音频道';
  if (targetType === 'text_channel') return name ? `文本频道 · ${name}` : '文本频道';
  return '服务器招募大厅';
}

export const buildInviteLink = (code: string) => `${settings.SERVICE_BASE_URL}/i/${code}`;

/** The code of a text that is an invite link and nothing else. */
export function extractGuildInviteCode(text: string): string | undefined {
  // The rich-text editor escapes the colon: "https\://".
  const [, host, code] = /^https?\\?:\/\/([^/]+)\/i\/([a-z0-9]{6})\/?$/.exec(text.trim().toLowerCase()) ?? [];
  return code && host === new URL(settings.SERVICE_BASE_URL).host ? code : undefined;
}

/** Also takes the bare code, for search boxes. */
export function extractGuildInviteSearchCode(text: string): string | undefined {
  return extractGuildInviteCode(text) ?? /^[a-z0-9]{6}$/.exec(text.trim().toLowerCase())?.[0];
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

/** The body that creates a link at the service; nothing while the target isn't known. */
export function buildGuildInviteCreateBody(target: InviteTarget, expireType: string) {
  const target_type = targetTypeOf(target);
  const target_id = target_type === 'recruit' ? 'recruit' : target.channelId;
  if (!target.guildId || !target_id) return undefined;
  return { guild_id: target.guildId, target_type, target_id, expire_type: expireType };
}

export function buildChannelTargetUrl(base: string, { guildId, channelId }: InviteTarget): string {
  if (!guildId) return '';
  const path = `/channels/${encodeURIComponent(guildId)}/${encodeURIComponent(channelId || 'recruit')}/`;
  return base.trim().replace(/\/+$/, '') + path;
}

/** An expiry time that can't be read counts as over; none means that the link stays. */
export function isGuildInviteExpired(expiresAt: string | null | undefined, now = Date.now()): boolean {
  return Boolean(expiresAt) && !(Date.parse(expiresAt as string) > now);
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
