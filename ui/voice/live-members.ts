import { avatarUrl } from '../service/pictures/cdn-url.ts';
import type { CurrentUser } from '../service/session/current-user.ts';
import { sortVoiceParticipants, type VoiceParticipant } from './participants.ts';
import type { VoiceState } from './voice.ts';

export interface LiveMember extends VoiceParticipant {
  /** Whether the member publishes audio; unknown for the local user. */
  readonly audioAvailable?: boolean;
}

type Live = Pick<VoiceState, 'participants' | 'remoteUsers' | 'micOn' | 'speakerOn'>;

/**
 * The members of the connected channel: presence comes from the RTC room, names from the service. `listed` is the guild
 * page's list; the connection's own entries override it, since they have the live audio state.
 */
export function liveMembers(
  { participants, remoteUsers, micOn, speakerOn }: Live,
  listed: readonly VoiceParticipant[] = [],
  user?: CurrentUser,
): LiveMember[] {
  const known = new Map(listed.map((one) => [one.id, one]));
  for (const own of participants) {
    const polled = known.get(own.id);
    const name = (own.name !== own.id && own.name) || polled?.name || own.id;
    const merged = { ...polled, ...own, name, avatar: polled?.avatar || own.avatar };
    // Prefer the page's server mute, which arrives at once; the connection polls only every 15 s.
    const { serverMute, serverDeaf } = polled ?? own;
    const isMuted = Boolean(merged.selfMute || serverMute);
    const isDeafened = Boolean(merged.selfDeaf || serverDeaf);
    known.set(own.id, { ...merged, serverMute, serverDeaf, isMuted, isDeafened });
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
