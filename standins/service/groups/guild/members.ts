// The people of a guild: members, roles and bans.
import { group, Refusal } from '../../api.ts';
import { list, paged, text, whole } from '../../fields.ts';
import { addRole, guildAt, managedGuild, may, memberView, Permission } from '../../rules/guilds.ts';
import { summaryOf, userAt } from '../../rules/people.ts';
import { leaveVoice, seatOf, tellChannel, tellMembers } from '../../rules/voice.ts';
import type { Guild, Member, Role, User, World } from '../../world.ts';

/**
 * Members are keyed by numeric user id, so the path text is converted first. Text that gives no
 * number is looked up as 0.
 */
function memberAt(guild: Guild, uid: string): Member {
  const member = guild.members.get(whole(uid) ?? 0);
  if (!member) throw new Refusal('对方不是该服务器的成员', { status: 404 });
  return member;
}

/**
 * Matches on the id string within this guild only, so a role id taken from another guild ends in a
 * 404.
 */
function roleAt(guild: Guild, id: string): Role {
  const role = guild.roles.find((one) => one.id === id);
  if (!role) throw new Refusal('角色不存在', { status: 404 });
  return role;
}

/** Removes a member from a guild and its voice channels; the owner can't be removed. */
function remove(world: World, guild: Guild, user: User): void {
  if (guild.owner_id === user.id) throw new Refusal('不能移除服务器所有者', { status: 403 });
  // The seat is vacated before the member record goes, in the same order as when someone leaves by
  // themselves.
  const seat = seatOf(guild, user);
  if (seat) leaveVoice(world, guild, seat.channel, user);
  guild.members.delete(user.id);
  world.push.emit('guild', { guild });
}

