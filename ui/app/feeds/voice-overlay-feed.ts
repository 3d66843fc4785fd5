// Sends the voice members and their speaking state to the in-game overlay.
import type { Bridge } from '../../../bridge/channels.ts';
import { disposables } from '../../kit/disposables.ts';
import { type Clock, systemClock } from '../../kit/flow.ts';
import { sameParts } from '../../kit/same-parts.ts';
import type { Observable } from '../../kit/store.ts';
import { avatarUrl } from '../../service/pictures/cdn-url.ts';
import { getVoiceOverlayPrefs, subscribeVoiceOverlayPrefs } from '../../service/preferences/voice-overlay-prefs.ts';
import type { VoiceState } from '../../voice/voice.ts';

/** The state is resent at this interval, since another window may have overwritten it. */
const REPEAT_MS = 2000;

/**
 * These three fields alone decide whether a voice change reaches the overlay; a further field must
 * also be added to `read`.
 */
type Voice = Pick<VoiceState, 'connected' | 'leaving' | 'participants'>;

/** Returns a function that stops the feed. */
export function startVoiceOverlayFeed(
  voice: Observable<Voice>,
  overlay: Bridge['voiceOverlay'],
  clock: Clock = systemClock,
): () => void {
  const owned = disposables();
  let prefs = getVoiceOverlayPrefs();
  // The voice state that `follow` last passed on, undefined until its first run. Sends caused by a
  // preference change or a repeat don't update it.
  let told: Voice | undefined;
  // Set exactly while the repeat timer runs, so it also tells `repeat` whether the overlay is
  // shown.
  let stopRepeating: (() => void) | undefined;

  const read = (): Voice => {
    const { connected, leaving, participants } = voice.get();
    return { connected, leaving, participants };
  };

  function tell({ connected, leaving, participants }: Voice) {
    const { enabled, mode, editMode } = prefs;
    // Leaving already counts as disconnected, so the overlay closes without waiting for
    // `connected` to change.
    const isShown = enabled && connected && !leaving;
    overlay.update({
      connected: isShown,
      mode,
      editMode,
      members: participants.map(({ id, name, avatar, isSpeaking, isMuted, selfMute, serverMute }) => ({
        id,
        name,
        avatar: avatarUrl(avatar),
        isSpeaking: isSpeaking === true,
        isMuted: [isMuted, selfMute, serverMute].includes(true),
      })),
    });
    // `??=` keeps a running timer, so frequent speaking changes neither restart it nor add a
    // second one.
    if (isShown) stopRepeating ??= owned.add(clock.every(REPEAT_MS, repeat));
    else {
      stopRepeating?.();
      stopRepeating = undefined;
    }
  }

  /** Most voice state changes, such as volume readings, don't affect the overlay. */
  function follow() {
    const now = read();
    if (sameParts(now, told)) return;
    // Stored before sending, so the next notification is compared with this state.
    told = now;
    tell(now);
  }

  function repeat() {
    // Focus and visibility events also arrive while the overlay is hidden, and must then send
    // nothing.
    if (!stopRepeating) return;
    // Correct without checking `prefs`: a timer exists only if they were enabled at the last
    // `tell`, and each preference change calls `tell`.
    overlay.setEnabled(true);
    tell(read());
  }

  overlay.setEnabled(prefs.enabled);
  follow();
  owned.add(voice.subscribe(follow));
  owned.add(
    subscribeVoiceOverlayPrefs((next) => {
      // Must come before `prefs` is replaced, since it compares the old value with the new one.
      if (next.enabled !== prefs.enabled) overlay.setEnabled(next.enabled);
      prefs = next;
      // Calls `tell` directly, because `follow` would find the voice state unchanged and send
      // nothing.
      tell(read());
    }),
  );
  owned.listen(window, 'focus', repeat);
  owned.listen(document, 'visibilitychange', repeat);
  // Stopping the feed sends a last empty state, so the overlay doesn't keep showing the old
  // members.
  owned.add(() => overlay.update({ connected: false, mode: prefs.mode, editMode: prefs.editMode, members: [] }));
  return owned.dispose;
}
