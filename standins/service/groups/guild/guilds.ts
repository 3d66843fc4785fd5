// Guilds themselves: lists, discovery, settings, joining and leaving, invitations, levels.
import { group, Refusal } from '../../api.ts';
import { paged, text, whole } from '../../fields.ts';
import { spendEnergy } from '../../rules/energy.ts';
import {
  addGuild,
  channelAt,
  furnish,
  guildAt,
  guildView,
  join,
  managedGuild,
  may,
  Permission,
} from '../../rules/guilds.ts';
import { userAt } from '../../rules/people.ts';
import { leaveVoice, seatOf } from '../../rules/voice.ts';
import type { Guild, User } from '../../world.ts';

/**
 * An expire_type without an entry here, such as '2d', yields undefined and the invite is refused.
 * Infinity carries through the expiry sum, so a permanent invite never compares as past, and
 * inviteView reports its expires_at as null.
 */
const DAYS: Record<string, number> = { '1d': 1, '3d': 3, '7d': 7, permanent: Number.POSITIVE_INFINITY };

interface Invite {
  code: string;
  guild: Guild;
  inviter: User;
  target_type: string;
  target_id: string;
  /**
   * Milliseconds since the epoch, or Infinity for a permanent invite.
   */
  expires: number;
}

/**
 * Answered for a user and guild with nothing saved. The reader spreads this object into a new one,
 * so it isn't changed by a reply.
 */
const DEFAULT_SETTINGS = {
  do_not_disturb: false,
  notification_level: 'all',
  mention_everyone: true,
  mention_all_roles: true,
};

