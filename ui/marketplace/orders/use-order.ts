import { useQuery } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import type { CompanionOrder } from '../../service/companion/companion-order.ts';
import { type OrderRole, orderQuery } from './order-queries.ts';

/**
 * Polls an order. The cache drops it while its page is hidden, so the hook keeps the last value: on return, a paid
 * order doesn't fall back to its cashier and the forms below it keep their text.
 */
export function useOrder(id: number, role: OrderRole, initialOrder?: CompanionOrder) {
  const last = useRef(initialOrder);
  const query = useQuery({
    ...orderQuery(id, role),
    initialData: () => (last.current?.id === id ? last.current : undefined),
  });
  useEffect(() => {
    last.current = query.data;
  }, [query.data]);
  return query;
}
