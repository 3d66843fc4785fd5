import { systemClock } from '../kit/flow.ts';
import { desktop } from '../service/desktop.ts';
import { playSound } from '../service/preferences/sound.ts';
import { applyVoicePrefs, getVoicePrefs, onVoicePrefsReloaded } from '../service/preferences/voice-prefs.ts';
import { UserSigCache } from '../service/session/user-sig.ts';
import { toast } from '../service/window/toast-store.ts';
import { VoiceEngine } from './engine.ts';
import { rtc } from './rtc/adapter.ts';
import { voiceService } from './target/service.ts';

/** Creates this window's voice connection with the real dependencies. */
export const makeVoice = () =>
  new VoiceEngine({
    rtc,
    service: voiceService,
    credentials: UserSigCache,
    notices: { toast, playSound },
    prefs: { getVoicePrefs, applyVoicePrefs, onVoicePrefsReloaded },
    storage: sessionStorage,
    page: window,
    devices: navigator.mediaDevices,
    desktop,
    clock: systemClock,
  });
