/** Who may speak in a guild's voice channel: everybody, or those on a mic seat. */
import { readRecord } from '../../kit/record.ts';

export interface VoiceStageState {
  mode: 'host' | 'free';
  /** User ids; empty while everybody may speak. */
  seats: ReadonlySet<string>;
}

export function parseVoiceStageState(given: unknown): VoiceStageState {
  const { mode, mic_seat_user_ids: seats } = readRecord(given) ?? {};
  if (mode !== 'host') return { mode: 'free', seats: new Set() };
  return { mode, seats: new Set(Array.isArray(seats) ? seats.map(String) : []) };
}

interface VoiceCounts {
  /** From the channel's record. */
  onlineCount?: number;
  /** From the channel's member list, if loaded. */
  participantCount?: number;
  /** Whether the user is connected to the channel, with `remoteUserCount` other users. */
  connected?: boolean;
  remoteUserCount?: number;
}

const positive = (count = 0) => (Number.isFinite(count) && count > 0 ? count : 0);

/** How many people a voice channel shows. */
export function countVoiceParticipants(counts: VoiceCounts): number {
  const { onlineCount, participantCount, connected = false, remoteUserCount } = counts;
  if (connected) return Math.max(positive(participantCount), 1 + positive(remoteUserCount));
  return positive(Number.isFinite(participantCount) ? participantCount : onlineCount);
}
