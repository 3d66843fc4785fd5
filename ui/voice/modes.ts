import { type Disposables, disposables } from '../kit/disposables.ts';
import type { VoicePrefs } from '../service/preferences/voice-prefs.ts';
import type { VoiceDeps } from './deps.ts';
import type { VoiceSession } from './session/session.ts';
import type { VoiceStore } from './session/state.ts';
import { isShortcutKeyReleased, matchesKeyboardShortcut, resolveVoiceModeTransition } from './shortcuts.ts';
import type { VoiceMode } from './voice.ts';

type ModeDeps = Pick<VoiceDeps, 'notices' | 'prefs' | 'desktop' | 'page'>;

const takesText = (target: EventTarget | null) => {
  const { tagName, isContentEditable } = Object(target);
  return isContentEditable === true || ['INPUT', 'TEXTAREA', 'SELECT'].includes(tagName);
};

/**
 * Decides when the microphone is open: by itself after joining, or while the push-to-talk shortcut is held. The
 * microphone takes its orders in turn, so that the last one holds however long the first took.
 */
export class VoiceModes {
  readonly #deps: ModeDeps;
  readonly #session: VoiceSession;
  readonly #state: VoiceStore;
  /** In voice activity: the microphone is to open as soon as it can. */
  #wantsOpen = false;
  #opening = false;
  /** The press that holds the microphone open or is opening it. */
  #press?: object;
  #setUp = '';
  #keys?: Disposables;
  #wasConnected = false;
  #circumstances = '';

  constructor(deps: ModeDeps, session: VoiceSession, state: VoiceStore) {
    this.#deps = deps;
    this.#session = session;
    this.#state = state;
  }

