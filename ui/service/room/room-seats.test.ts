import { describe, expect, test } from 'vitest';
import { fakeClock } from '../../kit/fake-clock.ts';
import { sleep } from '../../kit/flow.ts';
import { RoomSeats } from './room-seats.ts';

describe('a room seat', () => {
  test.each<{
    does: string;
    seated?: boolean;
    unanswered?: boolean;
    failures?: number;
    course(seats: RoomSeats): Promise<unknown>;
    asks: string;
  }>([
    {
      does: 'is released by the click that took it, with three attempts',
      failures: 2,
      course: async (seats) => (await seats.take('r'))?.(),
      asks: 'join leave leave leave',
    },
    {
      does: 'stays when the user had it before the click',
      seated: true,
      course: async (seats) => (await seats.take('r'))?.(),
      asks: 'join',
    },
    {
      does: 'stays once the voice connection has taken it over',
      async course(seats) {
        const giveBack = await seats.take('r');
        await seats.takeOver('r');
        await giveBack?.();
      },
      asks: 'join',
    },
    {
      does: 'is released when the user asks for anything else while waiting for it',
      async course(seats) {
        const taking = seats.take('r');
        await sleep(0);
        seats.request();
        expect(await taking).toBeUndefined();
      },
      asks: 'join leave',
    },
    {
      does: 'is released when the answer to its request is lost',
      unanswered: true,
      course: (seats) => seats.take('r').catch(() => {}),
      asks: 'join leave',
    },
    {
      does: 'stays once the voice connection has taken it over, although the answer to its request was lost',
      unanswered: true,
      course: (seats) => Promise.all([seats.take('r').catch(() => {}), seats.takeOver('r')]),
      asks: 'join',
    },
    {
      does: 'passes to the latest of three requests, of which the first was for the same room',
      async course(seats) {
        const taking = seats.take('r');
        await sleep(0);
        const seatsTaken = await Promise.all([taking, seats.take('other'), seats.take('r')]);
        expect(seatsTaken.map(Boolean)).toEqual([false, false, true]);
      },
      asks: 'join join',
    },
    {
      does: 'is taken again after a pending leave',
      seated: true,
      failures: 1,
      course: (seats) => Promise.all([seats.leave('r'), seats.takeOver('r')]),
      asks: 'leave leave join',
    },
  ])('$does', async ({ seated = false, unanswered = false, failures = 0, course, asks }) => {
    const clock = fakeClock();
    const asked: string[] = [];
    const seats = new RoomSeats({
      async join() {
        asked.push('join');
        await sleep(10, { clock });
        if (seated) throw { code: 50006 };
        if (unanswered) throw new TypeError('Failed to fetch');
      },
      async leave() {
        asked.push('leave');
        if (failures-- > 0) throw new Error('down');
      },
      onChanged() {},
      clock,
    });
    await Promise.all([course(seats), clock.pass(1000)]);
    expect(asked.join(' ')).toBe(asks);
  });
});
