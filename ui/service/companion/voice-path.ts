import { channelPath } from '../guild/channel-path.ts';

export const orderVoicePath = (orderId: number): string => `/order-voice?order_id=${orderId}`;

/** The page that shows a voice connection. An order's room is joined under the guild id `order_` and its number. */
export function connectedVoicePath(guildId: string, channelId: string): string {
  const order = /^order_(\d+)$/.exec(guildId)?.[1];
  if (order && channelId.startsWith('room_order_')) return orderVoicePath(Number(order));
  return channelPath(guildId, channelId);
}
