// Names of the chat cloud: "C2C" and a user id, "GROUP" and a group id; a guild channel's group is "ch_" and its id.
const DIRECT = 'C2C';
const CHANNEL = 'GROUPch_';

export const getDirectConversationId = (userId: string) => DIRECT + userId;
export const getChannelGroupId = (channelId: string) => `ch_${channelId}`;
export const getChannelConversationId = (channelId: string) => CHANNEL + channelId;

/** The groups on which guilds broadcast who is in their voice channels; no view shows them. */
export const isVoiceBroadcast = (conversationId: string) => conversationId.startsWith('GROUPgv_');

const after = (prefix: string) => (conversationId: string | undefined) =>
  conversationId?.startsWith(prefix) ? conversationId.slice(prefix.length) : undefined;

/** The other user of a direct conversation; nothing for any other conversation. */
export const peerOfConversation = after(DIRECT);
/** The channel of a guild channel's conversation; nothing for any other conversation. */
export const channelOfConversation = after(CHANNEL);
