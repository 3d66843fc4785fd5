// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { createStore } from '../../kit/store.ts';
import { testRoot } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { VoiceContext } from '../../voice/react/use-voice.ts';
import type { VoiceContextValue } from '../../voice/voice.ts';
import { useOrderCall } from './use-order-call.ts';

/**
 * Serves both as a failed opening of the room and as a failed reading of its members.
 */
const GONE = { code: 50_004, message: '房间不存在' };
const ROOM = { code: 0, data: { room_id: 'room_1' } };

/** The service's answers to opening the order's room, and to reading its members. */
let opened: object;
let members: object;
/**
 * The mocks write to the store as a real connection would. The hook compares channelId with the
 * room's id, so joining is what enables its members query.
 */
const joinVoice = vi.fn(async (guildId: string, channelId: string) =>
  voice.set((now) => ({ ...now, connected: true, guildId, channelId })),
);
const leaveVoice = vi.fn(async () => voice.set((now) => ({ ...now, connected: false, channelId: null })));
const voice = createStore({ connected: false, joinVoice, leaveVoice } as unknown as VoiceContextValue);

// leaveVoice runs before the mocks are cleared: it resets the connection left by the previous
// test, and its own call must not be counted. The fetch stub reads opened and members at request
// time, so a test can change them between visits.
beforeEach(async () => {
  opened = ROOM;
  members = { code: 0, data: {} };
  queryClient.clear();
  await leaveVoice();
  vi.clearAllMocks();
  vi.stubGlobal('fetch', async ({ method }: Request) => Response.json(method === 'POST' ? opened : members));
});

/**
 * Real time passes inside act, enough for the stubbed room request, the join and the first members
 * request to follow one another.
 */
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 50)));

const Page = () => useOrderCall(7).error;

/** Opens the order's call. Returns a function that leaves its page. */
async function visit(): Promise<() => Promise<void>> {
  const root = testRoot();
  act(() =>
    root.render(
      <QueryClientProvider client={queryClient}>
        <VoiceContext value={voice}>
          <Page />
        </VoiceContext>
      </QueryClientProvider>,
    ),
  );
  await settle();
  return async () => {
    act(() => root.render(null));
    await settle();
  };
}

describe('the call of an order', () => {
  // The last column is the expected number of hang-ups. Codes 50_004 and 40_004 end the call,
  // while 10_005 leaves it connected.
  test.each([
    ['open', { code: 0, data: {} }, 0],
    ['not readable for a moment', { code: 10_005, message: '请重试' }, 0],
    ['gone', GONE, 1],
    ['gone with its order', { code: 40_004, message: '订单不存在' }, 1],
  ])('when its room is %s', async (_case, answer, left) => {
    members = answer;
    await visit();
    expect(joinVoice).toHaveBeenCalledOnce();
    expect(leaveVoice).toHaveBeenCalledTimes(left);
  });

  test('a room that has closed since the last visit is not joined again', async () => {
    // Leaving the page doesn't hang up, so the test disconnects separately. The second visit then
    // asks for the room afresh, gets GONE, and the join count stays at one.
    const leave = await visit();
    await leave();
    await leaveVoice();
    opened = GONE;
    await visit();
    expect(joinVoice).toHaveBeenCalledOnce();
  });
});
