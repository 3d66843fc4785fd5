import { sameParts } from '../../kit/same-parts.ts';
import { createStore, type Observable } from '../../kit/store.ts';
import type { VoiceParticipant } from '../participants.ts';
import { initialVoiceState, type VoiceState } from '../voice.ts';

type Mark = 'isSpeaking' | 'isPlayingBgm';

/** The state that all parts of the voice connection share and screens read. */
export class VoiceStore implements Observable<VoiceState> {
  readonly #store = createStore(initialVoiceState);
  readonly get = this.#store.get;
  readonly subscribe = this.#store.subscribe;
  /** What the room tells of users, whether or not the service lists them yet. */
  readonly #marks: Record<Mark, Set<string>> = { isSpeaking: new Set(), isPlayingBgm: new Set() };

  patch(change: Partial<VoiceState>): void {
    const now = this.get();
    const differs = (Object.keys(change) as (keyof VoiceState)[]).some((name) => !Object.is(now[name], change[name]));
    if (differs) this.#store.set({ ...now, ...change });
  }

  /** Someone who didn't change keeps the same record, so that only rows that changed are drawn again. */
  setParticipants(
    update:
      | readonly VoiceParticipant[]
      | ((current: readonly VoiceParticipant[]) => readonly VoiceParticipant[] | undefined),
  ): void {
    const before = this.get().participants;
    const known = new Map(before.map((one) => [one.id, one]));
    const given = typeof update === 'function' ? update(before) : update;
    const participants = given?.map((one) => {
      const { isSpeaking, isPlayingBgm } = this.#marks;
      const next = { ...one, isSpeaking: isSpeaking.has(one.id), isPlayingBgm: isPlayingBgm.has(one.id) };
      const old = known.get(one.id);
      return old && sameParts(old, next) ? old : next;
    });
    if (participants && !sameParts(before, participants)) this.patch({ participants });
  }

  updateParticipant(userId: string, change: (one: VoiceParticipant) => Partial<VoiceParticipant>): void {
    this.setParticipants((all) =>
      all.some((one) => one.id === userId)
        ? all.map((one) => (one.id === userId ? { ...one, ...change(one) } : one))
        : undefined,
    );
  }

  mark(mark: Mark, userId: string, on: boolean): void {
    if (!userId || this.#marks[mark].has(userId) === on) return;
    if (on) this.#marks[mark].add(userId);
    else this.#marks[mark].delete(userId);
    this.updateParticipant(userId, () => ({}));
  }

  clearMarks(): void {
    for (const marked of Object.values(this.#marks)) marked.clear();
    this.setParticipants((all) => all);
  }
}
