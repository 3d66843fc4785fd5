// Seeded members of a voice channel have no page. The voice cloud simulates them for users who join.
import { channelToRoomId } from '../../ui/voice/rtc/formats.ts';
import { drawPicture } from '../service/art/picture.ts';
import type { World } from '../service/world.ts';
import type { Other } from './protocol.ts';

const SPEAKERS_AT_ONCE = 4;

/**
 * Gives an empty list if no channel maps to the room. The caller has to add the connection ids.
 */
export function residentsOf(world: World, roomId: number): Omit<Other, 'id'>[] {
  const channel = [...world.guilds.values()]
    .flatMap((guild) => guild.channels.filter(({ id }) => channelToRoomId(guild.id, id) === roomId))
    .at(0);
  if (!channel) return [];
  const { mode, mic_seat_user_ids: seats } = channel.stage;
  // An infinite ping time marks the seeded members; others are left out.
  const seeded = [...channel.voice.values()].filter(({ pinged_at }) => pinged_at === Number.POSITIVE_INFINITY);
  // 20 members give 5 turns, so 4 speak at once, and the member at place 7 gets turn 2. With few
  // members, the minimum of 3 leaves some turns silent.
  const turns = Math.max(3, Math.ceil(seeded.length / SPEAKERS_AT_ONCE));
  return seeded.map(({ user_id, self_mute, server_mute, shows }, place) => ({
    userId: String(user_id),
    published: {
      audio: !self_mute && !server_mute && (mode === 'free' || seats.includes(user_id)),
      screen: shows !== undefined,
    },
    played: { turn: place % turns, turns, picture: shows && drawPicture(shows) },
  }));
}
