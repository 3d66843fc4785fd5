/*
 * Checks which paid sessions get settled at sign-out, using a fake service that records each
 * settled id. Most cases lose the answer to a start, then let the service report a session that
 * may or may not stem from it. The rest cover a failed settlement and a replaced session.
 */
import { expect, test, vi } from 'vitest';
import { createPaidSessions } from './paid-sessions.ts';

const REGION = { id: 11, game_en: 'game1', game_name: '游戏1', server_name: '亚服' };
/**
 * Carries no HTTP status, unlike the `{ status: 403 }` of a refused start, so the outcome at the
 * service stays unknown.
 */
const LOST = new TypeError('Failed to fetch');

function setUp() {
  const settled: string[] = [];
  const service = { remain: vi.fn(), start: vi.fn(), settle: async (id: string) => void settled.push(id) };
  const sessions = createPaidSessions(service);
  const finds = (current_session: string) =>
    service.remain.mockResolvedValue({ current_session, current_game: 'game1', current_server_id: 11 });
  return {
    sessions,
    service,
    settled,
    finds,
    // `finds` returns the mock itself, which is truthy, so `&&` goes on to the read.
    read: (session: string) => finds(session) && sessions.remain(),
    fail: (failure: unknown = LOST) => service.start.mockRejectedValueOnce(failure) && start(),
    start,
  };
  function start() {
    return sessions.start(REGION).catch(() => {});
  }
}
type Course = (given: ReturnType<typeof setUp>) => Promise<unknown>;

// Each course runs after a read of 'old'. `found` is what the service reports at sign-out: 'new'
// was opened since, 'old' was there before.
test.each<[string, Course, found: string, settled: string[]]>([
  ['settles the session that it has opened', ({ fail }) => fail(), 'new', ['new']],
  [
    'settles it also after a read during the start',
    async ({ service, read, start }) => {
      service.start.mockImplementationOnce(async () => {
        await read('old');
        throw LOST;
      });
      await start();
    },
    'new',
    ['new'],
  ],
  ['leaves the session that was open before', ({ fail }) => fail(), 'old', []],
  [
    'leaves every session if the one before is unknown',
    async ({ service, sessions, fail }) => {
      // Overrides the 'old' default for one read, so the latest read before the start yields
      // nothing to compare with.
      service.remain.mockResolvedValueOnce(undefined);
      await sessions.remain();
      await fail();
    },
    'new',
    [],
  ],
  ['leaves a session opened after a later read', ({ fail, read }) => fail().then(() => read('')), 'new', []],
  [
    'leaves a session opened after a later start',
    async ({ service, sessions, fail, start }) => {
      await fail();
      service.start.mockResolvedValueOnce({ token: 'grant', sessionId: 'later' });
      await start();
      // Once handed over, 'later' isn't settled at sign-out either, hence the empty list.
      sessions.handOver('later');
    },
    'new',
    [],
  ],
  ['leaves every session if the start was refused', ({ fail }) => fail({ status: 403 }), 'new', []],
])('after an unanswered start, signing out %s', async (_, course, found, expected) => {
  const given = setUp();
  await given.read('old');
  await course(given);
  given.finds(found);
  await given.sessions.settleAll();
  given.sessions.close();
  expect(given.settled).toEqual(expected);
});

test('signing out settles a session of an earlier opening again if that has failed before', async () => {
  const { sessions, service, settled } = setUp();
  // Only the first call rejects; later ones reach the real fake, which records the id.
  const settle = vi.spyOn(service, 'settle').mockRejectedValueOnce(LOST);
  await expect(sessions.settle('stale')).rejects.toBe(LOST);
  await sessions.settleAll();
  await sessions.settleAll();
  sessions.close();
  // Two calls but one record: the first `settleAll` retries 'stale', and the second finds nothing
  // left.
  expect([settle.mock.calls, settled]).toEqual([[['stale'], ['stale']], ['stale']]);
});

test('signing out leaves a session that a later start has replaced', async () => {
  const { sessions, service, settled } = setUp();
  sessions.takeBack('replaced');
  service.start.mockResolvedValueOnce({ token: 'grant', sessionId: 'new' });
  await sessions.start(REGION);
  await sessions.settleAll();
  sessions.close();
  expect(settled).toEqual(['new']);
});
