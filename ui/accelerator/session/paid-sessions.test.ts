import { expect, test, vi } from 'vitest';
import { createPaidSessions } from './paid-sessions.ts';

test.each([
  ['leaves the session that was open before', 'other', []],
  ['settles a new one', 'new', ['new']],
])('after an unanswered start it %s', async (_, found, expected) => {
  const [region, current] = [
    { id: 11, game_en: 'game1', game_name: '游戏1' },
    { current_game: 'game1', current_server_id: 11 },
  ];
  const settled: string[] = [];
  const sessions = createPaidSessions({
    remain: vi
      .fn(async () => ({ ...current, current_session: found }))
      .mockResolvedValueOnce({ ...current, current_session: 'other' }),
    start: () => Promise.reject(new TypeError('Failed to fetch')),
    settle: async (id) => void settled.push(id),
  });
  await sessions.remain();
  await sessions.start(region as never).catch(() => {});
  await sessions.settleUnanswered();
  sessions.close();
  expect(settled).toEqual(expected);
});
