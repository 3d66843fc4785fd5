import { randomUUID } from 'node:crypto';
import { readToken, signToken } from './tokens.ts';
import type { User } from './world.ts';

/** The sign-in sessions. A refresh token works once; closing a session invalidates its access tokens too. */
export class Sessions {
  private readonly users: Map<number, User>;
  /** The currently valid refresh token, by session id. */
  private readonly open = new Map<string, { user: User; refresh: string }>();

  constructor(users: Map<number, User>) {
    this.users = users;
  }

  start(user: User, session: string = randomUUID()) {
    const refresh_token = `${session}.${randomUUID()}`;
    this.open.set(session, { user, refresh: refresh_token });
    const access_token = signToken({ user_id: user.id, use: 'access', session }, user.token_seconds);
    return { access_token, refresh_token, expires_in: user.token_seconds };
  }

  refresh(token: string) {
    const session = token.split('.')[0] ?? '';
    const found = this.open.get(session);
    return found?.refresh === token ? this.start(found.user, session) : undefined;
  }

  end(accessToken: string): void {
    this.open.delete(readToken(accessToken)?.session ?? '');
  }

  /** Ends every session of a user, as a new password does. */
  endAll(user: User): void {
    for (const [session, found] of this.open) if (found.user === user) this.open.delete(session);
  }

  userOf(accessToken: string): User | undefined {
    const claims = readToken(accessToken);
    if (claims?.use !== 'access' || claims.expired || !this.open.has(claims.session ?? '')) return;
    return this.users.get(claims.user_id);
  }
}
