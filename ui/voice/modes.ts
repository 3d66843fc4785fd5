import { type Disposables, disposables } from '../kit/disposables.ts';
import { Turns } from '../kit/flow.ts';
import type { VoicePrefs } from '../service/preferences/voice-prefs.ts';
import type { VoiceDeps } from './deps.ts';
import type { VoiceSession } from './session/session.ts';
import type { VoiceStore } from './session/state.ts';
import { isShortcutKeyReleased, matchesKeyboardShortcut, resolveVoiceModeTransition } from './shortcuts.ts';
import type { VoiceMode } from './voice.ts';

type ModeDeps = Pick<VoiceDeps, 'notices' | 'prefs' | 'desktop' | 'page' | 'clock'>;

/** No screen shows a call during an outage: after this time the user takes it for ended. */
const OUTAGE_LIMIT = 15_000;

const takesText = (target: EventTarget | null) => {
  const { tagName, isContentEditable } = Object(target);
  return isContentEditable === true || ['INPUT', 'TEXTAREA', 'SELECT'].includes(tagName);
};

/**
 * The only writer of `micWanted`, the desired microphone state: open after joining, or while the push-to-talk shortcut
 * is held. It changes at once and outlives the client; the session applies it to the microphone.
 */
export class VoiceModes {
  readonly #deps: ModeDeps;
  readonly #session: VoiceSession;
  readonly #state: VoiceStore;
  readonly #wishes = new Turns();
  readonly #serverMutes = new Turns();
  /** The shortcut is down; its repeats are ignored. */
  #keyHeld = false;
  /** The shortcut for which `#keys` listens. */
  #talkKey = '';
  #keys?: Disposables;
  #togglesRegistered = false;
  /** Set during an outage. */
  #cancelOutageLimit?: () => void;
  /** The preferences that were applied last. */
  #applied?: VoicePrefs;

  constructor(deps: ModeDeps, session: VoiceSession, state: VoiceStore) {
    this.#deps = deps;
    this.#session = session;
    this.#state = state;
  }

