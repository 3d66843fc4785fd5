import type { LiveMember } from '../../voice/live-members.ts';

export interface TileParticipant extends LiveMember {
  /** The URL of a cover picture. */
  readonly background?: string;
}

interface ParticipantStatus {
  text: string;
  muted: boolean;
  speaking: boolean;
}

export function participantStatus(participant: TileParticipant): ParticipantStatus {
  const { serverMute, selfMute, isMuted, isSpeaking, audioAvailable } = participant;
  const muted = Boolean(serverMute || selfMute || isMuted);
  const speaking = Boolean(isSpeaking) && !muted;
  const status = (text: string) => ({ text, muted, speaking });
  if (serverMute) return status('管理员禁麦');
  if (muted) return status('已闭麦');
  if (audioAvailable === false) return status('连接中');
  return status(speaking ? '正在说话' : '已开麦');
}
