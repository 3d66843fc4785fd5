// Scheduled teams: planned ahead, joined until their start, then played in a room of their own.
import { group, Refusal } from '../../api.ts';
import { text, whole } from '../../fields.ts';
import { guildAt } from '../../rules/guilds.ts';
import { notify } from '../../rules/notices.ts';
import { named } from '../../rules/people.ts';
import { addRoom, closeRoom, enterRoom } from '../../rules/rooms.ts';
import type { Guild, Room, User } from '../../world.ts';

const MINUTE = 60_000;
/**
 * The example teams take their style by index, so the order matters. A request with an unknown
 * style gets '娱乐开黑'.
 */
const STYLES = ['娱乐开黑', '排位上分', '新手友好', '任务搭子'];

/**
 * The host is also in members and counts towards capacity. A team goes from 0 to 1 when cancelled,
 * or from 0 to 3 and then 2 when played; no route leads back.
 */
interface Team {
  id: number;
  guild: Guild;
  game: string;
  title: string;
  starts_at: number;
  capacity: number;
  style: string;
  description: string;
  host: User;
  members: User[];
  /** 0 open, 1 cancelled, 2 finished, 3 started. */
  status: number;
  /**
   * Unset until the team starts. It keeps pointing at the room after that has closed, so check
   * world.rooms before using it.
   */
  room?: Room;
  created_at: number;
}

