import { useEffect, useMemo, useRef } from 'react';
import { useUser } from '../../service/session/current-user.ts';
import { type LiveMember, liveMembers } from '../../voice/live-members.ts';
import type { VoiceParticipant } from '../../voice/participants.ts';
import { useVoice } from '../../voice/react/use-voice.ts';

const NOBODY: readonly LiveMember[] = [];

/**
 * The members of a voice channel: from the voice engine while the user is in it, else from the page's list. Falls back
 * to the members last shown for this channel.
 */
export function useShownMembers(channelId: string, listed?: readonly VoiceParticipant[]) {
  const user = useUser().data;
  const live = useVoice(({ connected, channelId: joined, participants, remoteUsers, micOn, speakerOn }) =>
    connected && joined === channelId ? { participants, remoteUsers, micOn, speakerOn } : undefined,
  );
  const known = useMemo(() => (live ? liveMembers(live, listed, user) : listed), [live, listed, user]);

  const last = useRef({ channelId, members: NOBODY });
  const members = known ?? (last.current.channelId === channelId ? last.current.members : NOBODY);
  useEffect(() => {
    last.current = { channelId, members };
  });
  return { members, isKnown: known !== undefined, remoteUserCount: live?.remoteUsers.length };
}
