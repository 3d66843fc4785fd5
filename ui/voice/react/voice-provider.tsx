import { type ReactNode, useEffect, useState } from 'react';
import { ConfirmDialog } from '../../kit/confirm-dialog.tsx';
import { systemClock } from '../../kit/flow.ts';
import { useStore } from '../../kit/store.ts';
import { desktop } from '../../service/desktop.ts';
import { playSound } from '../../service/sound.ts';
import { toast } from '../../service/toasts.ts';
import { UserSigCache } from '../../service/user-sig.ts';
import { applyVoicePrefs, getVoicePrefs, onVoicePrefsReloaded } from '../../service/voice-prefs.ts';
import { VoiceEngine } from '../engine.ts';
import { rtc } from '../rtc/adapter.ts';
import { voiceService } from '../target/service.ts';
import { VoiceContext } from './use-voice.ts';

const makeEngine = () =>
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

/** The window's one voice connection, for everything inside. */
export function VoiceProvider({ children }: { children: ReactNode }) {
  const [engine] = useState(makeEngine);
  useEffect(engine.start, []);
  return (
    <VoiceContext value={engine}>
      {children}
      <SwitchDialog engine={engine} />
    </VoiceContext>
  );
}

function SwitchDialog({ engine }: { engine: VoiceEngine }) {
  const question = useStore(engine.question);
  return (
    <ConfirmDialog
      open={question !== null}
      onClose={() => question?.answer(false)}
      onConfirm={() => question?.answer(true)}
      title="切换语音房间"
      confirmText="切换"
      confirmVariant="primary"
      content={question && `你正在「${question.fromName}」，切换到「${question.toName}」将先退出当前房间，是否继续？`}
    />
  );
}
