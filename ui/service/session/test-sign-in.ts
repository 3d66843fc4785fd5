import { setTokens } from './tokens.ts';

/** For tests: stores an access token that names this user. */
export const signInAs = (userId: number): void =>
  setTokens(`x.${btoa(JSON.stringify({ user_id: userId }))}.x`, 'refresh');
