// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { isRemembered } from './tokens.ts';

// Only the exact text "1", which setRemembered writes, counts as a yes; even "true" doesn't.
test.each([
  ['1', true],
  ['0', false],
  ['true', false],
])('the stored choice %j means automatic login: %s', (stored, remembered) => {
  localStorage.setItem('zovo_auto_login', stored);
  expect(isRemembered()).toBe(remembered);
});
