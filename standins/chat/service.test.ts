import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { WebSocket } from 'ws';
import { requestFriend } from '../service/rules/friends.ts';
import { accounts } from '../service/seed/people.ts';
import { type Service, startService } from '../service/service.ts';
import { signToken } from '../service/tokens.ts';
import type { User } from '../service/world.ts';

let service: Service;
let users: [User, User];
beforeAll(async () => {
  service = await startService();
  const found = accounts.map(({ phone }) => [...service.world.users.values()].find((user) => user.phone === phone));
  users = found as [User, User];
});
afterAll(() => service.close());

// biome-ignore lint/suspicious/noExplicitAny: each call returns a different type
type Answer = any;

/** Opens a window's connection, which makes sequential calls and records the events that it receives. */
async function open(user: User, seconds = 60) {
  const socket = new WebSocket(`${service.url.replace('http', 'ws')}/chat`);
  await new Promise((resolve) => socket.on('open', resolve));
  const heard: Answer[] = [];
  const ask = (operation: string, ...options: unknown[]) =>
    new Promise<Answer>((resolve) => {
      const listen = (frame: Buffer) => {
        const answer = JSON.parse(String(frame));
        if (answer.event) return heard.push(answer);
        socket.off('message', listen);
        resolve(answer);
      };
      socket.on('message', listen);
      socket.send(JSON.stringify({ id: 1, operation, options }));
    });
  const userSig = signToken({ user_id: user.id, use: 'signature' }, seconds);
  const login = (after?: number) => ask('login', { userID: String(user.id), userSig, after });
  return { ask, login, heard, close: () => socket.close() };
}

describe('the stand-in chat cloud', () => {
  test('rejects what the real cloud rejects', async () => {
    const [me] = users;
    expect((await (await open(me, -1)).login()).code).toBe(70001);
    const { ask, login } = await open(me);
    expect((await ask('getConversationList')).code).toBe(2024);
    await login();
    expect((await ask('joinGroup', { groupID: 'ch_0' })).code).toBe(10010);
    expect((await ask('joinGroup', { groupID: 'gv_49' })).data.status).toBe('JoinedSuccess');
    expect((await ask('joinGroup', { groupID: 'gv_49' })).data.status).toBe('AlreadyInGroup');
    expect((await ask('createGroup', { groupID: 'gv_49', name: '' })).code).toBe(10021);

    const stranger = [...service.world.users.values()].find(({ nickname }) => nickname === '雾岛') as User;
    requestFriend(service.world, stranger, me);
    const userID = String(stranger.id);
    expect((await ask('acceptFriendApplication', { userID })).code).toBeUndefined();
    expect((await ask('acceptFriendApplication', { userID })).code).toBe(30614);
    const remove = async () => (await ask('deleteFriend', { userIDList: [userID] })).data.failureUserIDList;
    expect([await remove(), await remove()]).toEqual([[], [{ userID, code: 2700 }]]);
    stranger.blocked.add(me.id);
    const message = { to: userID, conversationType: 'C2C', type: 'TIMTextElem', payload: { text: '在吗' } };
    expect((await ask('sendMessage', message)).code).toBe(20007);
  });

  test('pages the history, keeps a cleared one empty, and delivers missed messages at the next login', async () => {
    const [me, host] = users;
    const [mine, theirs] = [await open(me), await open(host)];
    const [{ data: first }] = [await mine.login(), await theirs.login()];
    mine.close();
    const conversationID = `C2C${me.id}`;
    for (let count = 1; count <= 25; count += 1) {
      const payload = { text: `第 ${count} 条` };
      await theirs.ask('sendMessage', { to: String(me.id), conversationType: 'C2C', type: 'TIMTextElem', payload });
    }
    const again = await open(me);
    const { missed } = (await again.login(first.order)).data;
    expect(missed).toHaveLength(25);
    expect(missed[0]).toMatchObject({ conversationID: `C2C${host.id}`, flow: 'in' });

    const page = (await theirs.ask('getMessageList', { conversationID })).data;
    expect([page.messageList.length, page.messageList.at(-1).payload.text]).toEqual([20, '第 25 条']);
    const before = { conversationID, nextReqMessageID: page.nextReqMessageID };
    expect((await theirs.ask('getMessageList', before)).data.messageList.at(-1).payload.text).toBe('第 5 条');

    await theirs.ask('deleteConversation', { conversationIDList: [conversationID] });
    expect((await theirs.ask('getMessageList', { conversationID })).data.messageList).toEqual([]);
    const kept = await again.ask('getMessageList', { conversationID: `C2C${host.id}` });
    expect(kept.data.messageList).toHaveLength(20);
  });
});
