/*
 * Handles game rooms from creation to closing: finding and editing them, joining, leaving,
 * kicking, readiness and the start. The rooms live in `world.rooms`, where the order operations
 * also put their private ones. Handlers check the request and the caller's role, then leave
 * entering, leaving and closing to the shared room rules. After a change they tell the room
 * through `tellRoom`, and most answer with `roomView` as the caller sees it.
 */
import { group, Refusal } from '../api.ts';
import { list, lockCode, text, whole } from '../fields.ts';
import { guildAt } from '../rules/guilds.ts';
import { userAt } from '../rules/people.ts';
import { addRoom, closeRoom, enterRoom, leaveRoom, roomAt, roomView, tellRoom } from '../rules/rooms.ts';
import type { Room, User, World } from '../world.ts';

const tagsOf = (value: unknown) => list(value).map(text).filter(Boolean);

/**
 * For changes reserved to the owner. A member who isn't the owner gets a 403.
 */
function ownRoom(world: World, id: string, user: User): Room {
  const room = roomAt(world, id);
  if (room.owner_id !== user.id) throw new Refusal('只有房主可以执行此操作', { status: 403 });
  return room;
}

/**
 * Defaults to 5 places and accepts `smallest` to 10. Editing raises `smallest` to the current
 * number of members.
 */
function limitOf(value: unknown, smallest = 2): number {
  const limit = whole(value) ?? 5;
  if (limit < smallest || limit > 10) throw new Refusal('人数上限不正确');
  return limit;
}

export default group((api, world) => {
  api.get('/api/rooms', ({ user, query }) => {
    const wanted = { guild: query.get('guild_id'), game: query.get('game'), status: query.get('status') };
    const tags = query.getAll('tags');
    // Order rooms are meant for two people and stay out of the list. Absent parameters don't
    // filter, and a room must carry all requested tags. The game is compared last, because its
    // name is read from the view.
    return [...world.rooms.values()]
      .filter((room) => !room.id.startsWith('room_order_'))
      .filter((room) => !wanted.guild || room.guild_id === wanted.guild)
      .filter((room) => !wanted.status || room.status === whole(wanted.status))
      .filter((room) => query.get('exclude_full') !== 'true' || room.members.size < room.max_players)
      .filter((room) => tags.every((tag) => room.tags.includes(tag)))
      .map((room) => roomView(world, room, user))
      .filter((room) => !wanted.game || room.game === wanted.game);
  });

  api.post('/api/rooms', ({ user, body }) => {
    const room_name = text(body.room_name);
    if (!room_name || room_name.length > 30) throw new Refusal('请输入 30 个字以内的房间名称');
    const game = world.games.find((one) => one.id === whole(body.game_id));
    if (!game) throw new Refusal('请选择游戏');
    const room = addRoom(world, user, {
      room_name,
      description: text(body.description).slice(0, 200),
      game_id: game.id,
      guild_id: guildAt(world, text(body.guild_id)).id,
      tags: tagsOf(body.tags),
      max_players: limitOf(body.max_players),
      password: lockCode(body.password),
    });
    return roomView(world, room, user);
  });

  api.get('/api/rooms/{id}', ({ user, path }) => roomView(world, roomAt(world, path.id), user));

  api.patch('/api/rooms/{id}', ({ user, path, body }) => {
    const room = ownRoom(world, path.id, user);
    const before = room.password;
    if ('password' in body) room.password = lockCode(body.password);
    // Comes after the password, so `is_private: false` wins if both are sent.
    if (body.is_private === false) room.password = '';
    // Sending the same password again changes nothing. A real change clears `verified`, so that
    // what was granted under the old password doesn't carry over.
    if (room.password !== before) {
      room.verified.clear();
      tellRoom(world, room, 'room.password_changed');
    }
    // Looks at which fields were sent, not whether they differ, and leads to one message for all
    // of them.
    const told = ['room_name', 'description', 'max_players', 'tags'].some((name) => name in body);
    if (text(body.room_name)) room.room_name = text(body.room_name).slice(0, 30);
    if ('description' in body) room.description = text(body.description).slice(0, 200);
    // The limit can't drop below the people inside: with four members, 3 is refused and 4
    // accepted.
    if ('max_players' in body) room.max_players = limitOf(body.max_players, Math.max(2, room.members.size));
    if ('tags' in body) room.tags = tagsOf(body.tags);
    if (told) tellRoom(world, room, 'room.info_changed');
    return roomView(world, room, user);
  });

  api.delete('/api/rooms/{id}', ({ user, path }) => closeRoom(world, ownRoom(world, path.id, user)));

  api.post('/api/rooms/{id}/join', ({ user, path, body }) => {
    const room = roomAt(world, path.id);
    enterRoom(world, room, user, text(body.password));
    return roomView(world, room, user);
  });

  api.post('/api/rooms/{id}/leave', ({ user, path }) => {
    // Looks the room up without refusing, so leaving one that has already closed still succeeds.
    const room = world.rooms.get(path.id);
    if (room) leaveRoom(world, room, user);
  });

  api.post('/api/rooms/{id}/kick', ({ user, path, body }) => {
    const room = ownRoom(world, path.id, user);
    const member = userAt(world, body.user_id);
    // Owners can't kick themselves; they leave or close the room.
    if (member === user || !room.members.has(member.id)) throw new Refusal('该成员不在房间中');
    room.verified.delete(member.id);
    leaveRoom(world, room, member, 'room.member_kicked');
  });

  api.post('/api/rooms/{id}/ready', ({ user, path, body }) => {
    const room = roomAt(world, path.id);
    if (!room.members.has(user.id)) throw new Refusal('你不在该房间中', { status: 403 });
    // Only an explicit `false` withdraws readiness; a request without the field means ready.
    room.members.set(user.id, body.ready !== false);
    tellRoom(world, room, 'room.ready_changed', {
      user_id: user.id,
      nickname: user.nickname,
      ready: body.ready !== false,
    });
  });

  api.post('/api/rooms/{id}/start', ({ user, path }) => {
    const room = ownRoom(world, path.id, user);
    // From here on the room is listed under `status=1`.
    room.status = 1;
    tellRoom(world, room, 'room.game_started');
  });
});
