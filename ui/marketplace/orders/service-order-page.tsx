import { useState } from 'react';
import { MessageLine } from '../../kit/display/message-line.tsx';
import { useDocumentTitle } from '../../kit/hooks/use-document-title.ts';
import { positiveId } from '../../kit/positive-id.ts';
import { useRoute, useRouter } from '../../kit/router.ts';
import type { CompanionOrder } from '../../service/companion/companion-order.ts';
import { BackToMarketplace } from '../parts/back-to-marketplace.tsx';
import { CoachOrderDetail } from './coach-order-detail.tsx';
import { CustomerOrder } from './customer-order.tsx';

export default function ServiceOrderPage() {
  useDocumentTitle('ZOVO - 订单详情');
  const { values, address } = useRoute();
  const router = useRouter();
  const id = positiveId(values.id);
  const [repeat, setRepeat] = useState<CompanionOrder>();
  const showRepeat = (order: CompanionOrder) => {
    // The answer may come after the user has left.
    if (router.get().address !== address) return;
    setRepeat(order);
    void router.replace(`/service-order?id=${order.id}`);
  };
  return (
    <div className="h-full overflow-y-auto px-7 py-5 [scrollbar-gutter:stable]">
      <div className="mx-auto max-w-190">
        <BackToMarketplace className="mb-4 -ml-4.5" />
        {!id && <MessageLine>订单链接无效</MessageLine>}
        {id && values.role === 'coach' && <CoachOrderDetail key={id} id={id} />}
        {id && values.role !== 'coach' && (
          <CustomerOrder key={id} id={id} initialOrder={repeat} onRepeated={showRepeat} />
        )}
      </div>
    </div>
  );
}
