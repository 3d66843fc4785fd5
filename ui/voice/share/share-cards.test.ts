import { describe, expect, test } from 'vitest';
import { cardsInBackpack, formatCardExpiry } from './share-cards.ts';

describe('a share card in the backpack', () => {
  test.each([
    [{}, '有效期内'],
    [{ expire_at: '2999-03-07T12:00:00' }, '03/07到期'],
    [{ expire_at: '2001-03-07T12:00:00' }, undefined],
    [{ expire_at: 'soon' }, undefined],
    [{ status: 2 }, undefined],
    [{ item_type_code: 'avatar_frame' }, undefined],
  ])('with %o reads %s', (fields, text) => {
    const cards = cardsInBackpack([{ item_type_code: 'screen_share_time', status: 1, ...fields }]);
    expect(formatCardExpiry(cards.original)).toBe(text);
  });
});
