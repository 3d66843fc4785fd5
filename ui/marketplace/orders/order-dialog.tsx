import { CompanionDialog } from '../parts/companion-dialog.tsx';
import { useVoiceRoomEntered } from '../parts/use-voice-room-entered.ts';
import { CoachOrderDetail } from './coach-order-detail.tsx';
import { CustomerOrder } from './customer-order.tsx';
import type { OrderRole } from './order-queries.ts';

export interface OrderDialogProps {
  id: number;
  /** As whom the viewer sees the order. */
  role: OrderRole;
  onClose: () => void;
}

/** An order with what can be done about it. */
export function OrderDialog({ id, role, onClose }: OrderDialogProps) {
  useVoiceRoomEntered(onClose);
  return (
    <CompanionDialog title="订单详情" variant="order" onClose={onClose} className="min-h-[min(560px,100vh-32px)]">
      {role === 'coach' ? <CoachOrderDetail id={id} /> : <CustomerOrder id={id} />}
    </CompanionDialog>
  );
}
