// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import {
  DEFAULT_GUILD_NOTIFICATION_SETTINGS,
  type GuildNotificationSettings,
  getGuildNotificationSettings,
  shouldNotifyGuildMessage,
} from './guild-notifications.ts';

/**
 * Must match the marker in guild-notifications.ts character for character, odd spelling included.
 */
const everybody = { atUserList: ['__kImSDK_MesssageAtALL__'] };
/**
 * The type `role` alone counts as a role mention, even with an empty id list.
 */
const aRole = { cloudCustomData: '{"mention_type":"role","mentioned_role_ids":[]}' };
const mentions = { notification_level: 'mentions' } as const;

test.each([null, { notification_level: null }])('the answer %j keeps the known settings', async (data) => {
  vi.stubGlobal('fetch', async () => Response.json({ code: 0, data }));
  // The level differs from the default `all`, so falling back to the defaults would fail here. A
  // null level must be gone before the answer is spread, or it would overwrite `none`.
  const known = { guild_id: '1', ...DEFAULT_GUILD_NOTIFICATION_SETTINGS, notification_level: 'none' } as const;
  expect(await getGuildNotificationSettings('1', known)).toEqual(known);
  vi.unstubAllGlobals();
});

test.each<[message: object, settings: Partial<GuildNotificationSettings>, expected: boolean]>([
  [{}, {}, true],
  [{ atUserList: ['7'] }, { notification_level: 'none' }, false],
  [{}, { do_not_disturb: true }, false],
  [{ atUserList: [7] }, { do_not_disturb: true }, true],
  [everybody, mentions, true],
  [{ ...everybody, ...aRole }, { ...mentions, mention_everyone: false }, false],
  [aRole, mentions, true],
  [{ cloudCustomData: '{"mentioned_role_ids":["1"]}' }, mentions, true],
  [aRole, { ...mentions, mention_all_roles: false }, false],
  [{ cloudCustomData: 'not JSON' }, mentions, false],
])('shouldNotifyGuildMessage for %j with the settings %j', (message, settings, expected) => {
  const all = { guild_id: '1', ...DEFAULT_GUILD_NOTIFICATION_SETTINGS, ...settings };
  expect(shouldNotifyGuildMessage(message, '7', all)).toBe(expected);
});
