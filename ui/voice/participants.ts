import { settings } from '../service/settings.ts';

/** A member of a guild voice channel as the service tells it. */
export interface VoiceMember {
  user_id?: number;
  uid?: number;
  nickname?: string | null;
  avatar?: string | null;
  connected_at_ms?: number | null;
  connected_at?: number | null;
  self_mute?: boolean;
  self_deaf?: boolean;
  server_mute?: boolean;
  server_deaf?: boolean;
}

/** Someone in a voice channel or room, as every list shows them. A value: changes replace it. */
export interface VoiceParticipant {
  readonly id: string;
  readonly uid?: number;
  readonly connectedAt?: number;
  readonly name: string;
  readonly avatar: string;
  readonly isMuted?: boolean;
  readonly isDeafened?: boolean;
  readonly selfMute?: boolean;
  readonly selfDeaf?: boolean;
  readonly serverMute?: boolean;
  readonly serverDeaf?: boolean;
  readonly isSpeaking?: boolean;
  readonly isPlayingBgm?: boolean;
}

const avatarUrl = (key?: string | null) =>
  !key ? '/images/default-avatar.png' : /^https?:\/\/|^\//.test(key) ? key : `${settings.STORAGE_BASE_URL}/${key}`;

export function toParticipant(member: VoiceMember): VoiceParticipant {
  const id = member.user_id == null ? '' : String(member.user_id);
  return {
    id,
    uid: member.uid,
    connectedAt: member.connected_at_ms ?? member.connected_at ?? undefined,
    name: member.nickname?.trim() || id,
    avatar: avatarUrl(member.avatar),
    isMuted: Boolean(member.self_mute || member.server_mute),
    isDeafened: Boolean(member.self_deaf || member.server_deaf),
    selfMute: member.self_mute,
    selfDeaf: member.self_deaf,
    serverMute: member.server_mute,
    serverDeaf: member.server_deaf,
  };
}

const arrival = ({ connectedAt }: VoiceParticipant) =>
  typeof connectedAt === 'number' && connectedAt > 0 ? connectedAt : Number.MAX_SAFE_INTEGER;

/** Earlier arrivals first, those without a time last; then by id as text. */
export const sortVoiceParticipants = (participants: Iterable<VoiceParticipant>): VoiceParticipant[] =>
  [...participants].sort((a, b) => arrival(a) - arrival(b) || (a.id < b.id ? -1 : a.id > b.id ? 1 : 0));
