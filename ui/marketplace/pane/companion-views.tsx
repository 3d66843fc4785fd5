import { memo, useState } from 'react';
import { onDemand } from '../../kit/on-demand.tsx';
import { isSameUser } from '../../service/companion/bounty-rules.ts';
import { createCompanionOrder } from '../../service/companion/order-requests.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { CompanionOrderStatusSelect } from '../orders/order-status.tsx';
import { CompanionDialog } from '../parts/companion-dialog.tsx';
import type { CompanionView } from './use-dialog-hub.ts';

export const CompanionDetails = onDemand(
  async () => (await import('../companions/companion-details.tsx')).CompanionDetails,
);
const CustomerOrderList = onDemand(async () => (await import('../orders/customer-order-list.tsx')).CustomerOrderList);
const Onboarding = onDemand(async () => (await import('../onboarding/onboarding.tsx')).Onboarding);
const CompanionWorkspace = onDemand(
  async () => (await import('../workspace/companion-workspace.tsx')).CompanionWorkspace,
);
const CompanionApplicationStatus = onDemand(
  async () => (await import('../workspace/companion-application-status.tsx')).CompanionApplicationStatus,
);

interface CompanionViewsProps {
  view: CompanionView;
  viewerId: string | undefined;
  onManage: () => void;
  onClose: () => void;
}

/** The dialog of the companions' pane. Memoised, so that the list's polls don't re-render it. */
export const CompanionViews = memo(({ view, viewerId, onManage, onClose }: CompanionViewsProps) => {
  switch (view.type) {
    case 'my-orders':
      return <MyOrders onClose={onClose} />;
    case 'join': {
      // Refetch on every close: an application may have been submitted.
      const close = () => {
        void refreshQueries(['coach-profile']);
        onClose();
      };
      return (
        <CompanionDialog title="陪玩入驻" variant="join" onClose={close}>
          <Onboarding onClose={close} />
        </CompanionDialog>
      );
    }
    case 'dashboard':
      return (
        <CompanionDialog title="陪玩后台" variant="dashboard" onClose={onClose}>
          <CompanionWorkspace onClose={onClose} />
        </CompanionDialog>
      );
    case 'application':
      return (
        <CompanionDialog title="入驻进度" variant="dashboard" onClose={onClose}>
          <CompanionApplicationStatus profile={view.profile} onClose={onClose} />
        </CompanionDialog>
      );
    case 'person': {
      const { person, ordering, selection } = view;
      return (
        <CompanionDialog title={ordering ? '预约服务' : '战友详情'} profile onClose={onClose}>
          <CompanionDetails
            key={`${person.id}:${ordering}`}
            person={person}
            chatUserId={person.userId}
            initialSelection={selection}
            isOwner={isSameUser(viewerId, person.userId)}
            onManage={onManage}
            onSubmit={(...booking) => createCompanionOrder(person, ...booking)}
          />
        </CompanionDialog>
      );
    }
  }
});

function MyOrders({ onClose }: { onClose: () => void }) {
  const [status, setStatus] = useState('');
  return (
    <CompanionDialog
      title="我的订单"
      variant="orders"
      onClose={onClose}
      headerContent={<CompanionOrderStatusSelect value={status} onChange={setStatus} />}
    >
      <CustomerOrderList status={status} onClose={onClose} />
    </CompanionDialog>
  );
}