export default group((api, world) => {
  // Keyed by the lower-case code. Expiry is judged when inviteAt reads an entry, not by a timer.
  const invites = new Map<string, Invite>();
  /** Notification settings by user and guild. */
  const settings = new Map<string, typeof DEFAULT_SETTINGS>();

  // Compares owner_id alone, so a member with wide permissions still can't delete or transfer the
  // guild.
  const own = (guild: Guild, user: User): void => {
    if (guild.owner_id !== user.id) throw new Refusal('只有服务器所有者可以执行此操作', { status: 403 });
  };

  // The ban is checked before membership. Privacy is left to the caller: the join route refuses
  // outsiders of a private guild itself, while accepting an invite comes straight here and so can
  // admit them.
  const enter = (guild: Guild, user: User): void => {
    if (guild.bans.has(user.id)) throw new Refusal('你已被该服务器封禁', { status: 403 });
    if (guild.members.has(user.id)) throw new Refusal('你已经是该服务器的成员');
    join(world, guild, user);
  };

  api.get('/api/guilds', ({ user }) =>
    [...world.guilds.values()]
      .filter((guild) => guild.members.has(user.id))
      .map((guild) => {
        // Channels and categories are taken out of each entry; a client gets them by asking for a
        // single guild.
        const { top_channels, categories, ...record } = guildView(world, guild, user);
        return record;
      }),
  );

  api.get('/api/guilds/discover', ({ user, query }) => {
    // An empty keyword filters nothing, because includes('') is true for every string. The
    // is_official value is compared as text, so 'false' selects the unofficial guilds and leaving
    // it out selects both kinds.
    const [official, keyword] = [query.get('is_official'), text(query.get('keyword')).toLowerCase()];
    const found = [...world.guilds.values()]
      .filter((guild) => !guild.private)
      .filter((guild) => !official || String(guild.is_official) === official)
      .filter((guild) => `${guild.name}\n${guild.description}`.toLowerCase().includes(keyword))
      .sort((a, b) => b.members.size - a.members.size);
    // The page is cut before guildView runs, so views are built only for the guilds returned.
    const { list, ...page } = paged(found, query);
    return { list: list.map((guild) => guildView(world, guild, user)), ...page };
  });

  api.get('/api/guilds/sid/{sid}', ({ user, path }) => guildView(world, guildAt(world, path.sid), user));

  api.post('/api/guilds', ({ user, body }) => {
    const name = text(body.name);
    // The length counts UTF-16 units: a common Chinese character is one, many emoji are two or
    // more.
    if (!name || name.length > 50) throw new Refusal('请输入服务器名称');
    const avatar = text(body.avatar);
    // The id, owner and defaults come from addGuild. An empty avatar is left out of the call
    // instead of being passed as an empty string.
    const guild = addGuild(world, user, {
      name,
      description: text(body.description),
      private: body.type === 'private',
      game_id: whole(body.game_id) || null,
      ...(avatar && { avatar }),
    });
    furnish(world, guild);
    return guild.id;
  });

  api.get('/api/guilds/{id}', ({ user, path }) => {
    const guild = guildAt(world, path.id);
    if (guild.private && !guild.members.has(user.id)) throw new Refusal('私密服务器仅对成员开放', { status: 403 });
    return guildView(world, guild, user);
  });

  api.put('/api/guilds/{id}', ({ user, path, body }) => {
    const guild = managedGuild(world, path.id, user, Permission.manageGuild);
    // A body without a name keeps the present one; a name that is sent but empty is refused before
    // any field is written.
    if ('name' in body && !text(body.name)) throw new Refusal('请输入服务器名称');
    // The test with "in" separates a field left out, which keeps its value, from one sent empty,
    // which clears it.
    for (const name of [
      'name',
      'description',
      'avatar',
      'cover_image',
      'discover_cover_image',
      'home_cover_image',
    ] as const) {
      if (name in body) guild[name] = text(body[name]);
    }
    for (const name of ['sid_enabled', 'allow_external_students'] as const) {
      // Only a literal true switches these on; 'true' or 1 stores false.
      if (name in body) guild[name] = body[name] === true;
    }
    if ('type' in body) guild.private = body.type === 'private';
    if ('game_id' in body) guild.game_id = whole(body.game_id) || null;
    if ('welcome_channel_id' in body) {
      const id = text(body.welcome_channel_id);
      // An empty id removes the welcome channel. Any other id is looked up among this guild's
      // channels before it is stored.
      guild.welcome_channel_id = id === '' ? null : channelAt(guild, id).id;
    }
    world.push.emit('guild', { guild });
  });

  api.delete('/api/guilds/{id}', ({ user, path }) => {
    const guild = guildAt(world, path.id);
    own(guild, user);
    // Taking the guild out of the map also ends its invites, since inviteAt checks that the guild
    // is still there.
    world.guilds.delete(guild.id);
    world.push.emit('guild', { guild });
  });

  api.post('/api/guilds/{id}/join', ({ user, path }) => {
    const guild = guildAt(world, path.id);
    // A member of a private guild passes this line and is then told by enter that they already
    // belong.
    if (guild.private && !guild.members.has(user.id)) throw new Refusal('该服务器仅限邀请加入', { status: 403 });
    enter(guild, user);
  });

  api.post('/api/guilds/{id}/leave', ({ user, path }) => {
    const guild = guildAt(world, path.id);
    if (guild.owner_id === user.id) throw new Refusal('服务器所有者不能离开，请先转让服务器');
    const seat = seatOf(guild, user);
    // The voice seat is given up while the user is still a member; only then is the membership
    // deleted.
    if (seat) leaveVoice(world, guild, seat.channel, user);
    // Map.delete returns false when there was nothing to remove, so this one call both removes the
    // member and detects an outsider, before any event goes out.
    if (!guild.members.delete(user.id)) throw new Refusal('你不是该服务器的成员');
    world.push.emit('guild', { guild });
  });

  api.post('/api/guilds/{id}/transfer', ({ user, path, body }) => {
    const guild = guildAt(world, path.id);
    own(guild, user);
    const heir = userAt(world, body.target_user_id);
    if (!guild.members.has(heir.id)) throw new Refusal('对方不是该服务器的成员');
    if (heir === user) throw new Refusal('你已经是服务器所有者');
    guild.owner_id = heir.id;
    // Empties the former owner's role list in place. With the overrides dropped below, they keep
    // no role or personal exception from their time as owner.
    guild.members.get(user.id)?.role_ids.splice(0);
    for (const holder of [...guild.channels, ...guild.categories]) {
      // Drops an override only if its target_type is 1 and its target_id is the former owner's id
      // as a string. Other types stay, even where the id happens to match.
      holder.overrides = holder.overrides.filter((one) => one.target_type !== 1 || one.target_id !== String(user.id));
    }
    world.push.emit('guild', { guild });
  });

  api.post('/api/guilds/{id}/level/boost', ({ user, path, body }) => {
    const guild = guildAt(world, path.id);
    const points = whole(body.points) ?? 0;
    if (!guild.members.has(user.id)) throw new Refusal('关注服务器后才能参与助力', { status: 403 });
    if (points <= 0) throw new Refusal('助力数量不正确');
    // Energy is spent before the points are added, so if spendEnergy throws, the guild's total
    // stays as it was.
    spendEnergy(user, points, 'guild_level_boost', `为「${guild.name}」助力`);
    guild.guild_boost_points += points;
    return { guild_boost_points: guild.guild_boost_points };
  });

  api.get('/api/guilds/{id}/notification-settings', ({ user, path }) => ({
    guild_id: path.id,
    ...(settings.get(`${user.id}/${path.id}`) ?? DEFAULT_SETTINGS),
  }));

  api.put('/api/guilds/{id}/notification-settings', ({ user, path, body }) => {
    const level = text(body.notification_level);
    if (!['all', 'mentions', 'none'].includes(level)) throw new Refusal('通知级别不正确');
    // A save replaces the whole record and doesn't merge with the defaults: a body holding only
    // notification_level 'all' stores mention_everyone as false, though the default is true.
    const saved = {
      do_not_disturb: body.do_not_disturb === true,
      notification_level: level,
      mention_everyone: body.mention_everyone === true,
      mention_all_roles: body.mention_all_roles === true,
    };
    settings.set(`${user.id}/${path.id}`, saved);
    return { guild_id: path.id, ...saved };
  });

  // Unknown, expired and orphaned invites get the same 404, so a caller can't tell them apart. The
  // code is lower-cased first, which lets a link typed in capitals work.
  const inviteAt = (code: string): Invite => {
    const invite = invites.get(code.toLowerCase());
    if (!invite || invite.expires < Date.now() || !world.guilds.has(invite.guild.id)) {
      throw new Refusal('邀请链接已失效', { status: 404 });
    }
    return invite;
  };

  const inviteView = ({ code, guild, inviter, target_type, target_id, expires }: Invite) => {
    // Looks for a channel of the guild first, then for a room. When neither has the id, as with
    // 'recruit', the view falls back to the name of the recruiting hall.
    const target = guild.channels.find((one) => one.id === target_id)?.name ?? world.rooms.get(target_id)?.room_name;
    return {
      code,
      server: {
        id: guild.id,
        name: guild.name,
        avatar: guild.avatar,
        online_count: [...guild.members.keys()].filter((id) => world.isOnline(world.users.get(id) as User)).length,
      },
      inviter: { user_id: inviter.id, nickname: inviter.nickname, avatar: inviter.avatar },
      target_type,
      target: { id: target_id, name: target ?? '招募大厅' },
      target_url: `/channels/${guild.id}/${target_id}`,
      expires_at: Number.isFinite(expires) ? new Date(expires).toISOString() : null,
    };
  };

  api.post('/api/guild-invite-links', ({ user, body, origin }) => {
    const guild = guildAt(world, text(body.guild_id));
    const [target_type, target_id] = [text(body.target_type), text(body.target_id)];
    if (!guild.members.has(user.id) || !may(guild, user, Permission.createInvite)) {
      throw new Refusal('没有权限创建邀请', { status: 403 });
    }
    // A target must be the word 'recruit', a channel of this guild or an existing room.
    const known =
      target_id === 'recruit' || guild.channels.some((one) => one.id === target_id) || world.rooms.has(target_id);
    const days = DAYS[text(body.expire_type)];
    if (!known || !days) throw new Refusal('邀请信息不完整');
    // The multiplier shares no factor with 36, so ids that differ by less than 36 ** 6 give
    // different codes. Id 1 gives 48271, which is '118v' in base 36 and is padded to '00118v'.
    const code = ((world.nextId() * 48_271) % 36 ** 6).toString(36).padStart(6, '0');
    // For '7d' this adds 7 × 86,400,000 = 604,800,000 milliseconds to the present time.
    const invite = { code, guild, inviter: user, target_type, target_id, expires: Date.now() + days * 86_400_000 };
    invites.set(code, invite);
    return { invite_link: `${origin}/i/${code}`, ...inviteView(invite) };
  });

  api.open.get('/api/guild-invite-links/{code}', ({ path }) => inviteView(inviteAt(path.code)));

  api.delete('/api/guild-invite-links/{code}', ({ user, path }) => {
    const invite = inviteAt(path.code);
    if (invite.inviter !== user) throw new Refusal('只能撤销自己的邀请', { status: 403 });
    // Deletes by the stored code, because the one in the path may be in capitals and would miss
    // the map key.
    invites.delete(invite.code);
  });

  api.post('/api/guild-invite-links/{code}/accept', ({ user, path }) => {
    const invite = inviteAt(path.code);
    // Someone who already belongs skips enter, which would refuse them, and simply gets the
    // invite's view. A newcomer still passes the ban check there.
    if (!invite.guild.members.has(user.id)) enter(invite.guild, user);
    return inviteView(invite);
  });
});
