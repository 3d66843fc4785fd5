/*
 * Offers code redemption in a dialog with the same hook and form as the page. The dialog's title
 * and content follow `grantedHours`, and here finishing the success view closes the dialog,
 * leaving the reset to the next opening.
 */
import { useState } from 'react';
import { CloseButton } from '../../kit/controls/close-button.tsx';
import { DialogShell } from '../../kit/layers/dialog-shell.tsx';
import { RedemptionForm, RedemptionSuccess } from './redemption-form.tsx';
import { useRedemption } from './use-redemption.ts';

export interface CdkRedeemModalProps {
  open: boolean;
  onClose: () => void;
}

export function CdkRedeemModal({ open, onClose }: CdkRedeemModalProps) {
  // Kept across openings, so a pending request stops the reopened form from sending a second one.
  const redemption = useRedemption(open);
  const [wasOpen, setWasOpen] = useState(open);
  // Resets during render, so a reopened dialog never paints the previous success view, as it could
  // with an effect. Recording `wasOpen` first makes the condition false on the repeated render and
  // so prevents a loop. Closing changes nothing else.
  if (open !== wasOpen) {
    setWasOpen(open);
    if (open) redemption.restart();
  }
  const { grantedHours } = redemption;
  return (
    <DialogShell
      open={open}
      onClose={onClose}
      label={grantedHours === undefined ? '兑换 CDK' : '兑换成功'}
      width={420}
      className="relative p-6 pt-5.5"
    >
      {grantedHours === undefined ? (
        <>
          <h2 className="text-title font-semibold">兑换 CDK</h2>
          <p className="mt-0.5 mb-5 text-note text-muted">输入活动兑换码，领取加速器时长。</p>
          <RedemptionForm redemption={redemption} placeholder="请输入兑换码" />
        </>
      ) : (
        <RedemptionSuccess hours={grantedHours} onDone={onClose} />
      )}
      <CloseButton label="关闭兑换弹窗" onClick={onClose} className="absolute top-5 right-4" />
    </DialogShell>
  );
}
