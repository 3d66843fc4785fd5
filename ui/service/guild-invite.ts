import { type Friend, friendName } from './friend.ts';
import { ACTIVITY_TYPES } from './presence.ts';
import { settings } from './settings.ts';
import { getToken } from './tokens.ts';

/** An invite as anybody may look it up; whatever is missing has gone. */
export interface GuildInviteLink {
  server?: { id: string; name: string; avatar?: string; online_count?: number } | null;
  inviter?: { user_id: number; nickname: string; avatar?: string } | null;
  target_type?: string;
  target?: { id: string; name?: string } | null;
  /** Where in the application it leads. */
  target_url?: string;
  /** None for an invite that lasts. */
  expires_at?: string | null;
}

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

/** How long an invite link holds. */
export const INVITE_EXPIRY_OPTIONS = [
  { value: '1d', label: '1天' },
  { value: '3d', label: '3天' },
  { value: '7d', label: '7天' },
  { value: 'permanent', label: '永久' },
] as const;

export interface InviteContact {
  id: string;
  avatar?: string;
  name: string;
  /** What the friend is doing, or whether they are there. */
  secondary: string;
  online: boolean;
}

export function toInviteContact(friend: Friend): InviteContact {
  const { user_id, avatar, online = false, activity } = friend;
  return {
    id: String(user_id ?? ''),
    avatar,
    name: friendName(friend),
    secondary: activity?.name ? `${ACTIVITY_TYPES.playing} ${activity.name}` : online ? '在线' : '离线',
    online,
  };
}
