// Universities with their communities, and student verification.
import { group, Refusal } from '../../api.ts';
import { picture } from '../../art/picture.ts';
import { paged, text, whole } from '../../fields.ts';
import { join } from '../../rules/guilds.ts';
import { UNIVERSITIES } from '../../seed/universities.ts';

/**
 * Lists the universities with live figures from the guild tied to each one, lets verified students
 * into that guild, and decides student verification. The user record carries state between the
 * calls: the check writes university_verified and university_id, which the join handler reads,
 * while an application for a new community needs only the first. Guilds are matched by
 * university_id afresh on each request, so a university without a guild is still listed, with zero
 * members and a null guild_id, but can't be joined.
 */
export default group((api, world) => {
  // Built once, in seed order. The list handler reads it at id - 1, so the seed ids must run from
  // 1 without gaps: id 3 takes the entry at index 2.
  const pictures = UNIVERSITIES.map(({ id, name }) => ({
    cover: picture.campus(name, id),
    logo: picture.crest(name),
  }));
  const guildOf = (id: number) => [...world.guilds.values()].find((guild) => guild.university_id === id);
  const universityAt = (id: unknown) => {
    const university = UNIVERSITIES.find((one) => one.id === whole(id));
    if (!university) throw new Refusal('高校不存在', { status: 404 });
    return university;
  };

  api.get('/api/universities', ({ query }) => {
    const { list, total } = paged(UNIVERSITIES, query);
    const items = list.map((university) => {
      const guild = guildOf(university.id);
      // A member id without a user record becomes an empty array and flattens away, so both counts
      // below cover known users only.
      const members = [...(guild?.members.keys() ?? [])].flatMap((id) => world.users.get(id) ?? []);
      return {
        ...university,
        ...pictures[university.id - 1],
        online: members.filter((user) => world.isOnline(user)).length,
        members: members.length,
        description: guild?.description ?? '',
        guild_id: guild?.id ?? null,
      };
    });
    return { items, total };
  });

  api.post('/api/universities/{id}/join', ({ user, path }) => {
    const university = universityAt(path.id);
    const guild = guildOf(university.id);
    if (!user.university_verified) throw new Refusal('请先完成学生认证', { status: 403, code: 134001 });
    if (!guild) throw new Refusal('该校社区暂未开通');
    const local = user.university_id === university.id;
    if (!local && !guild.allow_external_students) throw new Refusal('该社区不接受外校同学', { status: 403 });
    if (guild.bans.has(user.id)) throw new Refusal('你已被该服务器封禁', { status: 403 });
    // Skipping `join` for a member makes a repeated call harmless: it gives the same answer
    // without joining twice.
    if (!guild.members.has(user.id)) join(world, guild, user);
    return {
      guild_id: guild.id,
      membership_scope: local ? 'local_student' : 'verified_guest',
      membership_label: local ? '本校同学' : '外校访客',
    };
  });

  /** A report number of one repeated digit goes to manual review; any other passes. */
  api.post('/api/user/university/check', ({ user, body }) => {
    const [code, school] = [text(body.verification_code), text(body.school_name)];
    const university = UNIVERSITIES.find((one) => one.name === school);
    if (!user.real_name_verified) throw new Refusal('请先完成实名认证');
    if (!code || !school) throw new Refusal('请填写学校名称和在线验证码');
    if (!university) throw new Refusal('没有找到这所学校');
    // The back-reference compares each character with the first, so "1111" is pending and "1112"
    // verified. A single character also matches, since the repeat may be empty.
    const verified = !/^(.)\1*$/.test(code);
    user.university_verified = verified;
    user.university_verification_status = verified ? 'verified' : 'pending';
    if (verified) Object.assign(user, { university_id: university.id, university_name: university.name });
    return { verified, status: user.university_verification_status };
  });

  api.post('/api/universities/applications', ({ user, body }) => {
    if (!user.university_verified) throw new Refusal('请先完成学生认证', { status: 403, code: 134001 });
    const reason = text(body.reason);
    if (!text(body.school_name) || !text(body.contact)) throw new Refusal('请填写学校名称和联系方式');
    if (reason.length < 20 || reason.length > 300) throw new Refusal('申请理由需为 20–300 字');
    return { id: world.nextId(), status: 0 };
  });
});
