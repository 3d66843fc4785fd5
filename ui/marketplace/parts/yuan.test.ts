import { describe, expect, test } from 'vitest';
import { priceCents, quoteCents } from './yuan.ts';

describe('yuan amounts', () => {
  test.each([
    ['12.5', 1250, 1250],
    [' 0.01 ', 1, 1],
    ['10000', 1_000_000, 1_000_000],
    ['0.005', 1, undefined],
    ['1.005', 101, undefined],
    ['1e3', 100_000, undefined],
    ['0.004', undefined, undefined],
    ['10000.01', undefined, undefined],
    ['-5', undefined, undefined],
    ['五十', undefined, undefined],
    ['', undefined, undefined],
  ])('"%s" yuan are %s cents as a price and %s as a quote', (text, price, quote) => {
    expect([priceCents(text), quoteCents(text)]).toEqual([price, quote]);
  });
});
