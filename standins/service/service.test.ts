/*
 * Exercises the service over real HTTP, as a client would. One service with the default seed is
 * started for all tests, so whatever one test leaves behind, such as a taken seat or a new
 * sticker, is still there for the next. Most steps go through a helper that sends JSON and
 * flattens the answer. Two tests also reach into the service's world directly, to listen to its
 * push events and to plant faults.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { accounts } from './seed/people.ts';
import { type Service, startService } from './service.ts';

// biome-ignore lint/suspicious/noExplicitAny: each operation returns a different type
type Answer = any;

let service: Service;
beforeAll(async () => {
  service = await startService();
});
// Closing drops open connections by force, which matters here: the `never` case below leaves a
// request hanging that would otherwise hold the server open.
afterAll(() => service.close());

/**
 * Puts the HTTP status beside the `code`, `message` and `data` of the body. The body is spread
 * last, so a `status` field of its own would replace the HTTP one.
 */
async function call(method: string, path: string, { token, body }: { token?: string; body?: object } = {}) {
  const headers = { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) };
  const answer = await fetch(service.url + path, { method, headers, body: body && JSON.stringify(body) });
  return { status: answer.status, ...((await answer.json()) as { code: number; message: string; data: Answer }) };
}

const signIn = async (account = accounts[0]) =>
  (await call('POST', '/api/auth/password/login', { body: account })).data as {
    access_token: string;
    refresh_token: string;
  };

