/*
 * Builds the parts of one voice connection around a shared state store and presents them as one
 * observable value, the current state merged with the operations. Operations go out to the parts,
 * and `get` picks up the state changes they leave in the store. Losses reported by the session or
 * the presence lead back to the controller for recovery. `start` attaches the page and desktop
 * events that trigger recovery or an ending, and only then lets the controller rejoin.
 */
import { disposables } from '../kit/disposables.ts';
import type { Observable } from '../kit/store.ts';
import { beforeSessionEnds } from '../service/session/session-end.ts';
import { hasToken } from '../service/session/tokens.ts';
import { VoiceController } from './controller.ts';
import type { VoiceDeps } from './deps.ts';
import { VoiceModes } from './modes.ts';
import { VoiceSession } from './session/session.ts';
import { VoiceStore } from './session/state.ts';
import { Presence } from './target/presence.ts';
import type { VoiceContextValue, VoiceOperations, VoiceState } from './voice.ts';

/** Assembles the window's voice connection. Has no side effects until `start`. */
export class VoiceEngine implements Observable<VoiceContextValue> {
  readonly #deps: VoiceDeps;
  readonly #state = new VoiceStore();
  readonly #session: VoiceSession;
  readonly #presence: Presence;
  readonly #modes: VoiceModes;
  readonly #controller: VoiceController;
  readonly #operations: VoiceOperations;
  #value?: { state: VoiceState; whole: VoiceContextValue };

  constructor(deps: VoiceDeps) {
    const state = this.#state;
    const session = new VoiceSession(deps, state);
    const presence = new Presence(deps, state);
    const modes = new VoiceModes(deps, session, state);
    const controller = new VoiceController({
      ...deps,
      session,
      state,
      modes,
      renewPresence: () => presence.renew(),
    });
    // The controller needs the finished session, so the callbacks that lead back to it are filled
    // in afterwards.
    session.onLost = () => void controller.recover();
    session.onEnded = (kicked) => void controller.ended(kicked);
    presence.onDropped = () => void controller.recover();
    presence.expectListedMute = () => modes.expectListedMute();
    this.#deps = deps;
    this.#session = session;
    this.#presence = presence;
    this.#modes = modes;
    this.#controller = controller;
    this.#operations = operationsOf(controller, session, modes, presence);
  }

  get question() {
    return this.#controller.question;
  }

  /**
   * Field initialisers run in order, so this must stay below `#state`.
   */
  readonly subscribe = this.#state.subscribe;

  readonly get = (): VoiceContextValue => {
    const state = this.#state.get();
    // Between two state changes, repeated calls return the same object, so callers can compare by
    // identity. This relies on the store replacing its state object at each change.
    if (this.#value?.state !== state) this.#value = { state, whole: { ...state, ...this.#operations } };
    return this.#value.whole;
  };

  /** Starts the engine, and rejoins after a reload. Returns a function that stops it. */
  readonly start = (): (() => void) => {
    const { page, desktop } = this.#deps;
    const controller = this.#controller;
    const owned = disposables();
    const recover = () => void controller.recover();
    // Stop first: unloading fails all pending requests, which must not count as a failed join or an ended call.
    const end = () => {
      controller.stop();
      this.#session.dispose();
    };
    owned.add(end);
    owned.add(this.#presence.follow());
    owned.add(this.#modes.start());
    owned.listen(page, 'online', recover);
    owned.listen(page, 'focus', recover);
    owned.listen(page.document, 'visibilitychange', () => page.document.hidden || recover());
    if (desktop.appLifecycle) {
      owned.add(
        desktop.appLifecycle.onResumed((reason) => {
          // Only a system resume drops the session, and it must do so before `recover` runs.
          if (reason === 'system-resume') this.#endAfterSleep();
          recover();
        }),
      );
    }
    // Not "beforeunload", which also fires when the unload is then cancelled.
    owned.listen(page, 'pagehide', () => {
      // `end` is also registered in `owned`, so it can run a second time, and both of its calls
      // must allow that.
      controller.unload();
      end();
    });
    owned.add(beforeSessionEnds((how) => (how === 'quit' ? controller.leaveAtQuit() : controller.leaveAtSignOut())));
    // The session can also end without a sign-out in this page: it is revoked, or another browser tab signs out.
    const endWithSession = () => hasToken() || controller.endWithSession();
    owned.listen(page, 'session:ended', endWithSession);
    // The browser fires `storage` for any key that another document changes; the token check
    // ignores changes that leave the token present.
    owned.listen(page, 'storage', endWithSession);
    // Comes last, so the modes already watch the state when the rejoin changes it.
    void controller.rejoin();
    return owned.dispose;
  };

  /** Nobody expects a call to outlast the computer's sleep, but the SDK can still repair its connection. */
  #endAfterSleep(): void {
    // Muting precedes the drop, so the microphone is already meant to stay closed when the
    // connection comes back.
    if (this.get().channelId) this.#modes.comeBackMuted();
    this.#session.drop();
  }
}

/**
 * Built once per engine, so each operation keeps its identity while the state changes, and effects
 * can depend on it. Members passed without an arrow function get called on another object and must
 * not rely on `this`.
 */
const operationsOf = (
  controller: VoiceController,
  session: VoiceSession,
  modes: VoiceModes,
  presence: Presence,
): VoiceOperations => ({
  joinVoice: (...target) => controller.joinVoice(...target),
  leaveVoice: () => controller.leaveVoice(),
  toggleMic: () => modes.toggleMic(),
  toggleSpeaker: () => modes.toggleSpeaker(),
  forceMute: (muted) => modes.forceMute(muted),
  forceDeaf: (deafened) => session.forceDeaf(deafened),
  setServerMuted: (muted) => modes.setServerMuted(muted),
  renewPresence: () => presence.renew(),
  setVoiceMode: (mode) => modes.setVoiceMode(mode),
  applyVoicePrefs: (prefs) => modes.applyVoicePrefs(prefs),
  setMicVolume: (volume) => session.setMicVolume(volume),
  setSpeakerVolume: session.setSpeakerVolume,
  setUserVolume: session.setUserVolume,
  toggleRemoteMute: session.toggleRemoteMute,
  setMicDevice: (deviceId) => session.setMicDevice(deviceId),
  setSpeakerDevice: session.setSpeakerDevice,
  toggleAIDenoise: () => session.toggleAIDenoise(),
  // `session.media` is looked up at each call, not when the operations are built.
  startBgm: (pid) => session.media.music.start(pid),
  startBgmAll: () => session.media.music.start(null),
  stopBgm: () => session.media.music.stop(),
  setBgmVolume: async (volume) => session.media.music.setVolume(volume),
  startScreenShare: (options) => session.media.share.start(options),
  stopScreenShare: () => session.media.share.stop(),
  notifyShareStopped: () => session.media.share.notifyStopped(),
  subscribeScreenSharer: (userId) => session.media.remoteShares.subscribe(userId),
  unsubscribeScreenSharer: (userId) => session.media.remoteShares.unsubscribe(userId),
});
