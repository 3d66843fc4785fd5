/*
 * Checks which queries find one option, including blank text, its hint and letters in the wrong
 * order.
 */
import { expect, test } from 'vitest';
import { passesSearch } from './select-search.ts';

test.each([
  ['bj', true],
  ['  BEI ', true],
  ['   ', true],
  ['华北', true],
  ['jb', false],
  ['bjj', false],
])('searching for %j finds Beijing: %s', (query, found) => {
  expect(passesSearch({ value: '1', label: 'Beijing', hint: '华北' }, query)).toBe(found);
});
