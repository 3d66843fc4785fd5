import type { VoiceOverlayData, VoiceOverlayMember } from '../../../bridge/payloads.ts';

/** The members that fit, in their original order; speaking members have priority. */
export function shownMembers({ mode, members }: VoiceOverlayData, room: number): VoiceOverlayMember[] {
  const speaking = members.filter(({ isSpeaking }) => isSpeaking);
  const silent = mode === 'speaking' ? [] : members.filter(({ isSpeaking }) => !isSpeaking);
  const chosen = new Set([...speaking, ...silent].slice(0, room));
  return members.filter((member) => chosen.has(member));
}
