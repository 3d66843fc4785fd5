// Channels and their categories: creating, moving, locking, and permission overrides.
import { group, Refusal } from '../../api.ts';
import { lockCode, text, whole } from '../../fields.ts';
import {
  addCategory,
  addChannel,
  channelAt,
  channelView,
  guildAt,
  managedGuild,
  may,
  Permission,
} from '../../rules/guilds.ts';
import type { Category, Channel, Guild, PermissionOverride } from '../../world.ts';

/**
 * Searches only the given guild, so a category id from another guild is refused like an unknown
 * one. It throws on a miss, so callers can use the result directly.
 */
function categoryAt(guild: Guild, id: string): Category {
  const category = guild.categories.find((one) => one.id === id);
  if (!category) throw new Refusal('分组不存在', { status: 404 });
  return category;
}

/**
 * Used for both categories and channels. Names that are empty or longer than 100 are refused, not
 * shortened, unlike descriptions and topics, which are cut to length.
 */
const nameOf = (value: unknown): string => {
  const name = text(value);
  if (!name || name.length > 100) throw new Refusal('请输入名称');
  return name;
};

/** Moves a channel to a position within its category. */
function place(guild: Guild, channel: Channel, position: number): void {
  const others = guild.channels.filter((one) => one !== channel);
  // The position counts the other channels of the same category, without the one being moved.
  // Moving A in [A, B, C] to 1 finds C among [B, C] and gives [B, A, C].
  const next = others.filter((one) => one.category_id === channel.category_id)[position];
  // The new place is looked up in the full guild list, which also holds channels of other
  // categories. A position past the last sibling finds nothing, and the channel goes to the end of
  // the list, which also makes it last in its category.
  others.splice(next ? others.indexOf(next) : others.length, 0, channel);
  guild.channels = others;
}

