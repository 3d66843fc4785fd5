/** A booking of paid play, and the three minutes in which its companion may accept it. */
import { playSound } from '../preferences/sound.ts';
import { toast } from '../window/toast-store.ts';

/** As the service sends it; money in cents, times as ISO texts. */
export interface CompanionOrder {
  id: number;
  /** 1 waits for the companion's acceptance. */
  status: number;
  accept_deadline?: string;
}

const ACCEPTANCE = 180_000;

/** Milliseconds left to accept it; nothing for an order that doesn't wait for that. */
export function orderAcceptRemaining({ status, accept_deadline }: CompanionOrder, now: number): number | undefined {
  const deadline = Date.parse(accept_deadline ?? '');
  if (status !== 1 || Number.isNaN(deadline)) return undefined;
  return Math.min(ACCEPTANCE, Math.max(0, deadline - now));
}

/** `02:05`; a second that has begun counts. */
export function formatOrderAcceptRemaining(ms: number): string {
  const seconds = Math.max(0, Math.ceil(ms / 1000));
  return [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
}

const announced = new Set<number>();

/** Tells the companion of an order that waits, once, whoever sees it first. */
export function notifyPendingCompanionOrder(order: CompanionOrder): void {
  if (!orderAcceptRemaining(order, Date.now()) || announced.has(order.id)) return;
  announced.add(order.id);
  playSound('message-received');
  toast('info', '有新的陪玩订单待接单，请在 3 分钟内处理。', 6000);
}
