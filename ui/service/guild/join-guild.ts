/**
 * The ways of joining a guild. Each refreshes the membership queries afterwards, also when it fails: the user may have
 * joined although the answer was lost, and would then be refused as a member.
 */

import { answerOf } from '../client.ts';
import { fetchInTime } from '../fetch-in-time.ts';
import { postApiGuildsByIdJoin } from '../operations/guilds.ts';
import { getToken } from '../session/tokens.ts';
import { settings } from '../settings.ts';
import { useOpenInMain } from '../window/open-in-main.ts';
import { refreshMembership } from './guild-queries.ts';

function refreshAfter<T>(joining: Promise<T>): Promise<T> {
  void joining.then(
    () => refreshMembership(),
    () => refreshMembership(false),
  );
  return joining;
}

export async function joinGuild(id: string): Promise<void> {
  await refreshAfter(answerOf(postApiGuildsByIdJoin({ path: { id } })));
}

/** Joins the invite's guild; `target_url` is the in-app route to open. */
export async function acceptGuildInvite(code: string): Promise<{ target_url: string }> {
  const token = getToken();
  if (!token) throw new Error('请先登录后加入服务器');
  return refreshAfter(requestAcceptance(code, token));
}

async function requestAcceptance(code: string, token: string): Promise<{ target_url: string }> {
  const response = await fetchInTime(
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

/**
 * Accepts an invite and opens its target; a signed-out user goes to the login and returns to the invite page. `const
 * accept = useAcceptInvite(); await accept(code);`
 */
export function useAcceptInvite(): (code: string) => Promise<void> {
  const openInMain = useOpenInMain();
  return async (code) => {
    if (getToken()) return openInMain((await acceptGuildInvite(code)).target_url);
    openInMain(`/login?redirect=${encodeURIComponent(`/i/${encodeURIComponent(code)}`)}`);
  };
}
