/** Each member's per-guild settings for which channel messages raise a notification. */
import { readRecord } from '../../kit/record.ts';
import { answerOf } from '../client.ts';
import { getApiGuildsByIdNotificationSettings, putApiGuildsByIdNotificationSettings } from '../operations/guilds.ts';
import { tellWindow } from '../window/window-events.ts';

export interface GuildNotificationSettings {
  guild_id: string;
  /** Turns "all" into "mentions". */
  do_not_disturb: boolean;
  notification_level: 'all' | 'mentions' | 'none';
  mention_everyone: boolean;
  mention_all_roles: boolean;
}

export const DEFAULT_GUILD_NOTIFICATION_SETTINGS = {
  do_not_disturb: false,
  notification_level: 'all',
  mention_everyone: true,
  mention_all_roles: true,
} as const satisfies Omit<GuildNotificationSettings, 'guild_id'>;

export const GUILD_NOTIFICATION_SETTINGS_UPDATED = 'guild-notification-settings-updated';

/** What the answer lacks keeps its `known` value: the next save would otherwise turn on what the user has turned off. */
export async function getGuildNotificationSettings(
  guildId: string,
  known?: GuildNotificationSettings,
): Promise<GuildNotificationSettings> {
  const answer = await answerOf(getApiGuildsByIdNotificationSettings({ path: { id: guildId } }));
  if (known) return { ...known, ...answer };
  return answer ?? { guild_id: guildId, ...DEFAULT_GUILD_NOTIFICATION_SETTINGS };
}

export const updateGuildNotificationSettings = (
  guildId: string,
  body: Omit<GuildNotificationSettings, 'guild_id'>,
): Promise<GuildNotificationSettings> =>
  answerOf(putApiGuildsByIdNotificationSettings({ path: { id: guildId }, body }), '保存服务器通知设置失败');

/** Call after saving, so that the settings apply to the next message. */
export const publishGuildNotificationSettings = (saved: GuildNotificationSettings): void =>
  tellWindow(GUILD_NOTIFICATION_SETTINGS_UPDATED, saved);

/** The chat SDK's marker for "@all" in a message's mention list. */
const EVERYBODY = '__kImSDK_MesssageAtALL__';

export function shouldNotifyGuildMessage(
  { atUserList, cloudCustomData }: { atUserList?: unknown; cloudCustomData?: unknown },
  currentUserId: string,
  settings: GuildNotificationSettings,
): boolean {
  if (settings.notification_level === 'none') return false;
  if (settings.notification_level === 'all' && !settings.do_not_disturb) return true;
  const mentioned = Array.isArray(atUserList) ? atUserList.map(String) : [];
  if (currentUserId && mentioned.includes(currentUserId)) return true;
  if (mentioned.includes(EVERYBODY)) return settings.mention_everyone;
  const { mention_type, mentioned_role_ids: roles } = readRecord(cloudCustomData) ?? {};
  const mentionsRole = mention_type === 'role' || (Array.isArray(roles) && roles.length > 0);
  return mentionsRole && settings.mention_all_roles;
}