export default group((api, world) => {
  // Handlers call this after their edit is complete, so that the guild it sends out already
  // contains the change.
  const changed = (guild: Guild) => world.push.emit('guild', { guild });

  api.get('/api/guilds/{id}/categories', ({ user, path }) => {
    const guild = guildAt(world, path.id);
    // Channels without a category do not appear in this tree; the plain channel list further down
    // includes them.
    return guild.categories.map(({ id, name, description }) => ({
      id,
      name,
      description,
      children: guild.channels.filter((one) => one.category_id === id).map((one) => channelView(guild, one, user)),
    }));
  });

  api.post('/api/guilds/{id}/categories', ({ user, path, body }) => {
    const guild = managedGuild(world, path.id, user, Permission.manageChannels);
    // The overrides are left out of the reply; they have their own permission routes below.
    const { overrides, ...category } = addCategory(
      world,
      guild,
      nameOf(body.name),
      text(body.description).slice(0, 500),
    );
    changed(guild);
    return category;
  });

  api.put('/api/guilds/{id}/categories/{cid}', ({ user, path, body }) => {
    const guild = managedGuild(world, path.id, user, Permission.manageChannels);
    const category = categoryAt(guild, path.cid);
    category.name = nameOf(body.name);
    // A description that is not sent stays as it is, whereas the name is required on every update.
    if ('description' in body) category.description = text(body.description).slice(0, 500);
    changed(guild);
  });

  api.delete('/api/guilds/{id}/categories/{cid}', ({ user, path }) => {
    const guild = managedGuild(world, path.id, user, Permission.manageChannels);
    const category = categoryAt(guild, path.cid);
    // Refusing while channels remain keeps any channel from pointing at a category that no longer
    // exists.
    if (guild.channels.some((one) => one.category_id === category.id)) throw new Refusal('请先移除分组内的频道');
    guild.categories = guild.categories.filter((one) => one !== category);
    changed(guild);
  });

  api.get('/api/guilds/{id}/channels', ({ user, path }) => {
    const guild = guildAt(world, path.id);
    return guild.channels.map((channel) => channelView(guild, channel, user));
  });

  api.post('/api/guilds/{id}/channels', ({ user, path, body }) => {
    const guild = managedGuild(world, path.id, user, Permission.createChannels);
    const category = text(body.category_id);
    // An unknown type becomes 0. A max_users of 0 turns into 99 because of the || operator, while
    // an audio_quality of 0 is kept, as ?? replaces only a missing value. An empty category_id
    // puts the channel at the top level; any other must be a category of this guild.
    const channel = addChannel(world, guild, {
      name: nameOf(body.name),
      type: [0, 1, 2].find((type) => type === whole(body.type)) ?? 0,
      topic: text(body.topic).slice(0, 200),
      category_id: category ? categoryAt(guild, category).id : null,
      max_users: whole(body.max_users) || 99,
      audio_quality: whole(body.audio_quality) ?? 64,
      password: lockCode(body.password),
    });
    changed(guild);
    return channelView(guild, channel, user);
  });

  api.put('/api/guilds/{id}/channels/{cid}', ({ user, path, body }) => {
    const guild = managedGuild(world, path.id, user, Permission.manageChannels);
    const channel = channelAt(guild, path.cid);
    // Only fields present in the body are changed, which lets a client send just what it edited.
    if ('name' in body) channel.name = nameOf(body.name);
    if ('topic' in body) channel.topic = text(body.topic).slice(0, 200);
    if ('audio_quality' in body) channel.audio_quality = whole(body.audio_quality) ?? channel.audio_quality;
    // Zero is treated like a missing number here and keeps the current limit.
    if ('max_users' in body) channel.max_users = whole(body.max_users) || channel.max_users;
    if ('password' in body) {
      channel.password = lockCode(body.password);
      // Everyone who entered the earlier password has to verify again, even if the same password
      // was sent once more.
      channel.verified.clear();
    }
    // is_top_level takes precedence over a category_id in the same request.
    if (body.is_top_level === true) channel.category_id = null;
    else if ('category_id' in body) channel.category_id = categoryAt(guild, text(body.category_id)).id;
    // This has to follow the category change, because the position is counted within the category
    // the channel now belongs to.
    if ('position' in body) place(guild, channel, whole(body.position) ?? 0);
    changed(guild);
    return channelView(guild, channel, user);
  });

  api.delete('/api/guilds/{id}/channels/{cid}', ({ user, path }) => {
    const guild = managedGuild(world, path.id, user, Permission.manageChannels);
    const channel = channelAt(guild, path.cid);
    if (channel.is_home) throw new Refusal('社区主页不能删除');
    guild.channels = guild.channels.filter((one) => one !== channel);
    // Clears the welcome channel if it was the one deleted, so that the guild does not keep an id
    // that leads nowhere.
    if (guild.welcome_channel_id === channel.id) guild.welcome_channel_id = null;
    changed(guild);
  });

  api.post('/api/guilds/{id}/channels/{cid}/clone', ({ user, path, body }) => {
    const guild = managedGuild(world, path.id, user, Permission.manageChannels);
    const { category_id, type, topic, max_users, audio_quality, password, overrides } = channelAt(guild, path.cid);
    // Each override is copied and given a new id, so editing or deleting one on the clone does not
    // touch the source channel.
    const copies = overrides.map((one) => ({ ...one, id: String(world.nextId()) }));
    // The list of verified users is not part of the copy, although the password is. The name comes
    // from the request and is required.
    const copy = { category_id, type, topic, max_users, audio_quality, password, overrides: copies };
    const channel = addChannel(world, guild, { ...copy, name: nameOf(body.name) });
    changed(guild);
    return channelView(guild, channel, user);
  });

  api.post('/api/guilds/{id}/channels/{cid}/verify', ({ user, path, body }) => {
    const channel = channelAt(guildAt(world, path.id), path.cid);
    if (channel.password !== text(body.password)) throw new Refusal('密码错误', { status: 403 });
    // The user stays verified until a channel update that includes a password clears the set.
    channel.verified.add(user.id);
  });

  api.post('/api/guilds/{id}/channels/{cid}/messages/recall', ({ user, path, body }) => {
    const guild = guildAt(world, path.id);
    const channel = channelAt(guild, path.cid);
    // Either permission is enough: a moderator of the whole guild passes even if the check for
    // this channel says no.
    if (!may(guild, user, Permission.manageMessages) && !may(guild, user, Permission.manageMessages, channel)) {
      throw new Refusal('没有权限执行此操作', { status: 403 });
    }
    const sequence = whole(body.msg_seq);
    // Refuses 0 as well as a missing or unreadable sequence number.
    if (!sequence) throw new Refusal('消息不存在');
    // The group name is the channel id with a prefix, so channel 12 is addressed as ch_12.
    world.push.emit('recall', { group: `ch_${channel.id}`, sequence });
  });

  // Overrides of channels and categories have the same form.

  const holder = (guild: Guild, kind: 'channels' | 'categories', id: string): { overrides: PermissionOverride[] } =>
    kind === 'channels' ? channelAt(guild, id) : categoryAt(guild, id);

  // Registers the same three routes for both kinds. holder returns the stored channel or category
  // itself, so assigning its overrides changes the guild directly.
  for (const kind of ['channels', 'categories'] as const) {
    const path = `/api/guilds/{id}/${kind}/{cid}/permissions` as const;

    api.get(path, ({ path: { id, cid } }) => holder(guildAt(world, id), kind, cid).overrides);

    api.put(path, ({ user, path: { id, cid }, body }) => {
      const guild = managedGuild(world, id, user, Permission.manageRoles);
      const target = holder(guild, kind, cid);
      // Ids are turned into strings first, so a target_id sent as the number 12 can match the role
      // id '12'. The empty default keeps a missing id from becoming the text 'undefined'.
      const [target_type, target_id] = [whole(body.target_type) ?? 0, text(String(body.target_id ?? ''))];
      // Type 0 refers to a role by its string id. Any other type refers to a member, whose id is a
      // number: '42' is looked up as 42.
      const known =
        target_type === 0 ? guild.roles.some((one) => one.id === target_id) : guild.members.has(Number(target_id));
      if (!known) throw new Refusal('角色或成员不存在');
      // Removes the earlier override for the same target, so each role or member has at most one
      // per channel or category.
      const rest = target.overrides.filter((one) => one.target_type !== target_type || one.target_id !== target_id);
      const saved = { allow: whole(body.allow) ?? 0, deny: whole(body.deny) ?? 0 };
      // The new override replaces the earlier one completely: an allow or deny that was not sent
      // becomes 0 and is not carried over. It also gets a new id, so clients must use the returned
      // one for a later delete.
      const override = { id: String(world.nextId()), target_type, target_id, ...saved };
      target.overrides = [...rest, override];
      changed(guild);
      return override;
    });

    api.delete(`${path}/{oid}`, ({ user, path: { id, cid, oid } }) => {
      const guild = managedGuild(world, id, user, Permission.manageRoles);
      const target = holder(guild, kind, cid);
      // An unknown oid removes nothing and is not an error; the guild is still announced as
      // changed.
      target.overrides = target.overrides.filter((one) => one.id !== oid);
      changed(guild);
    });
  }
});
