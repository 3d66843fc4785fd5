// Voice channel membership, and the snapshots that broadcast it.
import { Refusal } from '../api.ts';
import type { Channel, Guild, User, VoiceMember, World } from '../world.ts';
import { may, Permission } from './guilds.ts';

/** Guilds share fifty broadcast groups by the FNV-1a hash of their id. */
function broadcastGroup(guildId: string): string {
  let hash = 0x811c9dc5;
  for (let place = 0; place < guildId.length; place++) {
    // `Math.imul` keeps the exact low 32 bits, where an ordinary product would lose precision. The
    // shift makes the result unsigned, so the remainder below lies between 0 and 49.
    hash = Math.imul(hash ^ guildId.charCodeAt(place), 0x01000193) >>> 0;
  }
  return `gv_${hash % 50}`;
}

/**
 * Leaves out `pinged_at` and `shows`, and skips members whose user record no longer exists.
 */
export const voiceMembers = (world: World, channel: Channel) =>
  [...channel.voice.values()].flatMap(({ pinged_at, shows, ...member }) => {
    const user = world.users.get(member.user_id);
    return user ? { ...member, uid: user.uid, nickname: user.nickname, avatar: user.avatar } : [];
  });

export function tellMembers(world: World, guild: Guild, channel: Channel): void {
  // Raised before sending, so each snapshot of a channel has a higher number than the one before.
  // Every message carries the whole member list, and the two ids tell apart guilds that share a
  // group.
  channel.snapshot_version += 1;
  world.push.emit('group-message', {
    group: broadcastGroup(guild.id),
    data: {
      msg_type: 'voice.members_update',
      guild_id: guild.id,
      channel_id: channel.id,
      members: voiceMembers(world, channel),
      snapshot_version: channel.snapshot_version,
    },
  });
}

/** Posts a control message to the channel's own chat group. */
export function tellChannel(world: World, channel: Channel, msg_type: string, data: Record<string, unknown>): void {
  world.push.emit('group-message', { group: `ch_${channel.id}`, data: { msg_type, ...data } });
}

export function tellStage(world: World, guild: Guild, channel: Channel): Channel['stage'] {
  tellChannel(world, channel, 'voice.stage_state', { guild_id: guild.id, channel_id: channel.id, ...channel.stage });
  return channel.stage;
}

/** The guild's voice channel that the user is in. */
export function seatOf(guild: Guild, user: User): { channel: Channel; member: VoiceMember } | undefined {
  for (const channel of guild.channels) {
    const member = channel.voice.get(user.id);
    if (member) return { channel, member };
  }
}

export function leaveVoice(world: World, guild: Guild, channel: Channel, user: User): void {
  // Stops here if the user wasn't in the channel, so no snapshot is sent without a change.
  if (!channel.voice.delete(user.id)) return;
  // Keeps the old list, because the test two lines down must still see whether the user held a mic
  // seat. The stage is announced only in that case.
  const seats = channel.stage.mic_seat_user_ids;
  channel.stage.mic_seat_user_ids = seats.filter((id) => id !== user.id);
  if (seats.includes(user.id)) tellStage(world, guild, channel);
  tellMembers(world, guild, channel);
}

/** A user sits in one voice channel at a time, whatever the guild. */
export function enterVoice(world: World, guild: Guild, channel: Channel, user: User, password: string): void {
  const rights = guild.members.get(user.id);
  if (!rights) throw new Refusal('请先加入服务器后再使用语音频道', { status: 403 });
  if (channel.type !== 1) throw new Refusal('该频道不是语音频道');
  if (!may(guild, user, Permission.connectVoice, channel)) throw new Refusal('没有权限加入该语音频道', { status: 403 });
  // Entering the same channel again keeps the seat and its connection time, and skips the password
  // and capacity checks.
  if (channel.voice.has(user.id)) return;
  if (channel.password && !channel.verified.has(user.id)) {
    if (password !== channel.password) throw new Refusal(password ? '密码错误' : '请输入频道密码', { status: 403 });
    channel.verified.add(user.id);
  }
  // Tested before the user leaves their current channel, so a refusal here costs them nothing. The
  // password was accepted above and isn't asked for again on the next try.
  if (channel.voice.size >= channel.max_users) throw new Refusal('语音频道已满');
  // Looks through all guilds, this one included, and gives up the old seat before taking the new
  // one. That keeps `seatOf`, which returns the first match, unambiguous.
  for (const other of world.guilds.values()) {
    const seat = seatOf(other, user);
    if (seat) leaveVoice(world, other, seat.channel, user);
  }
  // Users start with their own microphone muted. The server's mute and deafen flags are copied
  // from the member at this moment, so a later change to the member has to be applied to this
  // entry as well.
  channel.voice.set(user.id, {
    user_id: user.id,
    connected_at_ms: Date.now(),
    pinged_at: Date.now(),
    self_mute: true,
    self_deaf: false,
    server_mute: rights.muted,
    server_deaf: rights.deafened,
  });
  tellMembers(world, guild, channel);
}
