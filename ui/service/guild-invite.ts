import { settings } from './settings.ts';
import { getToken } from './tokens.ts';

/** Joins the guild that the invite is for; `target_url` says where in the application it leads. */
export async function acceptGuildInvite(code: string): Promise<{ target_url: string }> {
  const token = getToken();
  if (!token) throw new Error('请先登录后加入服务器');
  const response = await fetch(
    `${settings.SERVICE_BASE_URL}/api/guild-invite-links/${encodeURIComponent(code)}/accept`,
    {
      method: 'POST',
      headers: { Authorization: `Bearer ${token}` },
    },
  );
  const answer = await response.json().catch(() => ({}));
  if (!response.ok || answer?.code !== 0 || !answer.data?.target_url) {
    throw new Error(answer?.message || '邀请链接不可用');
  }
  return answer.data;
}
