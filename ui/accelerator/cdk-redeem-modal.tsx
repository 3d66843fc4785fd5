/*
 * Shows a plain dialog with nothing but its title while `open` is set.
 */
import { PlainDialog } from '../kit/layers/plain-dialog.tsx';

export interface CdkRedeemModalProps {
  open: boolean;
  onClose: () => void;
}

export function CdkRedeemModal({ open, onClose }: CdkRedeemModalProps) {
  return open ? <PlainDialog title="兑换 CDK" onClose={onClose} /> : null;
}
