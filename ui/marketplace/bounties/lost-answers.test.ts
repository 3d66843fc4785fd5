// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { queryClient } from '../../service/query-client.ts';
import type { UnclearOutcome } from '../../service/send-once.ts';
import { setTokens } from '../../service/session/tokens.ts';
import { BOUNTY_ACTIONS, type BountyAction, type BountyActionBody, sendBountyAction } from './bounty-actions.ts';
import { applyToBounty, type NewBounty, publishBounty } from './bounty-requests.ts';
import { BountyDetailSource } from './detail/bounty-detail-source.ts';

const bounty = { id: 7, user_id: 1, status: 0, title: '带我上分', reward_amount: 3300 };
const other = { ...bounty, id: 6 };
const later = { ...bounty, id: 8, title: '双排' };

/** Answers each GET, in order, with the next of `records`, and loses the answer to the one POST. */
function loseAnswer(...records: unknown[]) {
  const sent: string[] = [];
  vi.stubGlobal('fetch', async ({ method, url }: Request) => {
    if (method === 'GET') return Response.json({ code: 0, data: records.length > 1 ? records.shift() : records[0] });
    sent.push(url);
    throw new TypeError('Failed to fetch');
  });
  return sent;
}

afterEach(() => {
  queryClient.clear();
  vi.unstubAllGlobals();
});

test.each<[BountyAction, BountyActionBody, before: object, after: object]>([
  [
    'select',
    { application_id: 10 },
    { selected_application_id: 12, status: 3 },
    { selected_application_id: 10, status: 3 },
  ],
  ['start', {}, { status: 3 }, { status: 4 }],
  ['close', {}, { status: 3 }, { status: 1 }],
  ['complete', {}, { status: 4 }, { status: 2 }],
  ['arbitrate', { reason: '中途离开' }, { status: 4 }, { status: 5 }],
])('after a lost answer to "%s" the bounty decides whether it succeeded', async (action, body, before, after) => {
  const record = new BountyDetailSource(7, '1').detailQuery();
  for (const [state, expected] of [
    [before, /^未能确认.*可能.*请先查看/],
    [after, undefined],
  ] as const) {
    const sent = loseAnswer({ ...bounty, ...state });
    const outcome = sendBountyAction(7, action, body, { record, applicantsKey: ['bounty-applications', 7] });
    if (expected) await expect(outcome, BOUNTY_ACTIONS[action].label).rejects.toThrow(expected);
    else expect(await outcome).toMatchObject(state);
    expect(sent).toHaveLength(1);
  }
});

test.each([
  ['shows the new one', [{ list: [other] }, { list: [bounty, other] }], undefined],
  ['shows only an earlier one like it', [{ list: [other] }, { list: [other] }], /赏金可能已托管/],
  ['shows one like it that is older than the others', [{ list: [later] }, { list: [later, other] }], /赏金可能已托管/],
  ['could be read before at the second try', [null, { list: [other] }, { list: [bounty, other] }], undefined],
  ['could not be read before', [null, null, null, { list: [bounty, other] }], /赏金可能已托管/],
  ['had no entries before, though it counts some', [...Array(3).fill({ total: 1 }), { list: [bounty] }], /可能已托管/],
])('a publication without an answer, when the list of own bounties %s', async (_, lists, failure) => {
  const sent = loseAnswer(...lists);
  const outcome = publishBounty({ title: '带我上分', amount: 33, game: 'delta' } as NewBounty);
  if (failure) await expect(outcome).rejects.toThrow(failure);
  else await outcome;
  expect(sent).toHaveLength(1);
});

test('an application without an answer counts once it is in the own list', async () => {
  setTokens('token', 'refresh');
  const sent = loseAnswer(bounty, { list: [bounty] });
  await applyToBounty({ id: 7 } as Parameters<typeof applyToBounty>[0], '选我', '2');
  expect(sent).toHaveLength(1);
});

test('a publication is given up after 45 s when nothing answers', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', () => new Promise(() => {}));
  const outcome = publishBounty({ title: '带我上分', amount: 33, game: 'delta' } as NewBounty).catch(String);
  await vi.advanceTimersByTimeAsync(45_000);
  expect(await Promise.race([outcome, 'still running'])).toMatch(/赏金可能已托管/);
  vi.useRealTimers();
});

test('a doubt about closing a bounty ends once that has moved on in another way', async () => {
  const record = new BountyDetailSource(7, '1').detailQuery();
  queryClient.setQueryData(record.queryKey, { ...bounty, status: 0 });
  loseAnswer({ ...bounty, status: 0 });
  const outcome = sendBountyAction(7, 'close', {}, { record, applicantsKey: ['bounty-applications', 7] });
  const { proof } = (await outcome.catch((failure: unknown) => failure)) as UnclearOutcome;
  expect([0, 3].map((status) => proof?.isDone({ ...bounty, status }))).toEqual([false, true]);
});
