import { type ReactNode, useEffect, useState } from 'react';
import { ConfirmDialog } from '../../kit/layers/confirm-dialog.tsx';
import { useStore } from '../../kit/store.ts';
import type { VoiceEngine } from '../engine.ts';
import { makeVoice } from '../window-voice.ts';
import { VoiceContext } from './use-voice.ts';

/** Provides the window's single voice connection. */
export function VoiceProvider({ children }: { children: ReactNode }) {
  const [engine] = useState(makeVoice);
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
