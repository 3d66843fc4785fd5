// Guilds: permissions, and a guild's record as a given caller sees it.
import { Refusal } from '../api.ts';
import { picture } from '../art/picture.ts';
import type { Category, Channel, Guild, Member, Role, User, World } from '../world.ts';
import { presenceOf, summaryOf } from './people.ts';

/** The permissions that this service itself checks; the numbers are bit positions. */
export const Permission = {
  manageGuild: 0,
  manageChannels: 1,
  manageRoles: 2,
  kickMembers: 3,
  banMembers: 4,
  createChannels: 5,
  sendMessages: 6,
  manageMessages: 7,
  connectVoice: 8,
  muteMembers: 10,
  viewChannel: 11,
  readHistory: 12,
  createInvite: 16,
  manageNicknames: 20,
  manageVoiceMembers: 25,
} as const;

/**
 * Adds powers of two, so each bit may be given only once: bits 11 and 12 make 2048 + 4096 = 6144,
 * but a repeated bit would carry into the next one.
 */
const maskOf = (...bits: number[]) => bits.reduce((mask, bit) => mask + 2 ** bit, 0);
/**
 * Bits 0 to 28, all set.
 */
const ALL = 2 ** 29 - 1;
/** The permissions of a non-member who previews the guild. */
const VISITOR = maskOf(Permission.viewChannel, Permission.readHistory);
/** Speaking, writing, sharing and inviting, but nothing that manages others. */
export const ORDINARY = maskOf(6, 8, 9, 11, 12, 13, 16, 19, 21, 23, 24, 28);

// Masks may hold bits beyond the 32nd, which the bit operators of numbers would lose.
const combine = (one: number, other: number) => Number(BigInt(one) | BigInt(other));
/**
 * Clears in the first mask the bits that are set in the second: 7 without 2 is 5. BigInt throws on
 * fractions, so masks must be whole numbers.
 */
const without = (one: number, other: number) => Number(BigInt(one) & ~BigInt(other));
/**
 * Divides instead of shifting, which would cut the mask to 32 bits. For mask 6144, bit 11 gives 3,
 * which is odd and so set; bit 10 gives 6, which is even and so clear.
 */
const holds = (mask: number, bit: number) => Math.floor(mask / 2 ** bit) % 2 === 1;

/**
 * The default role counts for each member without being listed in `role_ids`.
 */
const rolesOf = (guild: Guild, member: Member) =>
  guild.roles.filter((role) => role.is_default || member.role_ids.includes(role.id));

/**
 * Works out a mask in layers: the owner has everything, a non-member gets the fixed visitor mask,
 * and a member gets the union of their roles, adjusted by the channel's overrides. The first two
 * return early, so overrides affect neither of them.
 */
function permissionsOf(guild: Guild, user: User, channel?: Channel): number {
  if (guild.owner_id === user.id) return ALL;
  const member = guild.members.get(user.id);
  if (!member) return VISITOR;
  const roles = rolesOf(guild, member);
  const mask = roles.reduce((sum, role) => combine(sum, role.permissions), 0);
  // Other roles' overrides take precedence over the default role's, and the member's own over both.
  const steps = [
    roles.filter((role) => role.is_default).map((role) => role.id),
    roles.filter((role) => !role.is_default).map((role) => role.id),
    [String(user.id)],
  ];
  // The index of the step picks the kind of override: type 0 targets roles in the first two steps,
  // type 1 targets the member in the last. Target ids are strings, hence the conversion of the
  // user's id above.
  return steps.reduce((before, ids, step) => {
    const type = step === 2 ? 1 : 0;
    // Without a channel nothing is found, both masks stay 0 and the guild-wide permissions pass
    // through unchanged.
    const found = (channel?.overrides ?? []).filter((one) => one.target_type === type && ids.includes(one.target_id));
    const denied = found.reduce((sum, one) => combine(sum, one.deny), 0);
    const allowed = found.reduce((sum, one) => combine(sum, one.allow), 0);
    // Denials are removed before allowances are added, so an allowance wins within a step, and a
    // later step wins over an earlier one. From 6144, a default-role denial of 2048 leaves 4096;
    // an allowance of 2048 for another role then restores 6144.
    return combine(without(before, denied), allowed);
  }, mask);
}

export const may = (guild: Guild, user: User, bit: number, channel?: Channel): boolean =>
  holds(permissionsOf(guild, user, channel), bit);

