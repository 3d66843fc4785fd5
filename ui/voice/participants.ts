import type { VoiceMember } from '../service/guild/voice-member.ts';
import { avatarUrl } from '../service/pictures/cdn-url.ts';

/** A member of a voice channel or room, as every list shows them. Immutable. */
export interface VoiceParticipant {
  readonly id: string;
  readonly uid?: number | string;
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

/**
 * Merges the service's new list into the displayed one. Keeps members who are in the RTC room but not yet listed, and
 * known names for members without a nickname.
 */
export function mergeMembers(
  fresh: readonly VoiceParticipant[],
  shown: readonly VoiceParticipant[],
  inRoom: ReadonlySet<string>,
): VoiceParticipant[] {
  const merged = new Map(fresh.filter(({ id }) => id).map((one) => [one.id, one]));
  for (const old of shown) {
    if (!inRoom.has(old.id)) continue;
    const now = merged.get(old.id);
    if (!now) merged.set(old.id, old);
    else if (now.name === now.id && old.name) merged.set(old.id, { ...now, name: old.name });
  }
  return sortVoiceParticipants(merged.values());
}
