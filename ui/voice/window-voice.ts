import { systemClock } from '../kit/flow.ts';
import { desktop } from '../service/desktop.ts';
import { playSound } from '../service/sound.ts';
import { toast } from '../service/toast-store.ts';
import { UserSigCache } from '../service/user-sig.ts';
import { applyVoicePrefs, getVoicePrefs, onVoicePrefsReloaded } from '../service/voice-prefs.ts';
import { VoiceEngine } from './engine.ts';
import { rtc } from './rtc/adapter.ts';
import { voiceService } from './target/service.ts';

/** The voice connection of this window, with everything real. */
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