export function guildAt(world: World, id: string): Guild {
  // The real id is tried first; a `sid` finds its guild only while that guild has it enabled.
  const guild = world.guilds.get(id) ?? [...world.guilds.values()].find((one) => one.sid_enabled && one.sid === id);
  if (!guild) throw new Refusal('服务器不存在', { status: 404 });
  return guild;
}

/** The guild, if the caller has this right in it. */
export function managedGuild(world: World, id: string, user: User, bit: number): Guild {
  const guild = guildAt(world, id);
  // Membership needs its own test: a visitor's mask holds the rights to view and to read history,
  // so `may` alone would let non-members pass for those bits.
  if (!guild.members.has(user.id)) throw new Refusal('你不是该服务器的成员', { status: 403 });
  if (!may(guild, user, bit)) throw new Refusal('没有权限执行此操作', { status: 403 });
  return guild;
}

/**
 * Searches this guild's channels only, so the id of another guild's channel gives the same 404 as
 * an unknown one.
 */
export function channelAt(guild: Guild, id: string): Channel {
  const channel = guild.channels.find((one) => one.id === id);
  if (!channel) throw new Refusal('频道不存在', { status: 404 });
  return channel;
}

export function channelView(guild: Guild, channel: Channel, user: User) {
  // Fields are picked one by one so that the password and the overrides stay out of the view.
  // Callers learn only whether a password exists and whether they have already passed it.
  const { id, name, type, topic, max_users, audio_quality, is_home, category_id } = channel;
  return {
    id,
    name,
    type,
    topic,
    online_count: channel.voice.size,
    ...(type === 1 && { max_users, audio_quality }),
    has_password: channel.password !== '',
    verified: channel.verified.has(user.id),
    my_permissions: permissionsOf(guild, user, channel),
    is_home,
    ...(category_id && { category_id }),
  };
}

/**
 * The points needed for each level, with the level as index. It must stay in ascending order
 * because the last threshold reached decides: 999 points give level 1, and 1000 give level 2.
 */
const LEVELS = [0, 300, 1000, 4000, 14000, 40000, 100000];

export function guildView(world: World, guild: Guild, user: User) {
  // Null selects the channels outside any category. Channels that the caller may not view are left
  // out, but their category is still listed, if need be with no children.
  const channelsOf = (category: string | null) =>
    guild.channels
      .filter((channel) => channel.category_id === category && may(guild, user, Permission.viewChannel, channel))
      .map((channel) => channelView(guild, channel, user));
  // Ids without a user record drop out here, so the member count and the online count cover only
  // users who exist in the world.
  const members = [...guild.members.keys()].flatMap((id) => world.users.get(id) ?? []);
  // What is named here is kept out of `record`; everything else in the guild goes into the view as
  // it is. A new guild field is therefore sent to callers unless it is added to this list.
  const { roles, categories, channels, members: _, bans, private: isPrivate, ...record } = guild;
  return {
    ...record,
    type: isPrivate ? 1 : 0,
    created_at: new Date(guild.created_at).toISOString(),
    my_permissions: permissionsOf(guild, user),
    top_channels: channelsOf(null),
    categories: categories.map(({ id, name, description }) => ({ id, name, description, children: channelsOf(id) })),
    online_count: members.filter((member) => world.isOnline(member)).length,
    member_count: members.length,
    member_avatars: members.slice(0, 5).map((member) => member.avatar),
    member_user_ids: members.slice(0, 5).map((member) => member.id),
    guild_level: LEVELS.findLastIndex((needed) => guild.guild_boost_points >= needed),
    game_name: world.games.find((game) => game.id === guild.game_id)?.name ?? '',
    is_university: guild.university_id !== null,
  };
}

export function memberView(world: World, guild: Guild, member: Member) {
  // The cast relies on the user existing: callers must not pass a member whose user record is
  // gone, because the lines below read its fields.
  const user = world.users.get(member.user_id) as User;
  return {
    ...summaryOf(world, user),
    nickname: member.nickname || user.nickname,
    presence_status: presenceOf(world, user),
    merit_level: member.merit_level,
    roles: rolesOf(guild, member)
      .filter((role) => !role.is_default)
      .map(({ id, name, color, hoist }) => ({ role_id: id, name, color, hoist })),
    muted: member.muted,
    deafened: member.deafened,
    joined_at: new Date(member.joined_at).toISOString(),
    is_owner: guild.owner_id === user.id,
    ...(guild.university_id !== null && {
      university_relation: user.university_id === guild.university_id ? 'local_student' : 'verified_guest',
    }),
  };
}

/**
 * Setting the entry replaces an existing one, so calling this for someone who is already a member
 * resets their roles, nickname and join time unless `given` carries them over.
 */