  /** Listens to the connection, the preferences and the shortcuts until the returned function is called. */
  start(): () => void {
    const owned = disposables();
    const { prefs, desktop } = this.#deps;
    const { voiceShortcuts, pushToTalk } = desktop;
    // After a reload, the previous page's global shortcuts are still registered.
    voiceShortcuts?.unregister();
    pushToTalk?.deactivate();
    owned.add(() => this.#keys?.dispose());
    owned.add(() => this.#cancelOutageLimit?.());
    owned.add(prefs.onVoicePrefsReloaded((record) => this.#apply(record)));
    if (voiceShortcuts) {
      owned.add(voiceShortcuts.onMicToggle(() => void this.toggleMic()));
      owned.add(voiceShortcuts.onSpeakerToggle(() => void this.toggleSpeaker()));
    }
    owned.add(this.#state.subscribe(() => this.#look()));
    return owned.dispose;
  }

  /** Opens the microphone in voice-activity mode, after a join that the user requested. */
  openByItself(): void {
    void this.#wish(this.#state.get().voiceMode === 'voice-activity');
  }

  /** When the user didn't ask to speak, as in an automatic rejoin: keeps the microphone closed, and shows it as muted. */
  comeBackMuted(): void {
    void this.#wish(false);
    if (this.#state.get().voiceMode === 'voice-activity') this.#state.patch({ manualMute: true });
  }

  async toggleMic(): Promise<void> {
    const { serverMuted, voiceMode, pttArmed, micOn, micWanted, manualMute } = this.#state.get();
    if (!this.#session.inCall || serverMuted) return;
    const byKey = voiceMode === 'push-to-talk';
    // A microphone that is about to open, even on the next client, counts as open, so the press mutes.
    const on = byKey ? !pttArmed : !micOn && (!micWanted || this.#session.micFailed);
    this.#keyHeld = false;
    this.#state.patch({ manualMute: !on, pttArmed: byKey && on });
    const outcome = await this.#wish(on && !byKey, !byKey);
    if (outcome === 'failed') this.#state.patch({ micWanted: false, manualMute, pttArmed });
    else this.#deps.notices.playSound(on ? 'mic-on' : 'mic-off');
  }

  async forceMute(muted: boolean): Promise<boolean> {
    const { channelId, voiceMode } = this.#state.get();
    if (!channelId) return false;
    // Never unmute in push-to-talk: no key release would close the microphone again.
    if (muted || voiceMode === 'voice-activity') {
      if (!muted) this.#state.patch({ manualMute: false });
      await this.#wish(!muted);
    }
    return this.#state.get().micOn !== muted;
  }

  async toggleSpeaker(): Promise<void> {
    const on = !this.#state.get().speakerOn;
    if ((await this.#session.toggleSpeaker(on)) && !on) this.#deps.notices.playSound('speaker-muted');
  }

  setServerMuted(serverMuted: boolean): void {
    this.#serverMutes.end();
    if (serverMuted) this.#release();
    this.#state.patch({ serverMuted });
    void this.#session.followMicWish();
  }

  /**
   * Call this before requesting the channel's members, and the returned function with the server mute that they show.
   * It does nothing if the mute has changed since.
   */
  expectListedMute(): (muted: boolean) => void {
    const turn = this.#serverMutes.next();
    return (muted) => {
      if (turn.stale || muted === this.#state.get().serverMuted) return;
      // The mute may have been lifted long ago, so the user must unmute by hand.
      if (!muted) this.comeBackMuted();
      this.setServerMuted(muted);
    };
  }

  setVoiceMode(mode: VoiceMode): void {
    this.#release();
    const { voiceMode: previousMode, micWanted, manualMute } = this.#state.get();
    const transition = resolveVoiceModeTransition({ mode, previousMode, micOn: micWanted });
    const { pttArmed, shouldForceMute, shouldForceUnmute } = transition;
    // Close first, or the close would have to wait for the new mode's microphone warm-up.
    if (shouldForceMute) void this.#wish(false);
    this.#state.patch({ voiceMode: mode, pttArmed, manualMute: manualMute && mode === previousMode && !pttArmed });
    if (shouldForceUnmute) void this.#wish(true);
  }

  applyVoicePrefs(record: VoicePrefs): void {
    this.#apply(record);
    this.#deps.prefs.applyVoicePrefs(record);
  }

  #apply(record: VoicePrefs): void {
    const session = this.#session;
    // A microphone or speaker turned down to 0 stays silent when the user changes the mode or the device.
    const staysSilent = (name: 'micVolume' | 'speakerVolume') =>
      this.#state.get()[name] === 0 && record[name] === this.#applied?.[name];
    if (!staysSilent('micVolume')) session.setMicVolume(record.micVolume);
    if (!staysSilent('speakerVolume')) session.setSpeakerVolume(record.speakerVolume);
    session.setMicDevice(record.micDevice);
    session.setSpeakerDevice(record.speakerDevice);
    this.#state.patch({ pttShortcut: record.pttShortcut });
    this.setVoiceMode(record.voiceMode);
    void session.setAIDenoise(record.aiDenoise, record.aiDenoise !== this.#applied?.aiDenoise);
    this.#applied = record;
    if (this.#togglesRegistered) this.#registerToggles(record);
  }

  /** Resolves once the microphone has applied the state; "failed" only if no later request has replaced it. */
  async #wish(open: boolean, byHand = false): Promise<'followed' | 'failed'> {
    const turn = this.#wishes.next();
    this.#state.patch({ micWanted: open && this.#state.get().channelId !== null });
    await this.#session.followMicWish(byHand);
    return this.#session.micFailed && !turn.stale ? 'failed' : 'followed';
  }

  #look(): void {
    const { connected, interrupted, channelId, voiceMode, pttShortcut, micOn, micWanted } = this.#state.get();
    if (interrupted) this.#cancelOutageLimit ??= this.#deps.clock.after(OUTAGE_LIMIT, () => this.comeBackMuted());
    else {
      this.#cancelOutageLimit?.();
      this.#cancelOutageLimit = undefined;
    }
    const byKey = voiceMode === 'push-to-talk';
    const inCall = connected || interrupted;
    if (inCall !== this.#togglesRegistered) {
      this.#togglesRegistered = inCall;
      if (inCall) this.#registerToggles(this.#deps.prefs.getVoicePrefs());
      else this.#deps.desktop.voiceShortcuts?.unregister();
    }
    if (!channelId) this.#state.patch({ pttArmed: byKey, manualMute: false, serverMuted: false });
    this.#state.patch({ pushToTalkActive: byKey && micWanted && micOn });
    const talkKey = connected && byKey ? pttShortcut : '';
    if (talkKey !== this.#talkKey) {
      this.#talkKey = talkKey;
      this.#keys?.dispose();
      this.#keys = talkKey ? this.#attachPushToTalk(talkKey) : undefined;
    }
  }

  #registerToggles({ micShortcut, speakerShortcut }: VoicePrefs): void {
    this.#deps.desktop.voiceShortcuts?.register({ micShortcut, speakerShortcut });
  }

  async #hold(): Promise<void> {
    const { serverMuted, pttArmed } = this.#state.get();
    if (serverMuted || !pttArmed || this.#keyHeld) return;
    this.#keyHeld = true;
    if ((await this.#wish(true)) === 'failed') this.#release();
  }

  #release(): void {
    if (!this.#keyHeld) return;
    this.#keyHeld = false;
    void this.#wish(false);
  }

  #attachPushToTalk(shortcut: string): Disposables {
    const { desktop, page, notices } = this.#deps;
    const { pushToTalk } = desktop;
    const keys = disposables();
    if (desktop.ipc && !pushToTalk) return keys;
    keys.add(() => this.#release());
    void this.#session.prepareMic();
    if (pushToTalk) {
      pushToTalk.activate(shortcut);
      keys.add(() => pushToTalk.deactivate());
      keys.add(pushToTalk.onKeyDown(() => void this.#hold()));
      keys.add(pushToTalk.onKeyUp(() => this.#release()));
      keys.add(
        pushToTalk.onRegistrationResult((result) => {
          if (!result.success && result.shortcut.toLowerCase() === shortcut.toLowerCase()) {
            notices.toast('error', `快捷键 ${result.shortcut} 注册失败，请重新设置`);
          }
        }),
      );
    }
    const { document } = page;
    keys.listen(page, 'keydown', (event) => {
      const here = pushToTalk || (document.visibilityState === 'visible' && document.hasFocus());
      if (!here || event.repeat || takesText(event.target) || !matchesKeyboardShortcut(event, shortcut)) return;
      event.preventDefault();
      void this.#hold();
    });
    keys.listen(page, 'keyup', (event) => {
      if (!this.#keyHeld || !isShortcutKeyReleased(event, shortcut)) return;
      event.preventDefault();
      this.#release();
    });
    if (!pushToTalk) {
      keys.listen(page, 'blur', () => this.#release());
      keys.listen(document, 'visibilitychange', () => document.hidden && this.#release());
    }
    return keys;
  }
}