describe('the stand-in service', () => {
  test('renews a session once per refresh token, and ends it at logout', async () => {
    const wrong = await call('POST', '/api/auth/password/login', { body: { ...accounts[0], password: 'wrong1' } });
    expect(wrong).toMatchObject({ status: 400, message: '手机号或密码错误' });
    expect((await call('GET', '/api/user/info')).status).toBe(401);

    const first = await signIn();
    const second = await call('POST', '/api/auth/refresh', { body: first });
    // The renewal above stored a new refresh token under the same session, so the first one no
    // longer matches.
    expect((await call('POST', '/api/auth/refresh', { body: first })).status).toBe(401);
    const token = second.data.access_token;
    expect((await call('GET', '/api/user/info', { token })).data.nickname).toBe('夜航船');

    await call('POST', '/api/auth/logout', { token });
    // An access token counts only while its session is open, so logout ends it however much time
    // it has left.
    expect((await call('GET', '/api/user/info', { token })).status).toBe(401);
    expect((await call('POST', '/api/auth/refresh', { body: second.data })).status).toBe(401);
  });

  test('accepts one upload per presigned URL, and serves the file publicly under its key', async () => {
    const { access_token: token } = await signIn();
    const body = { filename: 'me.webp', file_type: 'avatar', content_type: 'image/webp' };
    const { upload_url, object_key } = (await call('POST', '/api/storage/presign', { token, body })).data;
    // Sends no access token: the presigned URL alone has to be enough.
    const put = () => fetch(upload_url, { method: 'PUT', headers: { 'content-type': 'image/webp' }, body: 'picture' });
    expect((await put()).status).toBe(200);
    expect((await put()).status).toBe(403);
    const stored = await fetch(`${service.url}/storage/${object_key}`);
    expect([stored.headers.get('content-type'), await stored.text()]).toEqual(['image/webp', 'picture']);
  });

  test('enforces the access rules of guilds and the seat limits of rooms', async () => {
    const [{ access_token: token }, { access_token: owner }] = [await signIn(), await signIn(accounts[1])];
    const body = { name: '只限熟人', type: 'private' };
    const guild = (await call('POST', '/api/guilds', { token: owner, body })).data;
    expect((await call('POST', `/api/guilds/${guild}/join`, { token })).message).toBe('该服务器仅限邀请加入');

    const invitation = { guild_id: guild, target_type: 'recruit', target_id: 'recruit', expire_type: '1d' };
    const invite = (await call('POST', '/api/guild-invite-links', { token: owner, body: invitation })).data;
    // The link lets in the same user whose direct join was refused above.
    const accepted = await call('POST', `/api/guild-invite-links/${invite.code}/accept`, { token });
    expect(accepted.data.target_url).toBe(`/channels/${guild}/recruit`);
    const renamed = await call('PUT', `/api/guilds/${guild}`, { token, body: { name: '我的了' } });
    expect(renamed).toMatchObject({ status: 403, message: '没有权限执行此操作' });

    const rooms = (await call('GET', '/api/rooms?status=0', { token })).data;
    // Finds a seeded room by its name; if the seed lacks it, reading `room.id` throws and the test
    // fails.
    const join = (name: string, given = {}) => {
      const room = rooms.find((one: { room_name: string }) => one.room_name === name);
      return call('POST', `/api/rooms/${room.id}/join`, { token, body: given });
    };
    // The seed puts three people into this room of three.
    expect((await join('三排来个振刀王')).message).toBe('房间已满');
    expect((await join('熟人局', { password: '0000' })).message).toBe('密码错误');
    expect((await join('熟人局', { password: '1234' })).data.joined).toBe(true);
    // The user is in the room by now, so this attempt, sent without the password, must get the
    // code for that case.
    expect((await join('熟人局')).code).toBe(50006);
  });

  test('broadcasts a voice channel join to the whole guild', async () => {
    const { access_token: token } = await signIn();
    const channel = service.world.guilds.get('101')?.channels.find((one) => one.name === '挂机听歌');
    const told: Record<string, unknown>[] = [];
    // Must be registered before the join, because an emitter does not replay past events.
    service.world.push.on('group-message', ({ data }) => told.push(data));
    await call('POST', `/api/guilds/101/channels/${channel?.id}/voice/join`, { token });
    const members = [{ nickname: '鲸落' }, { nickname: '夜航船' }];
    // An array is matched by its length too, so this also proves that exactly one event came. 鲸落
    // is in the channel from the seed. Version 1 holds as long as no earlier test changes this
    // channel's voice members.
    expect(told).toMatchObject([{ msg_type: 'voice.members_update', guild_id: '101', snapshot_version: 1, members }]);
    await call('POST', `/api/guilds/101/channels/${channel?.id}/voice/leave`, { token });
    expect((await call('POST', '/api/guilds/101/voice/ping', { token })).code).toBe(91005);
  });

  // Each row has a title, the fault's own fields and the expected outcome. A delay alone lets the
  // real answer through; a status with an `answer` sends that as the whole body; a status with a
  // `code` sends the service's usual error shape; no fields at all means no answer.
  test.each([
    ['late', { delay: 50 }, { code: 0 }],
    ['as a gateway’s error', { status: 504, answer: { message: '请重试' } }, { status: 504, message: '请重试' }],
    ['as the service’s error', { status: 504, code: 10_005 }, { status: 504, code: 10_005 }],
    ['never', {}, { silent: true }],
  ])('carries a request out whose answer arrives %s', async (_, fault, expected) => {
    const { access_token: token } = await signIn();
    const body = { image_url: 'sticker.webp' };
    const count = async () => (await call('GET', '/api/stickers', { token })).data.length;
    const before = await count();
    // One use is enough, as the sticker counts are GET requests and do not match this method.
    service.world.faults.push({ method: 'POST', path: '/api/stickers', times: 1, carriedOut: true, ...fault });
    // Stands in for an answer that never comes. The 300 ms must stay well above the 50 ms delay of
    // the first row, or the timer would win there too.
    const silence = new Promise((resolve) => setTimeout(resolve, 300, { silent: true }));
    expect(await Promise.race([call('POST', '/api/stickers', { token, body }), silence])).toMatchObject(expected);
    // Whatever the client saw, the sticker was stored exactly once.
    expect(await count()).toBe(before + 1);
  });
});
