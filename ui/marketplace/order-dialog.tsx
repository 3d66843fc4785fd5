import { PlainDialog } from '../kit/layers/plain-dialog.tsx';

export interface OrderDialogProps {
  id: number;
  /** As whom the viewer sees the order. */
  role: 'coach' | 'user';
  onClose: () => void;
}

/** An order with what can be done about it. */
export function OrderDialog({ onClose }: OrderDialogProps) {
  return <PlainDialog title="订单详情" onClose={onClose} />;
}
