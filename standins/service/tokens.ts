// Signed tokens of three base64url parts. The key lives as long as the process, as all of its state does.
import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

const key = randomBytes(32);
const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url');
const signature = (text: string) => createHmac('sha256', key).update(text).digest();

interface Claims {
  user_id: number;
  /** What the token is for: "access", or "signature" for the chat and voice clouds. */
  use: string;
  /** The session that it belongs to. */
  session?: string;
  /** Epoch seconds, with fractions. */
  exp: number;
}

export function signToken(claims: Omit<Claims, 'exp'>, seconds: number): string {
  const text = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode({ ...claims, exp: Date.now() / 1000 + seconds })}`;
  return `${text}.${signature(text).toString('base64url')}`;
}

/** The claims of a token that this service signed, expired or not. */
export function readToken(token: string): (Claims & { expired: boolean }) | undefined {
  const [head, body, sign, ...more] = token.split('.');
  if (!head || !body || !sign || more.length > 0) return;
  const expected = signature(`${head}.${body}`);
  const given = Buffer.from(sign, 'base64url');
  if (given.length !== expected.length || !timingSafeEqual(given, expected)) return;
  const claims = JSON.parse(Buffer.from(body, 'base64url').toString()) as Claims;
  return { ...claims, expired: claims.exp * 1000 <= Date.now() };
}
