import { CompanionDialog } from '../parts/companion-dialog.tsx';
import { useVoiceRoomEntered } from '../parts/use-voice-room-entered.ts';
import { CoachOrderDetail } from './coach-order-detail.tsx';
import { CustomerOrder } from './customer-order.tsx';
import type { OrderRole } from './order-queries.ts';

export interface OrderDialogProps {
  id: number;
  /** The viewer's role in the order. */
  role: OrderRole;
  onClose: () => void;
}

/** An order with its actions. */
export function OrderDialog({ id, role, onClose }: OrderDialogProps) {
  useVoiceRoomEntered(onClose);
  return (
    <CompanionDialog title="订单详情" variant="order" onClose={onClose} className="min-h-[min(560px,100vh-32px)]">
      {role === 'coach' ? <CoachOrderDetail id={id} /> : <CustomerOrder id={id} />}
    </CompanionDialog>
  );
}
