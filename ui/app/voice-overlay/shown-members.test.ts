/*
 * Checks which members are chosen when room is short, and that they keep their order.
 */
import { expect, test } from 'vitest';
import { shownMembers } from './shown-members.ts';

test.each([
  ['all', 5, 'aBcDe'],
  ['all', 3, 'aBD'],
  ['all', 1, 'B'],
  ['speaking', 5, 'BD'],
] as const)(
  'shownMembers in mode "%s" with room for %i of aBcDe (capitals are speaking): %s',
  (mode, room, expected) => {
    const members = [...'aBcDe'].map((id) => {
      // Capital letters sort before 'a', so B and D are speaking.
      return { id, name: id, avatar: '', isSpeaking: id < 'a', isMuted: false };
    });
    const shown = shownMembers({ connected: true, mode, editMode: false, members }, room);
    expect(shown.map(({ id }) => id).join('')).toBe(expected);
  },
);
