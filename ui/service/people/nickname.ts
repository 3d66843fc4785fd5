/** Rules for account and guild nicknames. Lengths are counted in code points. */
export const ACCOUNT_NICKNAME_MIN_LENGTH = 2;
export const NICKNAME_MAX_LENGTH = 10;

export const countNicknameCharacters = (text: string): number => [...text].length;

export const limitNicknameCharacters = (text: string): string => [...text].slice(0, NICKNAME_MAX_LENGTH).join('');

export const normalizeNickname = (text: string): string => text.trim();
