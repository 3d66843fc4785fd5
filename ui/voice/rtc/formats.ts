/** Team-up rooms ("room_...") and order rooms ("room_order_..."), which have no guild channel behind them. */
export const isRoomChannel = (channelId: string | null | undefined): boolean => channelId?.startsWith('room_') ?? false;

/** 32-bit FNV-1a over the text's UTF-16 code units: every client comes to the same room number. */
export function hashToRoomId(text: string): number {
  let hash = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  return hash >>> 0;
}

export const channelToRoomId = (guildId: string, channelId: string): number => hashToRoomId(`${guildId}:${channelId}`);

export const computeTRTCRoomId = (guildId: string, channelId: string): number =>
  isRoomChannel(channelId) ? hashToRoomId(channelId) : channelToRoomId(guildId, channelId);
