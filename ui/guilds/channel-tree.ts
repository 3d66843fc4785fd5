/** A guild's channels as its screens show them, and what the user may do there. */
import { ChannelKind, type Guild, type GuildChannel } from '../service/guild/guild.ts';
import { hasPermission, Permissions } from '../service/guild/guild-permissions.ts';

/** Guild tabs that take the place of a channel id in the URL; all of them show the recruit hall. */
export const CHANNEL_TAB_MAP = { recruit: 'recruit', channels: 'channels', tools: 'tools' } as const;
type ChannelTab = keyof typeof CHANNEL_TAB_MAP;

export const isChannelTab = (channelId: string): channelId is ChannelTab => Object.hasOwn(CHANNEL_TAB_MAP, channelId);

export interface SidebarChannel {
  id: string;
  name: string;
  /** A `ChannelKind`. */
  type: number;
  topic?: string;
  onlineCount?: number;
  maxUsers?: number;
  /** In kbps. */
  audioQuality: 40 | 64 | 192;
  hasPassword: boolean;
  /** Whether the user has already entered the password. */
  verified: boolean;
  myPermissions?: number;
  /** In no category. */
  isTopLevel?: boolean;
  /** The community home. */
  isHome?: boolean;
}

export interface SidebarCategory {
  id: string;
  name: string;
  description?: string;
  channels: SidebarChannel[];
}

export interface ChannelTree {
  topChannels: SidebarChannel[];
  categories: SidebarCategory[];
}

const normalizeAudioQuality = (kbps: number | undefined) => (kbps === 40 || kbps === 192 ? kbps : 64);

export const toSidebarChannel = (channel: GuildChannel): SidebarChannel => ({
  id: channel.id,
  name: channel.name,
  type: channel.type,
  topic: channel.topic,
  onlineCount: channel.online_count,
  maxUsers: channel.max_users,
  audioQuality: normalizeAudioQuality(channel.audio_quality),
  hasPassword: channel.has_password === true,
  verified: channel.verified === true,
  myPermissions: channel.my_permissions ?? undefined,
});

const HIDDEN = 3;
const listed = (channels: GuildChannel[]) => channels.filter(({ type }) => type !== HIDDEN);

/** `useQuery({ ...guildQuery(guildId), select: channelTree })` keeps the channels that didn't change. */
export const channelTree = (guild: Guild): ChannelTree => ({
  topChannels: listed(guild.top_channels).map((channel) => {
    const isHome = channel.is_home === true;
    return { ...toSidebarChannel(channel), ...(isHome && { name: '社区主页' }), isTopLevel: true, isHome };
  }),
  categories: guild.categories.map(({ id, name, description, children }) => ({
    id,
    name,
    description,
    channels: listed(children).map(toSidebarChannel),
  })),
});

export const allChannels = ({ topChannels, categories }: ChannelTree): SidebarChannel[] => [
  ...topChannels,
  ...categories.flatMap(({ channels }) => channels),
];

/** Also finds hidden channels, which a URL can still point to. */
export function findChannel(guild: Guild, id: string): SidebarChannel | undefined {
  const hidden = guild.categories.flatMap(({ children }) => children.filter(({ type }) => type === HIDDEN));
  return [...allChannels(channelTree(guild)), ...hidden.map(toSidebarChannel)].find((channel) => channel.id === id);
}

export const firstTextChannel = (tree: ChannelTree, except: string[] = []): SidebarChannel | undefined =>
  allChannels(tree).find(({ id, type }) => type === ChannelKind.text && !except.includes(id));

/** The placeholder category id for uncategorised channels. */
export const NO_CATEGORY = '__top_channels__';

/** The category options for a new channel. */
export const categoryChoices = (tree: { categories: readonly { id: string; name: string }[] } | undefined) => [
  { value: NO_CATEGORY, label: '置顶频道（不属于任何分组）' },
  ...(tree?.categories ?? []).map(({ id, name }) => ({ value: id, label: name })),
];

/** The default channel or tab, for a URL that names none. */
export function entranceOf(guild: Guild): string {
  const channels = allChannels(channelTree(guild));
  const welcome = channels.find(({ id }) => id === String(guild.welcome_channel_id ?? ''));
  return (welcome ?? channels.find(({ isHome }) => isHome))?.id ?? CHANNEL_TAB_MAP.recruit;
}

/** The user's rights in the open channel. They are unknown until the guild has loaded. */
export function rightsIn(guild: Guild | undefined, channel: SidebarChannel | undefined, isOwner: boolean) {
  const inGuild = (permission: number) => hasPermission(guild?.my_permissions, permission);
  const here = (permission: number) => inGuild(permission) || hasPermission(channel?.myPermissions, permission);
  const canManageMessages = here(Permissions.MANAGE_MESSAGES);
  const maySend = ({ myPermissions }: SidebarChannel) =>
    myPermissions === undefined || hasPermission(myPermissions, Permissions.SEND_MESSAGES);
  return {
    canManageRoles: inGuild(Permissions.MANAGE_ROLES),
    canEditCover: isOwner || inGuild(Permissions.MANAGE_GUILD),
    canManageMessages,
    canManageContent: isOwner || canManageMessages,
    canSendMessages: channel ? maySend(channel) : guild === undefined,
  };
}
