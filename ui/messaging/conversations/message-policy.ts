// The service decides whether a direct message may be sent: each one is reserved first, and released if sending fails.

import { withTimeOut } from '../../kit/flow.ts';
import { fetchInTime } from '../../service/fetch-in-time.ts';
import { getToken } from '../../service/session/tokens.ts';
import { settings } from '../../service/settings.ts';

/** Kept short, since a pending reservation blocks other sends. */
const TIME_OUT = 8000;

async function messagePolicyRequest(
  method: 'POST' | 'DELETE',
  body: object,
  signal?: AbortSignal,
): Promise<{ reservation_token?: string }> {
  const token = getToken();
  if (!token) throw new Error('请先登录后发送私信');
  const response = await fetchInTime(`${settings.SERVICE_BASE_URL}/api/message/policy`, {
    method,
    signal,
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
    body: JSON.stringify(body),
  });
  const answer = await response.json().catch(() => ({}));
  if (!response.ok || answer?.code !== 0) throw new Error(answer?.message || '私信发送受限');
  return answer.data ?? {};
}

export async function reserveMessagePolicy(peerId: string): Promise<string> {
  const { reservation_token = '' } = await withTimeOut(TIME_OUT, (signal) =>
    messagePolicyRequest('POST', { to_user_id: Number(peerId) }, signal),
  );
  return reservation_token;
}

export async function releaseMessagePolicy(peerId: string, reservation_token: string): Promise<void> {
  if (reservation_token) await messagePolicyRequest('DELETE', { to_user_id: Number(peerId), reservation_token });
}
