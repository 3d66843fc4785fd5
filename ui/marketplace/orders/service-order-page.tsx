import { MessageLine } from '../../kit/display/message-line.tsx';
import { useDocumentTitle } from '../../kit/hooks/use-document-title.ts';
import { positiveId } from '../../kit/positive-id.ts';
import { useRoute } from '../../kit/router.ts';
import { BackToMarketplace } from '../parts/back-to-marketplace.tsx';
import { CoachOrderDetail } from './coach-order-detail.tsx';
import { CustomerOrder } from './customer-order.tsx';

export default function ServiceOrderPage() {
  useDocumentTitle('ZOVO - 订单详情');
  const { values } = useRoute();
  const id = positiveId(values.id);
  const Detail = values.role === 'coach' ? CoachOrderDetail : CustomerOrder;
  return (
    <div className="h-full overflow-y-auto px-7 py-5">
      <div className="mx-auto max-w-190">
        <BackToMarketplace className="mb-4 -ml-4.5" />
        {id ? <Detail key={id} id={id} /> : <MessageLine>订单链接无效</MessageLine>}
      </div>
    </div>
  );
}
