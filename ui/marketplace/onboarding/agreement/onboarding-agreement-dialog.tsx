/*
 * Shows the onboarding agreement and holds back the confirmation until it can have been read. The
 * terms are loaded on mount, and their arrival starts the countdown; the confirm button opens once
 * the terms are there, the countdown has reached zero and the box is ticked. The dialog submits
 * nothing itself and reports only through its two callbacks.
 */
import { useEffect, useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Checkbox } from '../../../kit/controls/checkbox.tsx';
import { LoadingState } from '../../../kit/display/loading-state.tsx';
import { MessageLine } from '../../../kit/display/message-line.tsx';
import { useCountdown } from '../../../kit/hooks/use-countdown.ts';
import { OnboardingDialog } from '../onboarding-dialog.tsx';
import { BUILT_IN_TERMS, loadTerms, type Terms } from './terms.ts';

const READING_SECONDS = 3;

interface OnboardingAgreementDialogProps {
  onConfirm: () => void;
  onClose: () => void;
}

export function OnboardingAgreementDialog({ onConfirm, onClose }: OnboardingAgreementDialogProps) {
  const [terms, setTerms] = useState<Terms>();
  // The countdown waits for the terms, so slow loading does not use up the reading time.
  const [countdown] = useCountdown(READING_SECONDS, terms !== undefined);
  // The box can be ticked while the terms are still loading, but that alone does not open the
  // button.
  const [ticked, setTicked] = useState(false);
  // `void` keeps the promise from being returned, since React expects an effect to return nothing
  // or a cleanup function.
  useEffect(() => void loadTerms().then(setTerms), []);

  // Until the terms arrive, only the title is borrowed from the built-in ones; their sections stay
  // out, so the text does not change under the reader.
  return (
    <OnboardingDialog
      title="入驻协议与资料确认"
      width={760}
      height={660}
      onClose={onClose}
      footer={
        <div className="-mx-6 flex grow items-center gap-2.5 border-t border-line px-6 pt-5">
          <Checkbox checked={ticked} onChange={setTicked} className="mr-auto">
            我已阅读用户协议，确认以上资料真实有效，并同意提交平台审核。
          </Checkbox>
          <Button onClick={onClose}>暂不确认</Button>
          <Button look="primary" disabled={!terms || countdown > 0 || !ticked} onClick={onConfirm} className="w-34">
            {!terms ? '正在加载协议…' : countdown > 0 ? `我已阅读（${countdown}s）` : '同意并继续'}
          </Button>
        </div>
      }
    >
      <MessageLine tone="info">请在提交前核对游戏、段位、服务和接单时间。平台将按现有流程审核入驻资料。</MessageLine>
      <article className="mt-5 wrap-anywhere select-text">
        <h3 className="text-lead font-semibold">Zovo {(terms ?? BUILT_IN_TERMS).title}</h3>
        <p className="text-hint text-faint">{terms?.edition}</p>
        {!terms && <LoadingState>正在加载最新协议…</LoadingState>}
        {terms?.sections.map(({ title, content }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: titles may repeat, and the list never changes.
          <section key={index} className="mt-4">
            <h4 className="font-semibold">{title}</h4>
            <p className="mt-1 text-note leading-6 whitespace-pre-line text-muted">{content}</p>
          </section>
        ))}
      </article>
    </OnboardingDialog>
  );
}
