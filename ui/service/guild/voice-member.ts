import { asNumber, asText, textOf, type UnknownRecord } from '../../kit/record.ts';

/** A member of a guild voice channel, as in the service's lists and broadcasts. */
export interface VoiceMember {
  user_id?: number;
  /** The public UID. */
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

/** Reads a member from a broadcast: a field of the wrong type counts as missing. */
export const readVoiceMember = (member: UnknownRecord): VoiceMember => ({
  user_id: Number(textOf(member.user_id)) || undefined,
  uid: Number(textOf(member.uid)) || undefined,
  nickname: asText(member.nickname),
  avatar: asText(member.avatar),
  connected_at_ms: asNumber(member.connected_at_ms),
  connected_at: asNumber(member.connected_at),
  self_mute: member.self_mute === true,
  self_deaf: member.self_deaf === true,
  server_mute: member.server_mute === true,
  server_deaf: member.server_deaf === true,
});
