// The service's side of voice channels: seats, pings, mutes and the stage.
import { group, Refusal } from '../api.ts';
import { text } from '../fields.ts';
import { channelAt, guildAt, may, Permission } from '../rules/guilds.ts';
import { userAt } from '../rules/people.ts';
import { enterVoice, leaveVoice, seatOf, tellChannel, tellMembers, tellStage, voiceMembers } from '../rules/voice.ts';
import type { Channel, Guild, User } from '../world.ts';

/** Clients ping every 25 s; a member who misses two pings is removed. */
const SILENCE = 60_000;

export default group((api, world) => {
  // Removes members who have gone silent. The age is tested only when this runs, so a member can
  // stay somewhat longer than `SILENCE`.
  world.every(5000, () => {
    for (const guild of world.guilds.values()) {
      for (const channel of guild.channels) {
        // The spread takes a snapshot, so the loop doesn't depend on the map staying unchanged
        // while members are removed.
        for (const member of [...channel.voice.values()]) {
          if (Date.now() - member.pinged_at > SILENCE) leaveVoice(world, guild, channel, userAt(world, member.user_id));
        }
      }
    }
  });

  // Finds the user's channel and member entry in the guild, or refuses with a code of its own that
  // clients can tell from other refusals.
  const seated = (guild: Guild, user: User) => {
    const seat = seatOf(guild, user);
    if (!seat) throw new Refusal('你不在语音频道中', { code: 91005 });
    return seat;
  };

  // Permission is judged for the given channel, so the same user may be allowed in one channel and
  // refused in another.
  const manage = (guild: Guild, user: User, channel: Channel): void => {
    if (!may(guild, user, Permission.manageVoiceMembers, channel))
      throw new Refusal('没有权限执行此操作', { status: 403 });
  };

  api.get('/api/guilds/{id}/channels/{cid}/voice', ({ path }) =>
    voiceMembers(world, channelAt(guildAt(world, path.id), path.cid)),
  );

  api.post('/api/guilds/{id}/channels/{cid}/voice/join', ({ user, path, body }) => {
    const guild = guildAt(world, path.id);
    enterVoice(world, guild, channelAt(guild, path.cid), user, text(body.password));
  });

  api.post('/api/guilds/{id}/channels/{cid}/voice/leave', ({ user, path }) => {
    const guild = guildAt(world, path.id);
    leaveVoice(world, guild, channelAt(guild, path.cid), user);
  });

  api.post('/api/guilds/{id}/voice/ping', ({ user, path }) => {
    // Renews the time that the periodic check compares with `SILENCE`. A member who was already
    // removed gets the refusal from `seated` and has to join again.
    seated(guildAt(world, path.id), user).member.pinged_at = Date.now();
  });

  api.patch('/api/guilds/{id}/voice/state', ({ user, path, body }) => {
    const guild = guildAt(world, path.id);
    const { channel, member } = seated(guild, user);
    // Both flags joined as text, such as `falsetrue`, to compare after the update. Members are
    // told only if a flag really changed, so repeating the same state causes no broadcast.
    const before = `${member.self_mute}${member.self_deaf}`;
    // A field that is missing or not a boolean leaves its flag as it was, so a client can send
    // just one of them.
    if (typeof body.self_mute === 'boolean') member.self_mute = body.self_mute;
    if (typeof body.self_deaf === 'boolean') member.self_deaf = body.self_deaf;
    if (before !== `${member.self_mute}${member.self_deaf}`) tellMembers(world, guild, channel);
  });

  api.patch('/api/guilds/{id}/channels/{cid}/voice/{uid}', ({ user, path, body }) => {
    const guild = guildAt(world, path.id);
    const channel = channelAt(guild, path.cid);
    manage(guild, user, channel);
    // Path parameters are text while the map is keyed by numeric user ids, hence the conversion.
    const member = channel.voice.get(Number(path.uid));
    if (!member) throw new Refusal('该成员不在语音频道中', { status: 404 });
    const { user_id } = member;
    // Mute and deafen are independent, and each one that is given sends its own event, even if the
    // value stays the same.
    if (typeof body.server_mute === 'boolean') {
      member.server_mute = body.server_mute;
      tellChannel(world, channel, 'voice.server_mute', { user_id, muted: body.server_mute });
    }
    if (typeof body.server_deaf === 'boolean') {
      member.server_deaf = body.server_deaf;
      tellChannel(world, channel, 'voice.server_deaf', { user_id, deafened: body.server_deaf });
    }
    // Sent once, after both flags are set, so that the list shows the final state.
    tellMembers(world, guild, channel);
  });

  api.get(
    '/api/guilds/{id}/channels/{cid}/voice/stage',
    ({ path }) => channelAt(guildAt(world, path.id), path.cid).stage,
  );

  api.patch('/api/guilds/{id}/channels/{cid}/voice/stage/mode', ({ user, path, body }) => {
    const guild = guildAt(world, path.id);
    const channel = channelAt(guild, path.cid);
    manage(guild, user, channel);
    // Any mode other than `host` counts as `free`. The stage is replaced as a whole, so setting a
    // mode empties the mic seats even if the mode stays the same.
    channel.stage = { mode: body.mode === 'host' ? 'host' : 'free', mic_seat_user_ids: [] };
    return tellStage(world, guild, channel);
  });

  api.patch('/api/guilds/{id}/channels/{cid}/voice/stage/seat', ({ user, path, body }) => {
    const guild = guildAt(world, path.id);
    const channel = channelAt(guild, path.cid);
    if (!channel.voice.has(user.id)) throw new Refusal('请先加入语音频道');
    if (channel.stage.mode !== 'host') throw new Refusal('当前不是主持人模式');
    // Dropping the user first prevents duplicates. With seats [7, 9], user 7 asking for a seat
    // again moves to the end, [9, 7]; a value other than true just gives the seat up.
    const others = channel.stage.mic_seat_user_ids.filter((id) => id !== user.id);
    channel.stage.mic_seat_user_ids = body.on_seat === true ? [...others, user.id] : others;
    return tellStage(world, guild, channel);
  });
});
