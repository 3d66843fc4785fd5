// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { signInAs } from '../../service/session/test-sign-in.ts';
import { voiceService } from './service.ts';

test.each([
  ['lists the user', async () => Response.json({ code: 0, data: { members: [{ user_id: 7 }] } }), true],
  ['lists only others', async () => Response.json({ code: 0, data: { members: [{ user_id: 8 }] } }), false],
  ['has closed', async () => Response.json({ code: 404 }, { status: 404 }), false],
  ['can’t be read', () => Promise.reject(new TypeError('Failed to fetch')), true],
])('a user whose room %s: whether the seat is theirs', async (_, answer, keeps) => {
  signInAs(7);
  vi.stubGlobal('fetch', answer);
  expect(await voiceService.keepsSeat({ guildId: 'g', channelId: 'room_1' })).toBe(keeps);
});
