import { avatarUrl } from '../service/pictures/cdn-url.ts';
import type { CurrentUser } from '../service/session/current-user.ts';
import { sortVoiceParticipants, type VoiceParticipant } from './participants.ts';
import type { VoiceState } from './voice.ts';

export interface LiveMember extends VoiceParticipant {
  /** Whether the room has their sound; unknown for the user themselves. */
  readonly audioAvailable?: boolean;
}

type Live = Pick<VoiceState, 'participants' | 'remoteUsers' | 'micOn' | 'speakerOn'>;

/**
 * Who is in the channel in which the user is: the room says who, and the service's list what they are called.
 * `listed` is a list that learns of changes at once, as a guild's page has it; the connection's own may be 15 s old.
 */
export function liveMembers(
  { participants, remoteUsers, micOn, speakerOn }: Live,
  listed: readonly VoiceParticipant[] = [],
  user?: CurrentUser,
): LiveMember[] {
  const known = new Map(participants.map((one) => [one.id, one]));
  for (const one of listed) {
    const own = known.get(one.id);
    const { isSpeaking, isPlayingBgm } = own ?? {};
    const name = one.name === one.id ? own?.name || one.name : one.name;
    known.set(one.id, { ...own, ...one, name, isSpeaking, isPlayingBgm });
  }

  const present = new Map<string, LiveMember>();
  for (const { userId: id, audioAvailable } of remoteUsers) {
    const one = known.get(id);
    const isMuted = Boolean(one?.serverMute || one?.selfMute || one?.isMuted);
    present.set(id, { ...one, id, name: one?.name || id, avatar: one?.avatar ?? '', isMuted, audioAvailable });
  }
  const me = String(user?.id ?? '');
  if (user && me && !present.has(me)) {
    const one = known.get(me);
    present.set(me, {
      ...one,
      id: me,
      uid: user.uid ?? one?.uid,
      name: user.nickname?.trim() || one?.name || me,
      avatar: avatarUrl(user.avatar),
      isMuted: !micOn,
      selfMute: !micOn,
      isDeafened: !speakerOn,
      selfDeaf: !speakerOn,
    });
  }
  return sortVoiceParticipants(present.values());
}