  /** Follows the connection, the preferences and the shortcuts until the returned function is called. */
  start(): () => void {
    const owned = disposables();
    const { prefs, desktop } = this.#deps;
    const { voiceShortcuts, pushToTalk } = desktop;
    // A page that was loaded again finds the keys of the one before still taken from all other programs.
    voiceShortcuts?.unregister();
    pushToTalk?.deactivate();
    owned.add(() => this.#keys?.dispose());
    owned.add(prefs.onVoicePrefsReloaded((record) => this.#apply(record)));
    if (voiceShortcuts) {
      owned.add(voiceShortcuts.onMicToggle(() => void this.toggleMic()));
      owned.add(voiceShortcuts.onSpeakerToggle(() => void this.toggleSpeaker()));
    }
    owned.add(this.#state.subscribe(() => this.#look()));
    return owned.dispose;
  }

  /** After joining, and when voice activity is chosen. */
  openByItself(): void {
    this.#wantsOpen = this.#state.get().voiceMode === 'voice-activity';
    void this.#openIfWanted();
  }

  async toggleMic(): Promise<void> {
    const { connected, serverMuted, voiceMode, pttArmed, micOn } = this.#state.get();
    const { notices } = this.#deps;
    if (!connected || serverMuted) return;
    const open = voiceMode === 'push-to-talk' ? !pttArmed : !micOn;
    if (voiceMode === 'push-to-talk') {
      if (!(await this.#session.forceMute(true))) return;
      // Also a press that has come meanwhile.
      this.#letGo();
      this.#state.patch({ pttArmed: open });
    } else {
      if (!(await this.#session.toggleMic(open))) return;
      this.#wantsOpen = false;
    }
    this.#state.patch({ manualMute: !open });
    notices.playSound(open ? 'mic-on' : 'mic-off');
  }

  async toggleSpeaker(): Promise<void> {
    const on = !this.#state.get().speakerOn;
    if ((await this.#session.toggleSpeaker(on)) && !on) this.#deps.notices.playSound('speaker-muted');
  }

  /** Only keeps the user from opening the microphone: who learns of the mute also closes it. */
  setServerMuted(serverMuted: boolean): void {
    if (serverMuted) this.#letGo();
    this.#state.patch({ serverMuted });
  }

  setVoiceMode(mode: VoiceMode): void {
    const { voiceMode: previousMode, micOn, manualMute } = this.#state.get();
    const { pttArmed, shouldForceUnmute } = resolveVoiceModeTransition({ mode, previousMode, micOn });
    this.#letGo();
    this.#state.patch({ voiceMode: mode, pttArmed, manualMute: manualMute && mode === previousMode && !pttArmed });
    if (mode === 'push-to-talk') {
      this.#wantsOpen = false;
      // Also when it is only just opening.
      void this.#session.forceMute(true);
    } else if (shouldForceUnmute) this.openByItself();
  }

  applyVoicePrefs(record: VoicePrefs): void {
    this.#apply(record);
    this.#deps.prefs.applyVoicePrefs(record);
    if (this.#state.get().connected) this.#registerToggles(record);
  }

  #apply(record: VoicePrefs): void {
    const session = this.#session;
    session.setMicVolume(record.micVolume);
    session.setSpeakerVolume(record.speakerVolume);
    session.setMicDevice(record.micDevice);
    session.setSpeakerDevice(record.speakerDevice);
    this.#state.patch({ pttShortcut: record.pttShortcut });
    this.setVoiceMode(record.voiceMode);
    void session.setAIDenoise(record.aiDenoise);
  }

  #look(): void {
    const { connected, channelId, voiceMode, pttShortcut, serverMuted, micOn } = this.#state.get();
    if (!channelId) {
      this.#wantsOpen = false;
      this.#state.patch({ pttArmed: voiceMode === 'push-to-talk', manualMute: false, serverMuted: false });
    }
    if (connected !== this.#wasConnected) {
      this.#wasConnected = connected;
      if (connected) this.#registerToggles(this.#deps.prefs.getVoicePrefs());
      else this.#deps.desktop.voiceShortcuts?.unregister();
    }
    const setUp = connected && voiceMode === 'push-to-talk' ? pttShortcut : '';
    if (setUp !== this.#setUp) {
      this.#setUp = setUp;
      this.#keys?.dispose();
      this.#keys = setUp ? this.#attachPushToTalk(setUp) : undefined;
    }
    // Not with every reading: a microphone that couldn't be opened has to be left alone.
    const circumstances = `${voiceMode} ${connected} ${serverMuted} ${micOn}`;
    if (circumstances === this.#circumstances) return;
    this.#circumstances = circumstances;
    void this.#openIfWanted();
  }

  #registerToggles({ micShortcut, speakerShortcut }: VoicePrefs): void {
    this.#deps.desktop.voiceShortcuts?.register({ micShortcut, speakerShortcut });
  }

  async #openIfWanted(): Promise<void> {
    const { voiceMode, connected, serverMuted, micOn } = this.#state.get();
    const can = voiceMode === 'voice-activity' && connected && !serverMuted && !micOn;
    if (!this.#wantsOpen || this.#opening || !can) return;
    this.#opening = true;
    const opened = await this.#session.forceMute(false);
    this.#opening = false;
    if (!opened) return;
    this.#wantsOpen = false;
    this.#state.patch({ manualMute: false });
  }

  async #hold(): Promise<void> {
    const { serverMuted, pttArmed, micOn } = this.#state.get();
    if (serverMuted || !pttArmed || micOn || this.#press) return;
    const press = {};
    this.#press = press;
    const opened = await this.#session.forceMute(false);
    if (this.#press !== press) return;
    if (opened) this.#state.patch({ pushToTalkActive: true });
    else this.#press = undefined;
  }

  #letGo(): void {
    if (!this.#press) return;
    this.#press = undefined;
    this.#state.patch({ pushToTalkActive: false });
    void this.#session.forceMute(true);
  }

  #attachPushToTalk(shortcut: string): Disposables {
    const { desktop, page, notices } = this.#deps;
    const { pushToTalk } = desktop;
    const keys = disposables();
    if (desktop.ipc && !pushToTalk) return keys;
    keys.add(() => this.#letGo());
    void this.#session.prepareMic();
    if (pushToTalk) {
      pushToTalk.activate(shortcut);
      keys.add(() => pushToTalk.deactivate());
      keys.add(pushToTalk.onKeyDown(() => void this.#hold()));
      keys.add(pushToTalk.onKeyUp(() => this.#letGo()));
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
      if (!this.#press || !isShortcutKeyReleased(event, shortcut)) return;
      event.preventDefault();
      this.#letGo();
    });
    if (!pushToTalk) {
      keys.listen(page, 'blur', () => this.#letGo());
      keys.listen(document, 'visibilitychange', () => document.hidden && this.#letGo());
    }
    return keys;
  }
}
