// The signed-in user: profile, presence, privacy, invitations and the credential of the chat and voice clouds.
import { group, Refusal } from '../api.ts';
import { text, whole } from '../fields.ts';
import { earnedBy } from '../rules/energy.ts';
import { currentUser } from '../rules/people.ts';
import { redeemInvite } from '../rules/referrals.ts';
import { signToken } from '../tokens.ts';
import type { Privacy, User } from '../world.ts';

/**
 * Lets signed-in users read and change their own record: the handlers alter the shared user object
 * in place, so other groups see the change at once. Input is checked against the lists below or by
 * length, and a refusal is thrown before the first change. Referral figures are not stored but
 * worked out from invited_by on the other users, and whether an invitation counts as completed
 * depends on what the invited user has earned.
 */
const GENDERS = ['male', 'female', 'unknown'] as const;
const STATUSES = ['online', 'invisible', 'away'] as const;
const ACTIVITIES = ['playing', 'listening', 'watching'];
/**
 * In seconds, so a signature lasts 7 * 86,400 = 604,800.
 */
const DAY = 86_400;

export default group((api, world) => {
  api.get('/api/user/info', ({ user }) => currentUser(user));

  api.put('/api/user/profile', ({ user, body }) => {
    const nickname = text(body.nickname);
    // A field missing from the body stays as it is, while an empty bio, avatar or cover clears it.
    // The nickname comes first, as it alone can be refused, and so a refusal leaves the whole
    // profile unchanged.
    if ('nickname' in body) {
      // Spreading counts code points, so a simple emoji is one character where length would give
      // two.
      const length = [...nickname].length;
      if (length < 2 || length > 10) throw new Refusal('昵称长度需为 2-10 个字符');
      user.nickname = nickname;
    }
    if ('bio' in body) user.bio = text(body.bio).slice(0, 200);
    if ('avatar' in body) user.avatar = text(body.avatar);
    if ('cover' in body) user.cover = text(body.cover);
    user.gender = GENDERS.find((one) => one === body.gender) ?? user.gender;
    // Sent after the last change, so listeners receive the updated user.
    world.push.emit('profile', { user });
    return currentUser(user);
  });

  api.post('/api/users/presence', ({ user }) => {
    user.seen_at = Date.now();
  });

  api.get('/api/users/presence/status', ({ user }) => ({ status: user.status }));

  api.put('/api/users/presence/status', ({ user, body }) => {
    const status = STATUSES.find((one) => one === body.status);
    if (!status) throw new Refusal('状态不正确');
    user.status = status;
    return { status };
  });

  api.get('/api/users/presence/activity', ({ user }) => user.activity);

  api.put('/api/users/presence/activity', ({ user, body }) => {
    const [type, name] = [text(body.type), text(body.name)];
    if (!ACTIVITIES.includes(type) || !name) throw new Refusal('活动不正确');
    const [detail, icon] = [text(body.detail), text(body.icon)];
    // Spreading an empty string adds no key, so an empty detail or icon is left out rather than
    // stored as blank.
    user.activity = { type, name, ...(detail && { detail }), ...(icon && { icon }) };
  });

  api.delete('/api/users/presence/activity', ({ user }) => {
    user.activity = null;
  });

  api.get('/api/user/settings/privacy', ({ user }) => user.privacy);

  api.put('/api/user/settings/privacy', ({ user, body }) => {
    // Goes through the stored names, not those in the body, so unknown settings can't be added; a
    // value that isn't a real boolean, such as the text "true", is ignored.
    for (const name of Object.keys(user.privacy) as (keyof Privacy)[]) {
      const value = body[name];
      if (typeof value === 'boolean') user.privacy[name] = value;
    }
    return user.privacy;
  });

  // Malformed numbers get the same answer as unknown ones. The zero at the start is tested before
  // the one at the end, so a number with both is unknown. A failed check does not take back an
  // earlier verification.
  api.post('/api/user/id-card/check', ({ user, body }) => {
    const isKnown = text(body.name) !== '' && /^(\d{15}|\d{17}[\dXx])$/.test(text(body.idcard));
    // A number that begins with 0 simulates an unknown one; one that ends in 0, a mismatch with the name.
    if (!isKnown || text(body.idcard).startsWith('0')) return { consistent: false, result: 2, desc: '无身份记录' };
    if (text(body.idcard).endsWith('0')) return { consistent: false, result: 1, desc: '姓名和身份证号不一致' };
    user.real_name_verified = true;
    return { consistent: true, desc: '一致' };
  });

  // The lifetime appears in the signature and in expire_seconds and must be the same in both, or
  // clients would renew at the wrong time.
  api.get('/api/voice/user-sig', ({ user }) => ({
    sdk_app_id: 1_400_000_000,
    user_id: String(user.id),
    user_sig: signToken({ user_id: user.id, use: 'signature' }, 7 * DAY),
    expire_seconds: 7 * DAY,
  }));

  // Scans all users on each call; someone without an inviter gives undefined, which equals no id.
  const invitedBy = (user: User) => [...world.users.values()].filter((one) => one.invited_by?.user_id === user.id);

  api.post('/api/user/invite', ({ user, origin }) => ({
    invite_code: user.invite_code,
    invite_link: `${origin}/join?invite=${user.invite_code}`,
  }));

  api.get('/api/referral/status', ({ user }) => {
    const inviter = world.users.get(user.invited_by?.user_id ?? 0);
    // An invitation completes once the invited user has earned any energy, and its 500 points
    // repeat first_reward below.
    const invitees = invitedBy(user).map((one) => ({
      user_id: one.id,
      nickname: one.nickname,
      avatar: one.avatar,
      invited_at: new Date(one.invited_by?.at ?? 0).toISOString(),
      completed: earnedBy(one) > 0,
      contribution_points: earnedBy(one) > 0 ? 500 : 0,
    }));
    // The count covers completed invitations only, while the list holds them all: two invited and
    // one completed gives a count of 1 with two rows.
    return {
      has_redeemed: user.invited_by !== null,
      is_official: false,
      inviter_nickname: inviter?.nickname ?? '',
      inviter_avatar: inviter?.avatar ?? '',
      inviter_user_id: inviter?.id ?? null,
      reward_rules: {
        first_reward: 500,
        retention_rewards: [
          { days: 3, points: 150 },
          { days: 7, points: 250 },
          { days: 15, points: 400 },
        ],
        milestone_rewards: [
          { count: 3, points: 500 },
          { count: 5, points: 1000 },
          { count: 10, points: 2500 },
        ],
        cycle_size: 10,
      },
      invitee_count: invitees.filter((one) => one.completed).length,
      invitees,
    };
  });

  api.post('/api/referral/redeem', ({ user, body }) => redeemInvite(world, user, text(body.invite_code)));

  // Takes user_ids as a repeated parameter. Unknown users and those without a frame are dropped,
  // so the answer can be shorter than the request and must be matched by user_id.
  api.open.get('/api/users/avatar-frames', ({ query }) =>
    query.getAll('user_ids').flatMap((id) => {
      const user = world.users.get(whole(id) ?? 0);
      return user?.avatar_frame ? { user_id: user.id, image_url: user.avatar_frame } : [];
    }),
  );
});
