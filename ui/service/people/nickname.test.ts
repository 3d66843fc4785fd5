/*
 * Covers text with emoji, each of which takes two UTF-16 units but must count as one character.
 */
import { expect, test } from 'vitest';
import { countNicknameCharacters, limitNicknameCharacters } from './nickname.ts';

test('a nickname is counted and cut by code points', () => {
  expect(countNicknameCharacters('夜🎮')).toBe(2);
  expect(limitNicknameCharacters(`一二三四五六七八九🎮🎮`)).toBe('一二三四五六七八九🎮');
});
