// Whether a direct message may be sent is the service's word: it reserves each one, and takes back what wasn't sent.

import { getToken } from '../../service/session/tokens.ts';
import { settings } from '../../service/settings.ts';

async function messagePolicyRequest(method: 'POST' | 'DELETE', body: object): Promise<{ reservation_token?: string }> {
  const token = getToken();
  if (!token) throw new Error('请先登录后发送私信');
  const response = await fetch(`${settings.SERVICE_BASE_URL}/api/message/policy`, {
    method,
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
    body: JSON.stringify(body),
  });
  const answer = await response.json().catch(() => ({}));
  if (!response.ok || answer?.code !== 0) throw new Error(answer?.message || '私信发送受限');
  return answer.data ?? {};
}

export async function reserveMessagePolicy(peerId: string): Promise<string> {
  const { reservation_token = '' } = await messagePolicyRequest('POST', { to_user_id: Number(peerId) });
  return reservation_token;
}

export async function releaseMessagePolicy(peerId: string, reservation_token: string): Promise<void> {
  if (reservation_token) await messagePolicyRequest('DELETE', { to_user_id: Number(peerId), reservation_token });
}
