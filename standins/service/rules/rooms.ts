// Team-up rooms: their members and owner, and the events posted to their chat group.
import { Refusal } from '../api.ts';
import type { Room, User, World } from '../world.ts';

/**
 * The owner starts as a member who is ready, whereas those who enter later start as not ready. The
 * map's insertion order matters: `leaveRoom` reads it as the order of arrival.
 */
export function addRoom(
  world: World,
  owner: User,
  given: Pick<Room, 'room_name' | 'description' | 'game_id' | 'guild_id' | 'tags' | 'max_players' | 'password'>,
  id = `room_${world.nextId()}`,
): Room {
  const room: Room = {
    id,
    owner_id: owner.id,
    verified: new Set(),
    members: new Map([[owner.id, true]]),
    status: 0,
    created_at: Date.now(),
    ...given,
  };
  world.rooms.set(id, room);
  return room;
}

export function roomAt(world: World, id: string): Room {
  const room = world.rooms.get(id);
  if (!room) throw new Refusal('房间不存在或已关闭', { status: 404, code: 50004 });
  return room;
}

export function roomView(world: World, room: Room, viewer: User) {
  const { id, room_name, description, game_id, guild_id, tags, max_players, owner_id, status, password } = room;
  const game = world.games.find((one) => one.id === game_id);
  const owner = world.users.get(owner_id);
  // Membership decides three things in the view: whether the password is included, whether the
  // viewer counts as verified, and whether they have joined.
  const inside = room.members.has(viewer.id);
  return {
    id,
    room_name,
    description,
    game: game?.name ?? '',
    game_id,
    game_cover_url: game?.cover_url ?? '',
    guild_id,
    tags,
    current_players: room.members.size,
    max_players,
    owner_id,
    owner_nickname: owner?.nickname ?? '',
    owner_avatar: owner?.avatar ?? '',
    is_private: password !== '',
    // Only members of the room get the password.
    ...(inside && { password }),
    verified: inside || room.verified.has(viewer.id),
    joined: inside,
    status,
    created_at: new Date(room.created_at).toISOString(),
    members: [...room.members].flatMap(([member, ready]) => {
      const user = world.users.get(member);
      return user ? { user_id: user.id, uid: user.uid, nickname: user.nickname, avatar: user.avatar, ready } : [];
    }),
  };
}

/** Posts an event to the room's chat group. */
export function tellRoom(world: World, room: Room, msg_type: string, data: Record<string, unknown> = {}): void {
  // The timestamp is in whole seconds, unlike the room's own times in milliseconds. Fields in
  // `data` come last and would replace those of the same name.
  world.push.emit('group-message', {
    group: room.id,
    data: { msg_type, room_id: room.id, ts: Math.floor(Date.now() / 1000), ...data },
  });
}

export function enterRoom(world: World, room: Room, user: User, password: string): void {
  if (room.members.has(user.id)) throw new Refusal('你已经在该房间中', { code: 50006 });
  // A room with an `invited` list admits only the people on it, and the right password doesn't
  // help others. Without a list this test is skipped.
  if (room.invited && !room.invited.includes(user.id)) throw new Refusal('你不能进入该房间', { status: 403 });
  if (room.members.size >= room.max_players) throw new Refusal('房间已满', { code: 50005 });
  // Someone who gave the password once stays verified, so they can leave and come back without it,
  // even if it was changed in between.
  if (room.password !== '' && !room.verified.has(user.id)) {
    if (password !== room.password)
      throw new Refusal(password ? '密码错误' : '请输入房间密码', { status: 403, code: 50007 });
    room.verified.add(user.id);
  }
  room.members.set(user.id, false);
  tellRoom(world, room, 'room.member_joined', { user_id: user.id, nickname: user.nickname });
}

/** When the owner leaves, the longest-present member takes over; the room closes when the last member leaves. */
export function leaveRoom(world: World, room: Room, user: User, event = 'room.member_left'): void {
  // Leaving a room one isn't in has no effect and posts nothing, so a repeated call can't trigger
  // a second handover.
  if (!room.members.delete(user.id)) return;
  tellRoom(world, room, event, { user_id: user.id, nickname: user.nickname });
  // A map yields its keys in insertion order, so the first one left belongs to whoever has been
  // here longest. It is undefined once the room is empty.
  const [next] = room.members.keys();
  if (next === undefined) {
    // An order's room lasts as long as its service.
    if (!room.id.startsWith('room_order_')) closeRoom(world, room);
    return;
  }
  if (room.owner_id !== user.id) return;
  // The new owner is stored before the event goes out, so the room already agrees with what the
  // event says.
  room.owner_id = next;
  const new_owner_name = world.users.get(next)?.nickname ?? '';
  tellRoom(world, room, 'room.owner_transferred', { new_owner_id: next, new_owner_name });
}

export function closeRoom(world: World, room: Room): void {
  // Only the entry in the world goes away; the room object stays usable, so the closing event can
  // still take its group id from it.
  world.rooms.delete(room.id);
  tellRoom(world, room, 'room.closed');
}
