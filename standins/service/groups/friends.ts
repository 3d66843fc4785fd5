// Friends, blocklist, private notes, reports, feedback and the checks on direct messages.
import { randomUUID } from 'node:crypto';
import { group, Refusal } from '../api.ts';
import { list, text, whole } from '../fields.ts';
import { directMessageRefusal, requestFriend, unfriend } from '../rules/friends.ts';
import { summaryOf, userAt } from '../rules/people.ts';
import type { User } from '../world.ts';

export default group((api, world) => {
  // Ids that no longer belong to a user are skipped without an error.
  const people = (ids: Iterable<number>): User[] => [...ids].flatMap((id) => world.users.get(id) ?? []);
  // The uid is a separate number from the id that keys world.users, so finding it means searching
  // through everyone.
  const byUid = (uid: unknown) => [...world.users.values()].find((user) => user.uid === whole(uid));

  api.get('/api/friend/list', ({ user }) =>
    people(user.friends).map((friend) => ({ ...summaryOf(world, friend), remark: '', online: world.isOnline(friend) })),
  );

  api.post('/api/friend/check', ({ user, body }) => {
    // Unreadable ids are dropped, and repeated ones merge because they become keys of one object:
    // [5, 5] gives a single entry '5'.
    const ids = list(body.user_ids).flatMap((id) => whole(id) ?? []);
    return { results: Object.fromEntries(ids.map((id) => [id, user.friends.has(id)])) };
  });

  api.get('/api/friend/search', ({ query }) => {
    // user_id takes precedence when both parameters are present. No match returns undefined
    // instead of a refusal.
    const found = query.has('user_id') ? world.users.get(whole(query.get('user_id')) ?? 0) : byUid(query.get('uid'));
    return found && { id: found.id, uid: found.uid, nickname: found.nickname, avatar: found.avatar };
  });

  api.post('/api/friend/request', ({ user, body }) => {
    // The presence of target_uid, even with a useless value, decides which lookup is used.
    const other = 'target_uid' in body ? byUid(body.target_uid) : userAt(world, body.target_user_id);
    if (!other) throw new Refusal('用户不存在', { status: 404 });
    requestFriend(world, user, other);
  });

  api.delete('/api/friend/{user_id}', ({ user, path }) => unfriend(world, user, userAt(world, path.user_id)));

  api.get('/api/friend/blacklist', ({ user }) => people(user.blocked).map((one) => summaryOf(world, one)));

  api.post('/api/friend/blacklist', ({ user, body }) => {
    const other = userAt(world, body.user_id ?? body.target_user_id);
    if (other === user) throw new Refusal('不能拉黑自己');
    user.blocked.add(other.id);
    // Blocking also ends the friendship. Unblocking below only removes the id from the list and
    // does not make the two friends again.
    unfriend(world, user, other);
  });

  api.delete('/api/friend/blacklist/{user_id}', ({ user, path }) => {
    user.blocked.delete(userAt(world, path.user_id).id);
  });

  api.get('/api/user/notes', ({ user, query }) =>
    query.getAll('user_ids').flatMap((id) => {
      const target_user_id = whole(id) ?? 0;
      const note = user.notes.get(target_user_id);
      // Tests for undefined, not for emptiness, so a note saved as an empty string is still
      // returned while people without a note are left out.
      return note === undefined ? [] : { target_user_id, note };
    }),
  );

  api.put('/api/user/notes/{user_id}', ({ user, path, body }) => {
    const note = text(body.note);
    // Spreading counts code points instead of UTF-16 units, so a simple emoji counts as one
    // character where length would say two.
    if ([...note].length > 10) throw new Refusal('备注不能超过 10 个字符');
    user.notes.set(userAt(world, path.user_id).id, note);
  });

  const reservations = new Map<string, { from: User; to: User }>();

  api.post('/api/message/policy', ({ user, body }) => {
    const to = userAt(world, body.to_user_id);
    // A refusal reason is passed on to the client as its message, and no token is issued then.
    const reason = directMessageRefusal(user, to);
    if (reason) throw new Refusal(reason, { status: 403 });
    const reservation_token = randomUUID();
    reservations.set(reservation_token, { from: user, to });
    return { reservation_token };
  });

  api.delete('/api/message/policy', ({ body }) => {
    reservations.delete(text(body.reservation_token));
  });

  api.post('/api/message/send', ({ user, body }) => {
    const to = userAt(world, body.to_user_id);
    // The policy check runs again on the message itself, so a change since the client last asked
    // still counts.
    const reason = directMessageRefusal(user, to);
    if (reason) throw new Refusal(reason, { status: 403 });
    const msg_type = text(body.msg_type);
    if (!msg_type || typeof body.data !== 'object') throw new Refusal('消息内容不完整');
    // The event carries ids, not user objects, and the message is handed on without being stored
    // here.
    world.push.emit('direct-message', { from: user.id, to: to.id, data: { msg_type, ...body.data } });
  });

  api.post('/api/reports', ({ body }) => {
    // The target must be a user or a message, and both its id and a reason have to be given.
    if (!['user', 'message'].includes(text(body.target_type)) || !text(body.target_id) || !text(body.reason)) {
      throw new Refusal('举报信息不完整');
    }
    return { id: world.nextId() };
  });

  api.post('/api/feedback', ({ body }) => {
    if (!text(body.issue_type) || !text(body.description)) throw new Refusal('请填写问题类型和描述');
    return { id: world.nextId() };
  });
});
