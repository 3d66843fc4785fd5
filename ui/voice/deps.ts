/*
 * Declares, without runtime code, what a window's voice connection takes from outside, so that a
 * test can pass substitutes for all of it. Since the imports are type-only, loading this module
 * starts none of the services it names.
 */
import type { Bridge } from '../../bridge/channels.ts';
import type { Clock } from '../kit/flow.ts';
import type { playSound } from '../service/preferences/sound.ts';
import type { VoicePrefs } from '../service/preferences/voice-prefs.ts';
import type { UserSigCache } from '../service/session/user-sig.ts';
import type { toast } from '../service/window/toast-store.ts';
import type { RoomAdapter } from './rtc/adapter.ts';
import type { VoiceService } from './target/service.ts';

export interface Notices {
  toast: typeof toast;
  playSound: typeof playSound;
}

/** The dependencies of a window's voice connection. */
export interface VoiceDeps {
  rtc: RoomAdapter;
  service: VoiceService;
  credentials: Pick<typeof UserSigCache, 'ensureUserSig' | 'fetchFreshUserSig' | 'clearCachedUserSig'>;
  notices: Notices;
  prefs: {
    getVoicePrefs(): VoicePrefs;
    applyVoicePrefs(prefs: VoicePrefs): void;
    onVoicePrefsReloaded(listener: (prefs: VoicePrefs) => void): () => void;
  };
  /** Per-window storage that survives a reload. */
  storage: Storage;
  /** The source of online, focus, keyboard and pagehide events. */
  page: Window;
  /**
   * Browsers leave `navigator.mediaDevices` undefined in insecure contexts, so code must check
   * this before it lists or opens devices.
   */
  devices: Pick<MediaDevices, 'enumerateDevices' | 'getUserMedia'> | undefined;
  /**
   * Outside the desktop app there is no bridge, so each part may be absent and needs its own
   * check.
   */
  desktop: Partial<
    Pick<Bridge, 'pushToTalk' | 'voiceShortcuts' | 'appLifecycle' | 'ipc' | 'processAudioCapture' | 'screenShare'>
  >;
  clock: Clock;
}
