// Paid accelerator time: the games and regions, and sessions that use the time up second by second.
import { randomUUID } from 'node:crypto';
import { group, Refusal } from '../api.ts';
import { picture } from '../art/picture.ts';
import { text, whole } from '../fields.ts';
import type { User } from '../world.ts';

/**
 * Sells play time by the second from a balance on the user, accelerator_seconds, where a negative
 * value marks a member whose time does not run down. No timer runs: a request that touches a
 * session first settles it, charging the whole seconds since the last settlement. Start opens a
 * session, heartbeat keeps charging it and ends it at zero, and stop charges the rest and removes
 * it.
 */
const REGIONS = ['亚服', '东南亚服', '欧服', '美服'];

const STEAM_APP_IDS: Record<string, string> = {
  pubg: '578080',
  cs2: '730',
  'apex-legends': '1172470',
  naraka: '1203220',
};

/** Codes of the running campaign, each good once for every user. */
const CODES: Record<string, number> = { ZOVO2026: 10, NIGHTOWL: 24 };

/**
 * While started_at stays fixed for display, settled_at moves forward with each settlement.
 */
interface Session {
  id: string;
  user: User;
  game: string;
  server_id: number;
  started_at: number;
  /** The time up to which the session has been billed. */
  settled_at: number;
}

export default group((api, world) => {
  // Keyed by the user object, so a user has at most one session and a new start replaces the old
  // one.
  const sessions = new Map<User, Session>();
  const redeemed = new Set<string>();

  // Advances settled_at by the charged seconds only, not to the present, so fractions are carried
  // over: after 2.7 seconds 2 are charged and 0.7 waits for the next call.
  const settle = (session: Session): void => {
    const used = Math.floor((Date.now() - session.settled_at) / 1000);
    session.settled_at += used * 1000;
    const { user } = session;
    // Stops at zero, because 5 seconds left minus 8 used would give -3, which reads as membership.
    if (user.accelerator_seconds > 0) user.accelerator_seconds = Math.max(0, user.accelerator_seconds - used);
  };

  // An id from a replaced session is refused before anything is charged.
  const sessionOf = (user: User, id: unknown): Session => {
    const session = sessions.get(user);
    if (!session || session.id !== text(id)) throw new Refusal('加速会话不存在或已结束', { status: 404 });
    settle(session);
    return session;
  };

  api.get('/api/accelerator/games', () =>
    world.games.map(({ id, name, slug, icon_url, cover_url }) => ({
      game_id: id,
      name,
      game_name: name,
      game_en: slug,
      steam_appid: STEAM_APP_IDS[slug],
      icon_url,
      cover_url,
      acc_cover_url: picture.upright(name),
    })),
  );

  api.get('/api/accelerator/servers', ({ query }) => {
    const game = world.games.find((one) => one.id === whole(query.get('game_id')));
    if (!game) throw new Refusal('游戏不存在', { status: 404 });
    // Game 7 gets the ids 701 to 704, so ids of different games stay apart while there are fewer
    // than 100 regions.
    return REGIONS.map((server_name, index) => ({
      id: game.id * 100 + index + 1,
      game_name: game.name,
      game_en: game.slug,
      server_name,
    }));
  });

  api.get('/api/accelerator/remain', ({ user }) => {
    const session = sessions.get(user);
    if (session) settle(session);
    return {
      is_member: user.accelerator_seconds < 0,
      remain_seconds: user.accelerator_seconds,
      quota_remain_seconds: 0,
      current_session: session?.id ?? '',
      current_game: session?.game ?? '',
      current_server_id: session?.server_id ?? 0,
      current_start_time: session ? new Date(session.started_at).toISOString() : '',
    };
  });

  api.get('/api/accelerator/token', () => ({ token: randomUUID() }));

  api.post('/api/accelerator/start', ({ user, body }) => {
    const [game, server_id] = [text(body.game), whole(body.server_id)];
    if (!game || !server_id) throw new Refusal('请选择游戏和区服');
    const earlier = sessions.get(user);
    // Time used under the earlier session is charged before the balance is checked, so a restart
    // can't skip it.
    if (earlier) settle(earlier);
    if (user.accelerator_seconds === 0) throw new Refusal('加速时长不足，请先获取时长', { status: 403 });
    const session = { id: randomUUID(), user, game, server_id, started_at: Date.now(), settled_at: Date.now() };
    sessions.set(user, session);
    return { token: randomUUID(), session_id: session.id };
  });

  api.post('/api/accelerator/heartbeat', ({ user, body }) => {
    sessionOf(user, body.session_id);
    // Members pass as well, their balance being below zero. At zero the session is removed before
    // the refusal, so a further heartbeat gets 404 instead of 403.
    if (user.accelerator_seconds !== 0) return;
    sessions.delete(user);
    throw new Refusal('加速时长已用完', { status: 403 });
  });

  api.post('/api/accelerator/stop', ({ user, body }) => {
    // Called for its settlement, which charges the seconds since the last heartbeat.
    sessionOf(user, body.session_id);
    sessions.delete(user);
  });

  api.post('/api/activity/cdk/redeem', ({ user, body }) => {
    const code = text(body.code).toUpperCase();
    const granted_hours = CODES[code];
    if (!granted_hours) throw new Refusal('兑换码不存在或已过期');
    if (redeemed.has(`${user.id}/${code}`)) throw new Refusal('你已经使用过这个兑换码');
    redeemed.add(`${user.id}/${code}`);
    // A member's negative balance is left alone, since adding hours would turn it into a finite
    // one. The code still counts as used.
    if (user.accelerator_seconds >= 0) user.accelerator_seconds += granted_hours * 3600;
    return { granted_hours };
  });
});
