// A note's length is counted in code points, as the service does: an emoji may be one or several.

export const FRIEND_NOTE_MAX_LENGTH = 10;

export const countFriendNoteCharacters = (text: string): number => [...text].length;

export const limitFriendNoteCharacters = (text: string): string => [...text].slice(0, FRIEND_NOTE_MAX_LENGTH).join('');

export const getFriendNoteValidationError = (text: string): string | undefined =>
  countFriendNoteCharacters(text) > FRIEND_NOTE_MAX_LENGTH ? '备注不能超过 10 个字符' : undefined;