export function join(world: World, guild: Guild, user: User, given: Partial<Member> = {}): void {
  guild.members.set(user.id, {
    user_id: user.id,
    nickname: '',
    role_ids: [],
    joined_at: Date.now(),
    muted: false,
    deafened: false,
    merit_level: 0,
    ...given,
  });
  world.push.emit('guild', { guild });
}

/**
 * The position counts the non-default roles so far, so the first such role gets 0 and the next one
 * 1. Values in `given` come last and replace the defaults.
 */
export function addRole(world: World, guild: Guild, given: Partial<Role> & { name: string }): Role {
  const role: Role = {
    id: String(world.nextId()),
    color: '',
    description: '',
    permissions: ORDINARY,
    position: guild.roles.filter((one) => !one.is_default).length,
    is_default: false,
    mentionable: false,
    hoist: false,
    ...given,
  };
  guild.roles.push(role);
  return role;
}

export function addCategory(world: World, guild: Guild, name: string, description = ''): Category {
  const category = { id: String(world.nextId()), name, description, overrides: [] };
  guild.categories.push(category);
  return category;
}

export function addChannel(world: World, guild: Guild, given: Partial<Channel> & { name: string }): Channel {
  // The set, the maps and the lists are created anew on each call, so channels never share voice
  // members or verified users through the defaults.
  const channel: Channel = {
    id: String(world.nextId()),
    category_id: null,
    type: 0,
    topic: '',
    max_users: 99,
    audio_quality: 64,
    password: '',
    verified: new Set(),
    is_home: false,
    overrides: [],
    voice: new Map(),
    snapshot_version: 0,
    stage: { mode: 'free', mic_seat_user_ids: [] },
    ...given,
  };
  guild.channels.push(channel);
  return channel;
}

/** Only members who can manage messages may post in an announcement channel. */
export function addAnnouncements(
  world: World,
  guild: Guild,
  name: string,
  category_id: string,
  topic: string,
): Channel {
  // Relies on the default role being first in the list, as `addGuild` puts it there. Each member
  // holds that role, so the denial (bit 6, or 64) takes sending away in the first override step,
  // whichever role granted it.
  const everyone = {
    target_type: 0,
    target_id: guild.roles[0]?.id ?? '',
    allow: 0,
    deny: maskOf(Permission.sendMessages),
  };
  return addChannel(world, guild, {
    name,
    category_id,
    topic,
    type: 2,
    overrides: [{ id: String(world.nextId()), ...everyone }],
  });
}

export function addGuild(world: World, owner: User, given: Partial<Guild> & { name: string }): Guild {
  const id = given.id ?? String(world.nextId());
  // The short number is taken before the guild is stored: with two guilds present, the third gets
  // 600000 + 2 * 37 = 600074.
  const guild: Guild = {
    id,
    sid: String(600_000 + world.guilds.size * 37),
    sid_enabled: false,
    description: '',
    avatar: picture.guildIcon(given.name),
    cover_image: '',
    discover_cover_image: '',
    home_cover_image: '',
    private: false,
    owner_id: owner.id,
    guild_boost_points: 0,
    game_id: null,
    is_official: false,
    university_id: null,
    allow_external_students: true,
    welcome_channel_id: null,
    created_at: Date.now(),
    roles: [],
    categories: [],
    channels: [],
    members: new Map(),
    bans: new Set(),
    ...given,
  };
  world.guilds.set(id, guild);
  // Must be the first role added, since `addAnnouncements` takes the role at index 0 as
  // everyone's.
  addRole(world, guild, { name: '@everyone', is_default: true, position: 0 });
  const admin = addRole(world, guild, { name: '管理员', color: '#f67926', permissions: ALL, hoist: true });
  addChannel(world, guild, { name: '社区主页', type: 2, is_home: true });
  // Comes last because `join` emits the guild event, and by then the roles and the home channel
  // are in place. The owner needs a member entry too: `managedGuild` refuses anyone without one.
  join(world, guild, owner, { role_ids: [admin.id] });
  return guild;
}

/** Adds the default text and voice channels of a new guild. */
export function furnish(world: World, guild: Guild): void {
  const written = addCategory(world, guild, '文字频道');
  const spoken = addCategory(world, guild, '语音频道');
  const hall = addChannel(world, guild, { name: '闲聊大厅', category_id: written.id });
  addChannel(world, guild, { name: '开黑语音', type: 1, category_id: spoken.id });
  // Can be set only now, as the id exists once the channel has been added.
  guild.welcome_channel_id = hall.id;
}
