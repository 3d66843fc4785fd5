/*
 * Merges three sources into the list that the tiles show. The engine gives the order, the remote
 * users tell whether audio is available, and the user's own entry is built from the local
 * microphone state.
 */
import { avatarUrl } from '../../service/pictures/cdn-url.ts';
import type { CurrentUser } from '../../service/session/current-user.ts';
import type { VoiceState } from '../../voice/voice.ts';
import type { TileParticipant } from '../tiles/participant-status.ts';

type Live = Pick<VoiceState, 'participants' | 'remoteUsers' | 'micOn' | 'localSpeaking'>;

/** The participants of the connected room, in the voice engine's order, with names from the room's record. */
export function buildRoomParticipantList(
  { participants, remoteUsers, micOn, localSpeaking }: Live,
  memberNames: ReadonlyMap<string, string>,
  user: CurrentUser | undefined,
): TileParticipant[] {
  const list = participants.map((one): TileParticipant => {
    const remote = remoteUsers.find(({ userId }) => userId === one.id);
    // Someone without a remote user keeps the engine's entry unchanged.
    if (!remote) return one;
    // Any of the three flags counts as muted, and missing ones count as false.
    const isMuted = Boolean(one.serverMute || one.selfMute || one.isMuted);
    return { ...one, audioAvailable: remote.audioAvailable, selfMute: one.selfMute === true, isMuted };
  });
  if (user) {
    const id = String(user.id);
    const place = list.findIndex((one) => one.id === id);
    // If the user isn't listed yet, place is -1 and list[-1] is undefined; spreading that adds
    // nothing, and the name falls back to the nickname.
    const me = {
      ...list[place],
      id,
      name: list[place]?.name || user.nickname,
      avatar: avatarUrl(user.avatar),
      isMuted: !micOn,
      selfMute: !micOn,
      isSpeaking: localSpeaking,
    };
    if (place < 0) list.unshift(me);
    else list[place] = me;
  }
  // An empty name in the record doesn't hide the engine's.
  return list.map((one) => ({ ...one, name: memberNames.get(one.id) || one.name }));
}
