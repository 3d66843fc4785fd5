/**
 * The requests that move an order on. Their state is kept outside the screens: while one runs, a reopened dialog or tab
 * must not offer it again, and its failure must still be shown.
 */
import { useEffect } from 'react';
import { withTimeOut } from '../../kit/flow.ts';
import { createStore, useStore } from '../../kit/store.ts';
import { companionPost } from '../../service/companion/companion.ts';
import {
  type CompanionOrder,
  isOrderCancelled,
  orderCancelReasonLabel,
} from '../../service/companion/companion-order.ts';
import { READ_WITHIN_MS } from '../../service/fetch-in-time.ts';
import { queryClient } from '../../service/query-client.ts';
import { isRefusal, sendOnce, toastFailure, useFailureText } from '../../service/send-once.ts';
import type { Action } from '../parts/action.tsx';
import { type OrderRole, orderQuery } from './order-queries.ts';

interface OrderActions {
  /** The running action's name, by order id. */
  running: ReadonlyMap<number, string>;
  /** The latest failure. It stands for as long as the order keeps this status, if that is known. */
  failed?: { id: number; status?: number; failure: unknown };
}

const orderActions = createStore<OrderActions>({ running: new Map() });
let screens = 0;

export interface OrderStep {
  /** Below the order's own path: `accept`. */
  path: string;
  body?: unknown;
  /** Whether the order shows the result. */
  isDone: (order: CompanionOrder) => boolean;
  /** What may have happened when the answer is lost: `订单可能已取消`. */
  doubt: string;
}

export async function sendOrderStep({ id, status }: CompanionOrder, role: OrderRole, step: OrderStep): Promise<void> {
  let doubtful = false;
  await sendOnce({
    send: () => companionPost<CompanionOrder>(`/api/orders/${id}/${step.path}`, step.body),
    record: orderQuery(id, role),
    // An order that has moved on in another way resolves the doubt, too.
    isDone: (order) => step.isDone(order) || (doubtful && order.status !== status),
    unclear: `未能确认结果，${step.doubt}，请先查看订单状态`,
  }).finally(() => {
    doubtful = true;
  });
}

/** Does nothing while another action of that order runs. */
export async function runOrderAction(id: number, role: OrderRole, name: string, work: () => unknown): Promise<void> {
  if (orderActions.get().running.has(id)) return;
  orderActions.set(({ running }) => ({ running: new Map(running).set(id, name) }));
  let failed: OrderActions['failed'];
  try {
    await work();
  } catch (failure) {
    // A refused step no longer applies: show its message beside the status that explains it.
    failed = { id, failure, status: isRefusal(failure) ? await statusNow(id, role) : undefined };
    if (screens === 0) toastFailure(failure);
  }
  orderActions.set((state) => {
    const running = new Map(state.running);
    running.delete(id);
    return { running, failed: failed ?? state.failed };
  });
}

async function statusNow(id: number, role: OrderRole): Promise<number | undefined> {
  const read = () => queryClient.query({ ...orderQuery(id, role), staleTime: 0 });
  return withTimeOut(READ_WITHIN_MS, read).then(
    ({ status }) => status,
    () => undefined,
  );
}

export async function cancelCompanionOrder(order: CompanionOrder, reason: string, note: string): Promise<void> {
  if (!orderCancelReasonLabel(reason)) throw new Error('请选择取消原因');
  if ([...note.trim()].length > 200) throw new Error('原因说明最多200字');
  await sendOrderStep(order, 'user', {
    path: 'cancel',
    body: { reason, note: reason === 'other' ? note.trim() : '' },
    isDone: isOrderCancelled,
    doubt: '订单可能已取消',
  });
}

/** The name of the order's running action. */
export const useRunningAction = (id: number): string | undefined =>
  useStore(orderActions, ({ running }) => running.get(id));

/**
 * The text of the latest failure: that of the order `onlyId`, or of any order. It disappears when the order moves on.
 */
export function useOrderFailure(shown: readonly CompanionOrder[], onlyId?: number): string {
  const failed = useStore(orderActions, (state) => state.failed);
  const { status } = shown.find(({ id }) => id === failed?.id) ?? {};
  const isOther = onlyId !== undefined && failed?.id !== onlyId;
  const isPast = status !== undefined && failed?.status !== undefined && status !== failed.status;
  useEffect(() => {
    screens += 1;
    return () => {
      screens -= 1;
      if (screens === 0) setFailed();
    };
  }, []);
  return useFailureText(isOther || isPast ? undefined : failed?.failure);
}

const setFailed = (failed?: OrderActions['failed']) => orderActions.set(({ running }) => ({ running, failed }));

/** The actions of one order, for the buttons of its detail. */
export function useOrderAction(order: CompanionOrder, role: OrderRole): Action {
  const { id } = order;
  const running = useRunningAction(id);
  const setFailure = (failure: unknown) => setFailed(failure ? { id, failure } : undefined);
  return {
    run: (work, name = '') => void runOrderAction(id, role, name, work),
    busy: running !== undefined,
    running,
    error: useOrderFailure([order], id),
    setError: (text) => setFailure(text && new Error(text)),
    setFailure,
  };
}
