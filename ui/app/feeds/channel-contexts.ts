// Maps each of the user's channels to its guild and that guild's notification settings.
import { debug } from '../../kit/debug.ts';
import { answerOf } from '../../service/client.ts';
import { readGuild, readGuilds } from '../../service/guild/guild.ts';
import {
  DEFAULT_GUILD_NOTIFICATION_SETTINGS,
  type GuildNotificationSettings,
  getGuildNotificationSettings,
} from '../../service/guild/guild-notifications.ts';
import { getApiGuilds, getApiGuildsById } from '../../service/operations/guilds.ts';

/**
 * The settings are those read at load time. Later changes aren't written here; the notification
 * feed keeps them separately and prefers them.
 */
export interface ChannelContext {
  guildID: string;
  channelID: string;
  channelName: string;
  settings: GuildNotificationSettings;
}
/** By the channel's id. */
export type ChannelContexts = ReadonlyMap<string, ChannelContext>;

/**
 * Rejects if the guild list can't be loaded. A failure in a single guild only leaves out that
 * guild's channels.
 */
export async function loadChannelContexts(): Promise<ChannelContexts> {
  const guilds = readGuilds(await answerOf(getApiGuilds()));
  const contexts = await Promise.all(guilds.map(({ id }) => contextsOf(id)));
  // If a channel id occurs twice, the later entry wins.
  return new Map(contexts.flat().map((context) => [context.channelID, context]));
}

/**
 * Never rejects, since one rejection would fail the Promise.all in loadChannelContexts. Failed
 * settings are replaced by the defaults, while a failed guild request gives an empty list.
 */
async function contextsOf(guildID: string): Promise<ChannelContext[]> {
  try {
    const [guild, settings] = await Promise.all([
      answerOf(getApiGuildsById({ path: { id: guildID } })).then(readGuild),
      getGuildNotificationSettings(guildID).catch(() => ({
        guild_id: guildID,
        ...DEFAULT_GUILD_NOTIFICATION_SETTINGS,
      })),
    ]);
    // Channels outside a category come first, then those of each category.
    const channels = guild ? [...guild.top_channels, ...guild.categories.flatMap(({ children }) => children)] : [];
    return channels.map(({ id, name }) => ({ guildID, channelID: id, channelName: name, settings }));
  } catch (error) {
    debug('[IMNotificationBridge] 加载服务器通知上下文失败:', guildID, error);
    return [];
  }
}
