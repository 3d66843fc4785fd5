// Chat SDK conversation ids: "C2C" plus a user id, or "GROUP" plus a group id ("ch_" plus the id for a channel).
const DIRECT = 'C2C';
const CHANNEL = 'GROUPch_';

export const getDirectConversationId = (userId: string) => DIRECT + userId;
export const getChannelGroupId = (channelId: string) => `ch_${channelId}`;
export const getChannelConversationId = (channelId: string) => CHANNEL + channelId;

/** The groups on which guilds broadcast who is in their voice channels; no view shows them. */
export const isVoiceBroadcast = (conversationId: string) => conversationId.startsWith('GROUPgv_');

const after = (prefix: string) => (conversationId: string | undefined) =>
  conversationId?.startsWith(prefix) ? conversationId.slice(prefix.length) : undefined;

/** The peer's id for a direct conversation, otherwise undefined. */
export const peerOfConversation = after(DIRECT);
/** The channel's id for a guild channel's conversation, otherwise undefined. */
export const channelOfConversation = after(CHANNEL);
