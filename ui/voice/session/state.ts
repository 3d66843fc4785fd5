import { sameParts } from '../../kit/same-parts.ts';
import { createStore, type Observable } from '../../kit/store.ts';
import type { VoiceParticipant } from '../participants.ts';
import { initialVoiceState, type VoiceState } from '../voice.ts';

type Mark = 'isSpeaking' | 'isPlayingBgm';

/** The state that all parts of the voice connection share and screens read. */
export class VoiceStore implements Observable<VoiceState> {
  /** The user's own id in the room. */
  ownId = '';
  /** Users whose missing audio means that they are muted: they have published some, or have had the time to. */
  readonly audioSettled = new Set<string>();
  readonly #store = createStore(initialVoiceState);
  readonly get = this.#store.get;
  readonly subscribe = this.#store.subscribe;
  /** Marks from the RTC room, whether or not the service lists the users yet. */
  readonly #marks: Record<Mark, Set<string>> = { isSpeaking: new Set(), isPlayingBgm: new Set() };

  patch(change: Partial<VoiceState>): void {
    const now = this.get();
    const differs = (Object.keys(change) as (keyof VoiceState)[]).some((name) => !Object.is(now[name], change[name]));
    if (differs) this.#store.set({ ...now, ...change });
  }

  /**
   * Overlays live state on a record from the service's list, which always lags. An unchanged member keeps the same
   * object, so that only changed rows re-render.
   */
  #live(one: VoiceParticipant, old?: VoiceParticipant): VoiceParticipant {
    const { micOn, speakerOn, remoteUsers } = this.get();
    const isOwn = one.id === this.ownId;
    const remote = remoteUsers.find(({ userId }) => userId === one.id);
    const heard = isOwn ? micOn : remote?.audioAvailable;
    // Room members have no mute flags.
    const isKnown = isOwn || one.selfMute !== undefined || this.audioSettled.has(one.id);
    const selfMute = heard !== undefined && isKnown ? !heard : one.selfMute;
    const selfDeaf = isOwn ? !speakerOn : one.selfDeaf;
    const next = {
      ...one,
      selfMute,
      selfDeaf,
      isMuted: Boolean(selfMute || one.serverMute),
      isDeafened: Boolean(selfDeaf || one.serverDeaf),
      isSpeaking: this.#marks.isSpeaking.has(one.id),
      isPlayingBgm: this.#marks.isPlayingBgm.has(one.id),
    };
    return old && sameParts(old, next) ? old : next;
  }

  setParticipants(participants: readonly VoiceParticipant[]): void {
    const before = this.get().participants;
    const known = new Map(before.map((one) => [one.id, one]));
    const next = participants.map((one) => this.#live(one, known.get(one.id)));
    if (!sameParts(before, next)) this.patch({ participants: next });
  }

  /** Recomputes the live state of these users. */
  refreshParticipant(...userIds: string[]): void {
    const before = this.get().participants;
    const next = before.map((one) => (userIds.includes(one.id) ? this.#live(one, one) : one));
    if (!sameParts(before, next)) this.patch({ participants: next });
  }

  /** Sets a mark for one user, or for several in one update. */
  mark(mark: Mark, who: string | readonly string[], on: boolean): void {
    const marked = this.#marks[mark];
    const changed = [who].flat().filter((userId) => userId && marked.has(userId) !== on);
    for (const userId of changed) marked[on ? 'add' : 'delete'](userId);
    if (changed.length > 0) this.refreshParticipant(...changed);
  }

  /** A user's shared screen has a new stream. */
  countShareStream(userId: string): void {
    const versions = this.get().shareStreamVersions;
    this.patch({ shareStreamVersions: new Map(versions).set(userId, (versions.get(userId) ?? 0) + 1) });
  }

  clearMarks(): void {
    for (const marked of Object.values(this.#marks)) marked.clear();
    this.setParticipants(this.get().participants);
  }
}
