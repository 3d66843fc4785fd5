/** Someone in a guild voice channel, as the service lists them and as its broadcasts do. */
export interface VoiceMember {
  user_id?: number;
  /** The public number. */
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
