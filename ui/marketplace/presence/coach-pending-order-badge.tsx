import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useNow } from '../../kit/hooks/use-now.ts';
import { recordsOf } from '../../kit/record.ts';
import { useRouter } from '../../kit/router.ts';
import { coachProfileQuery, companionGet } from '../../service/companion/companion.ts';
import {
  type CompanionOrder,
  formatOrderAcceptRemaining,
  notifyPendingCompanionOrder,
  orderAcceptRemaining,
} from '../../service/companion/companion-order.ts';
import { useUser } from '../../service/session/current-user.ts';

/** The orders that wait for a companion's acceptance, floating over the page. */
export function CoachPendingOrderBadge() {
  const { data: user } = useUser();
  const { data: profile } = useQuery({ ...coachProfileQuery, enabled: Boolean(user?.id) });
  const approved = profile?.status === 1 && profile.user_id === user?.id;
  const { data: orders } = useQuery({
    queryKey: ['companion-pending-orders', user?.id],
    queryFn: async ({ signal }) => {
      const page = await companionGet<{ list?: CompanionOrder[] }>(
        '/api/coach/orders?status=1&page=1&page_size=50',
        signal,
      );
      return recordsOf(page?.list);
    },
    enabled: approved,
    refetchInterval: 10_000,
    refetchIntervalInBackground: true,
    retry: false,
    meta: { silent: true },
  });
  useEffect(() => orders?.forEach(notifyPendingCompanionOrder), [orders]);

  return approved && orders?.length ? <PendingOrders orders={orders} /> : null;
}

function PendingOrders({ orders }: { orders: CompanionOrder[] }) {
  const router = useRouter();
  const now = useNow(1000);
  const waiting = orders
    .map((order) => ({ id: order.id, remaining: orderAcceptRemaining(order, now) ?? 0 }))
    .filter(({ remaining }) => remaining > 0)
    .sort((a, b) => a.remaining - b.remaining);
  const [next] = waiting;
  return (
    next && (
      <button
        type="button"
        data-corner-badge
        aria-label={`有 ${waiting.length} 个待接单订单，点击处理`}
        onClick={() => router.push(`/service-order?id=${next.id}&role=coach`)}
        className="absolute top-5.5 right-6 z-40 flex h-9 items-center gap-2 rounded-full bg-warning px-4 font-semibold text-window tabular-nums shadow-float transition hover:brightness-112"
      >
        待接单 {waiting.length} · {formatOrderAcceptRemaining(next.remaining)}
      </button>
    )
  );
}