export default group((api, world) => {
  api.get('/api/guilds/{id}/members', ({ path, query }) => {
    const guild = guildAt(world, path.id);
    const all = [...guild.members.values()];
    // Any query parameter at all turns paging on. With none, the full member list is returned and
    // total is its length.
    const { list: members, ...page } = query.size > 0 ? paged(all, query, 200) : { list: all, total: all.length };
    return { list: members.map((member) => memberView(world, guild, member)), ...page };
  });

  api.get('/api/guilds/{id}/members/check', ({ user, path }) => {
    // An outsider isn't an error here: the reply is is_member false with an empty nickname.
    const member = guildAt(world, path.id).members.get(user.id);
    return { is_member: member !== undefined, nickname: member?.nickname ?? '' };
  });

  api.put('/api/guilds/{id}/members/{uid}', ({ user, path, body }) => {
    const guild = guildAt(world, path.id);
    const member = memberAt(guild, path.uid);
    // Members may change their own nickname freely; the permission matters only for someone
    // else's.
    if (member.user_id !== user.id && !may(guild, user, Permission.manageNicknames)) {
      throw new Refusal('没有权限修改他人昵称', { status: 403 });
    }
    const nickname = text(body.nickname);
    // Spreading counts code points, so a simple emoji is one here where .length would say two. An
    // empty nickname passes and clears the old one.
    if ([...nickname].length > 10) throw new Refusal('昵称不能超过 10 个字符');
    member.nickname = nickname;
  });

  api.delete('/api/guilds/{id}/members/{uid}', ({ user, path }) => {
    const guild = managedGuild(world, path.id, user, Permission.kickMembers);
    // memberAt comes first so that a user outside the guild gives a 404; remove then refuses the
    // owner.
    remove(world, guild, userAt(world, memberAt(guild, path.uid).user_id));
  });

  api.put('/api/guilds/{id}/members/{uid}/roles', ({ user, path, body }) => {
    const guild = managedGuild(world, path.id, user, Permission.manageRoles);
    // Every id is resolved before anything is assigned, so a single unknown role refuses the
    // request and the member keeps their former roles.
    const roles = list(body.role_ids).map((id) => roleAt(guild, String(id)));
    // The list is replaced, not extended: a member with roles a and b who is sent only b loses a.
    // The default role is filtered out and isn't stored on members.
    memberAt(guild, path.uid).role_ids = roles.filter((role) => !role.is_default).map((role) => role.id);
    world.push.emit('guild', { guild });
  });

  api.patch('/api/guilds/{id}/members/{uid}/mute', ({ user, path, body }) => {
    const guild = managedGuild(world, path.id, user, Permission.muteMembers);
    const member = memberAt(guild, path.uid);
    // Anything but a boolean leaves the flag alone, so either one can be changed without the
    // other.
    if (typeof body.muted === 'boolean') member.muted = body.muted;
    if (typeof body.deafened === 'boolean') member.deafened = body.deafened;
    const seat = seatOf(guild, userAt(world, member.user_id));
    // The flags stay on the member record even when the person isn't in voice. The rest only
    // copies them to a seat in use and tells its channel.
    if (!seat) return;
    seat.member.server_mute = member.muted;
    seat.member.server_deaf = member.deafened;
    const { user_id, muted, deafened } = member;
    // An event goes out only for a field the body named: sending just muted announces
    // voice.server_mute and no voice.server_deaf.
    if ('muted' in body) tellChannel(world, seat.channel, 'voice.server_mute', { user_id, muted });
    if ('deafened' in body) tellChannel(world, seat.channel, 'voice.server_deaf', { user_id, deafened });
    tellMembers(world, guild, seat.channel);
  });

  api.get('/api/guilds/{id}/roles', ({ path }) => guildAt(world, path.id).roles);

  // Holds only the fields that were sent, so merging it over a role leaves the others alone. An
  // empty name counts as not sent: a new role then keeps its default name and an existing one its
  // present name. Permissions or a position that can't be read become 0.
  const givenRole = (body: Record<string, unknown>): Partial<Role> => ({
    ...(text(body.name) && { name: text(body.name).slice(0, 50) }),
    ...('color' in body && { color: text(body.color) }),
    ...('description' in body && { description: text(body.description) }),
    ...('permissions' in body && { permissions: whole(body.permissions) ?? 0 }),
    ...('mentionable' in body && { mentionable: body.mentionable === true }),
    ...('hoist' in body && { hoist: body.hoist === true }),
    ...('position' in body && { position: whole(body.position) ?? 0 }),
  });

  api.post('/api/guilds/{id}/roles', ({ user, path, body }) => {
    const guild = managedGuild(world, path.id, user, Permission.manageRoles);
    // The check runs before the addition, so with 100 roles one more is accepted and with 101 it
    // is refused. The default role counts too.
    if (guild.roles.length > 100) throw new Refusal('角色数量已达上限');
    const role = addRole(world, guild, { name: '新角色', ...givenRole(body) });
    world.push.emit('guild', { guild });
    return role;
  });

  api.put('/api/guilds/{id}/roles/{rid}', ({ user, path, body }) => {
    const guild = managedGuild(world, path.id, user, Permission.manageRoles);
    Object.assign(roleAt(guild, path.rid), givenRole(body));
    // The first role keeps its place whatever its position says; only the rest are sorted, in
    // ascending order. Positions 5, 3, 1 become 5, 1, 3. Code that reorders guild.roles must keep
    // that first entry in front.
    const [everyone, ...others] = guild.roles;
    guild.roles = [everyone as Role, ...others.sort((a, b) => a.position - b.position)];
    world.push.emit('guild', { guild });
  });

  api.delete('/api/guilds/{id}/roles/{rid}', ({ user, path }) => {
    const guild = managedGuild(world, path.id, user, Permission.manageRoles);
    const role = roleAt(guild, path.rid);
    if (role.is_default) throw new Refusal('默认角色不能删除');
    guild.roles = guild.roles.filter((one) => one !== role);
    // Members refer to roles by id, so the deleted id is taken out of every member's list to leave
    // none pointing at a missing role.
    for (const member of guild.members.values()) member.role_ids = member.role_ids.filter((id) => id !== role.id);
    world.push.emit('guild', { guild });
  });

  api.get('/api/guilds/{id}/bans', ({ user, path, query }) => {
    // Either permission opens the list. Someone who may ban is checked for banMembers; anyone else
    // is checked for manageGuild.
    const mayBan = may(guildAt(world, path.id), user, Permission.banMembers);
    const guild = managedGuild(world, path.id, user, mayBan ? Permission.banMembers : Permission.manageGuild);
    // Returning an empty array from flatMap drops banned ids that no longer have a user.
    const banned = [...guild.bans].flatMap((id) => world.users.get(id) ?? []);
    return paged(
      banned.map((one) => summaryOf(world, one)),
      query,
    );
  });

  api.get('/api/guilds/{id}/bans/{uid}', ({ path }) => ({
    banned: guildAt(world, path.id).bans.has(userAt(world, path.uid).id),
  }));

  api.put('/api/guilds/{id}/bans/{uid}', ({ user, path }) => {
    const guild = managedGuild(world, path.id, user, Permission.banMembers);
    const banned = userAt(world, path.uid);
    if (guild.owner_id === banned.id) throw new Refusal('不能封禁服务器所有者', { status: 403 });
    // The entry is read by enter when someone tries to join. Being a set, it takes a repeated ban
    // without change.
    guild.bans.add(banned.id);
  });

  api.delete('/api/guilds/{id}/bans/{uid}', ({ user, path }) => {
    // Lifting a ban that doesn't exist changes nothing and isn't refused.
    managedGuild(world, path.id, user, Permission.banMembers).bans.delete(userAt(world, path.uid).id);
  });
});