export default group((api, world) => {
  const teams: Team[] = [];

  // Creates an open team with the host as its first member and puts it at the front. The
  // description starts empty and is set by the caller afterwards.
  const plan = (guild: Guild, host: User, given: Pick<Team, 'game' | 'title' | 'starts_at' | 'capacity' | 'style'>) => {
    const rest = { description: '', members: [host], status: 0, created_at: Date.now() };
    const team: Team = { id: world.nextId(), guild, host, ...rest, ...given };
    teams.unshift(team);
    return team;
  };

  // Doesn't check the status; callers must make sure the team is open. A game name that isn't
  // known falls back to the first game, and to id 0 if there are none.
  const start = (team: Team): Room => {
    const game = world.games.find((one) => one.name === team.game) ?? world.games[0];
    team.status = 3;
    team.room = addRoom(world, team.host, {
      room_name: team.title,
      description: team.description,
      game_id: game?.id ?? 0,
      guild_id: team.guild.id,
      tags: [team.style],
      max_players: team.capacity,
      password: '',
    });
    return team.room;
  };

  for (const guild of world.guilds.values()) {
    if (guild.university_id === null) continue;
    const people = [...guild.members.keys()].flatMap((id) => world.users.get(id) ?? []);
    world.games.slice(0, 4).forEach((game, index) => {
      // Hosts are the second to fifth members; a guild with fewer people just gets fewer teams.
      const host = people[index + 1];
      if (!host) return;
      // Rounds up to the next quarter hour, then adds 1, 8, 15 or 22 hours. At 10:07 the base is
      // 10:15, so the first team starts at 11:15 and the second at 18:15.
      const starts_at = Math.ceil(Date.now() / (15 * MINUTE)) * 15 * MINUTE + (index * 7 + 1) * 60 * MINUTE;
      const title = ['下课就开', '宿舍五排招人', '新手一起练枪', '周末通宵局'][index] ?? '';
      const team = plan(guild, host, { game: game.name, title, starts_at, capacity: 5, style: STYLES[index] ?? '' });
      // Adds up to two more people. The slice begins three places after the host, so the host
      // isn't listed twice: for index 0 the host is person 1 and the others are 4 and 5.
      team.members.push(...people.slice(index + 4, index + 6));
    });
    if (guild.name !== '滨江理工大学') continue;
    // Ten minutes ago, so this example is already under way and gets its room at once.
    const starts_at = Date.now() - 10 * MINUTE;
    const given = { game: '星露谷物语', title: '晚自习后种地', starts_at, capacity: 6, style: '任务搭子' };
    const started = plan(guild, named(world, '半糖'), given);
    // Must be set before start, which copies the description into the room.
    started.description = '今晚把温室修好，顺便下矿。';
    started.members.push(named(world, '橘子汽水'), ...people.slice(10, 12));
    start(started);
  }

  const view = (team: Team, viewer: User) => ({
    id: team.id,
    game: team.game,
    title: team.title,
    starts_at: new Date(team.starts_at).toISOString(),
    capacity: team.capacity,
    style: team.style,
    description: team.description,
    host_id: team.host.id,
    host_name: team.host.nickname,
    members: team.members.map(({ id, nickname }) => ({
      user_id: id,
      nickname,
      in_room: team.room?.members.has(id) ?? false,
    })),
    status: team.status,
    room_id: team.room?.id ?? '',
    member_count: team.members.length,
    joined: team.members.includes(viewer),
    created_at: new Date(team.created_at).toISOString(),
  });

  // The team must belong to the guild in the path, so a valid id under another guild gives a 404.
  const teamAt = (path: { id: string; team_id: string }): Team => {
    const team = teams.find((one) => one.id === whole(path.team_id) && one.guild.id === guildAt(world, path.id).id);
    if (!team) throw new Refusal('预约组队不存在', { status: 404 });
    return team;
  };

  // Only the person who planned the team passes; owning the guild gives no right here.
  const hosted = (path: { id: string; team_id: string }, user: User): Team => {
    const team = teamAt(path);
    if (team.host !== user) throw new Refusal('只有发起人可以执行此操作', { status: 403 });
    return team;
  };

  api.get('/api/guilds/{id}/scheduled-teams', ({ user, path, query }) => {
    const guild = guildAt(world, path.id);
    const [game, scope, day] = [query.get('game'), query.get('scope'), query.get('day')];
    // 'tomorrow' moves the date on by 1440 minutes; any other non-empty day means today. Days are
    // compared in the server's local time zone.
    const date = new Date(Date.now() + (day === 'tomorrow' ? 1440 : 0) * MINUTE).toDateString();
    return teams
      .filter((team) => team.guild === guild && (!game || team.game === game))
      .filter((team) => (scope === 'mine' ? team.members.includes(user) : team.status === 0 || team.status === 3))
      .filter((team) => !day || new Date(team.starts_at).toDateString() === date)
      .sort((a, b) => a.starts_at - b.starts_at)
      .map((team) => view(team, user));
  });

  api.post('/api/guilds/{id}/scheduled-teams', ({ user, path, body }) => {
    const guild = guildAt(world, path.id);
    if (!guild.members.has(user.id)) throw new Refusal('加入服务器后才能发起预约组队', { status: 403 });
    const [game, title, description] = [text(body.game), text(body.title), text(body.description)];
    const [starts_at, capacity] = [Date.parse(text(body.starts_at)), whole(body.capacity) ?? 0];
    if (!game) throw new Refusal('请选择游戏');
    if (!title || title.length > 30) throw new Refusal('约局标题请填写 1–30 个字');
    // Written as a negated comparison so that an unreadable time is refused too: Date.parse gives
    // NaN, and NaN > now is false.
    if (!(starts_at > Date.now())) throw new Refusal('请选择未来的开局时间');
    if (starts_at > Date.now() + 7 * 1440 * MINUTE) throw new Refusal('可以预约未来 7 天内的组队');
    // Since the host takes a place, a capacity of 2 leaves room for one other person.
    if (capacity < 2 || capacity > 10) throw new Refusal('组队人数应为 2–10 人（含发起人）');
    const style = STYLES.find((one) => one === body.style) ?? '娱乐开黑';
    const team = plan(guild, user, { game, title, starts_at, capacity, style });
    team.description = description.slice(0, 200);
    return view(team, user);
  });

  api.get('/api/guilds/{id}/scheduled-teams/{team_id}', ({ user, path }) => view(teamAt(path), user));

  api.post('/api/guilds/{id}/scheduled-teams/{team_id}/join', ({ user, path }) => {
    const team = teamAt(path);
    if (!team.guild.members.has(user.id)) throw new Refusal('加入服务器后才能报名', { status: 403 });
    // Signing up ends at the planned time even if the host hasn't started yet and the status is
    // still 0.
    if (team.status !== 0 || team.starts_at <= Date.now()) throw new Refusal('报名已结束');
    if (team.members.includes(user)) throw new Refusal('你已经报名了');
    if (team.members.length >= team.capacity) throw new Refusal('这场约局已满员');
    team.members.push(user);
  });

  api.delete('/api/guilds/{id}/scheduled-teams/{team_id}/join', ({ user, path }) => {
    const team = teamAt(path);
    if (team.host === user) throw new Refusal('发起人不能退出，可以取消约局');
    if (team.status !== 0) throw new Refusal('约局已开始，不能退出');
    // Someone who never signed up is left out of the result just the same, so the call succeeds
    // without a change.
    team.members = team.members.filter((one) => one !== user);
  });

  api.post('/api/guilds/{id}/scheduled-teams/{team_id}/cancel', ({ user, path }) => {
    const team = hosted(path, user);
    if (team.status !== 0) throw new Refusal('约局已开始或已结束');
    team.status = 1;
    for (const member of team.members) {
      // The host made the decision, so only the others are notified.
      if (member !== user) notify(world, member, { title: '约局已取消', content: `「${team.title}」已被发起人取消。` });
    }
  });

  api.post('/api/guilds/{id}/scheduled-teams/{team_id}/start', ({ user, path }) => {
    const team = hosted(path, user);
    // Positive before the planned time and negative after it. A team planned for 20:00 can be
    // started from 19:55 to 22:00, both ends included.
    const early = team.starts_at - Date.now();
    if (team.status !== 0 || early > 5 * MINUTE || early < -120 * MINUTE) throw new Refusal('现在不能开始这场约局');
    // Opens the room before anyone is notified, so it exists by the time a member follows the
    // notice.
    const room = start(team);
    for (const member of team.members) {
      if (member === user) continue;
      const zovo_url = `zovo://channels/${team.guild.id}/recruit?scheduled_team=${team.id}`;
      notify(world, member, {
        title: '约局开始了',
        content: `「${team.title}」已经开局。`,
        action_text: '去看看',
        zovo_url,
      });
    }
    return { id: room.id, room_name: room.room_name };
  });

  api.post('/api/guilds/{id}/scheduled-teams/{team_id}/enter', ({ user, path }) => {
    const { room, status, members } = teamAt(path);
    // The status alone isn't enough: a room can be gone from world.rooms while the team still
    // counts as started.
    if (!room || status !== 3 || !world.rooms.has(room.id)) throw new Refusal('语音房已关闭');
    if (!members.includes(user)) throw new Refusal('只有报名的成员可以进入', { status: 403 });
    // Members who have signed up need no password.
    room.verified.add(user.id);
    // Someone already in the room isn't entered twice and gets the same answer, so the call can be
    // repeated.
    if (!room.members.has(user.id)) enterRoom(world, room, user, '');
    return { id: room.id, room_name: room.room_name };
  });

  api.post('/api/guilds/{id}/scheduled-teams/{team_id}/finish', ({ user, path }) => {
    const team = hosted(path, user);
    if (team.status !== 3) throw new Refusal('约局尚未开始');
    team.status = 2;
    // The room may have closed before the host finishes, and then only the status changes.
    if (team.room && world.rooms.has(team.room.id)) closeRoom(world, team.room);
  });
});
