import { CompanionDialog } from '../parts/companion-dialog.tsx';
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
  return (
    <CompanionDialog title="订单详情" variant="order" onClose={onClose}>
      {role === 'coach' ? <CoachOrderDetail id={id} /> : <CustomerOrder id={id} />}
    </CompanionDialog>
  );
}
