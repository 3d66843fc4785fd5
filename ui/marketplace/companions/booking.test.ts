// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest';
import { toCompanionPerson } from '../../service/companion/companion-person.ts';
import { resolveBooking } from './booking.ts';

const OFFER = {
  id: 1,
  user_id: 2,
  status: 1,
  online: true,
  game: 'lol,apex',
  service_type: '陪玩上分,三局两胜',
  price_hour: 1010,
  price_game: 1500,
};

describe('resolveBooking', () => {
  test.each([
    [{}, { hours: 3 }, { game: 'lol', service: '陪玩上分', unit: '小时', totalCents: 3030, bookable: true }],
    [
      {},
      { game: 'apex', service: '三局两胜', hours: 12 },
      { game: 'apex', unit: '局', quantity: 8, totalCents: 12_000 },
    ],
    [{ price_game: 0 }, { service: '三局两胜', hours: 2.7 }, { unit: '小时', totalCents: 2020 }],
    [{}, { game: 'pubg', service: '代练', hours: 0 }, { game: 'lol', service: '陪玩上分', quantity: 1 }],
    [{ online: false }, {}, { bookable: false }],
    [{ price_hour: undefined }, {}, { totalCents: Number.NaN, bookable: false }],
    [{ game: '' }, {}, { services: [], bookable: false }],
  ])('a companion with %j, asked for %j', (record, wish, expected) => {
    expect(resolveBooking(toCompanionPerson({ ...OFFER, ...record }), wish)).toMatchObject(expected);
  });
});
