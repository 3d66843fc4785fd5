// @vitest-environment happy-dom
import { describe, expect, test, vi } from 'vitest';
import type { Conversation } from '../../messaging/session/sdk.ts';
import { buildGuildInviteCreateBody } from '../../service/guild/guild-invite.ts';
import { createInviteLink } from './invite-link.ts';
import { recentContacts } from './recent-contacts.ts';

describe('an invite link', () => {
  // One body serves both cases below, as only the answer of `create` differs between them.
  const body = buildGuildInviteCreateBody({ guildId: 'g' }, '7d');

  // A rejection shows its own message, while an empty link has none and gets the general one.
  test.each([
    ['a rejected request', () => Promise.reject(new Error('没有权限创建邀请')), '没有权限创建邀请'],
    ['an empty response', async () => '', '邀请链接生成失败'],
  ])('reports the error after %s, and is then created once for concurrent callers', async (_, fail, error) => {
    // Fails once and then gives the link, so the same object can be tested for recovery.
    const create = vi.fn().mockImplementationOnce(fail).mockResolvedValue('link');
    const link = createInviteLink(body, create);
    await expect(link.ensure()).rejects.toThrow(error);
    expect(link.get()).toEqual({ link: '', error, creating: false });
    // The first two calls run at the same time and share a request; the third finds the link
    // already stored.
    expect([...(await Promise.all([link.ensure(), link.ensure()])), await link.ensure()]).toEqual([
      'link',
      'link',
      'link',
    ]);
    // One failed call plus a single one for the three successful callers.
    expect(create).toHaveBeenCalledTimes(2);
  });

  // Rejects before `create` is reached, so no request needs to be stubbed.
  test('needs a target', () => expect(createInviteLink(undefined).ensure()).rejects.toThrow('邀请信息不完整'));
});

describe('recentContacts', () => {
  test('shows friends by their remark, with the last message', () => {
    // A friend with a text message, a stranger with an image, and a chat with neither profile nor
    // message.
    const conversations = [
      {
        conversationID: 'C2C1',
        userProfile: { nick: '阿飞' },
        lastMessage: { type: 'TIMTextElem', payload: { text: '来' } },
      },
      { conversationID: 'C2C2', userProfile: { nick: '小满' }, lastMessage: { type: 'TIMImageElem', payload: {} } },
      { conversationID: 'C2C3' },
    ] as Conversation[];
    // The remark wins over the nickname 阿飞, and without either the id from "C2C3" is shown. A
    // message that isn't text becomes "[消息]".
    expect(recentContacts(conversations, [{ user_id: 1, remark: '打野', online: true }])).toMatchObject([
      { name: '打野', secondary: '来', online: true },
      { name: '小满', secondary: '[消息]', online: false },
      { name: '3', secondary: '最近私信' },
    ]);
  });
});
