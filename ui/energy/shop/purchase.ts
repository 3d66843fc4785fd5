import { clamp } from '../../kit/clamp.ts';
import type { ShopSpecOption } from './shop-item.ts';

const MOST_AT_ONCE = 99;

export const maxQuantityOf = ({ stock = -1 }: ShopSpecOption): number =>
  stock >= 0 ? clamp(stock, 1, MOST_AT_ONCE) : MOST_AT_ONCE;

export interface Purchase {
  option: ShopSpecOption;
  quantity: number;
  shopOpen: boolean;
  /** Absent while it loads. */
  balance?: number;
  running: boolean;
}

/** The reason why the item can't be bought now, as the buy button's label. */
export function purchaseObstacle({ option, quantity, shopOpen, balance, running }: Purchase): string | undefined {
  if (!shopOpen) return '兑换服务暂不可用';
  if (balance === undefined) return '加载中';
  if (running) return '兑换中';
  if (option.stock === 0) return '已售罄';
  if (quantity > maxQuantityOf(option)) return '库存不足';
  return option.pointsCost * quantity > balance ? '能量余额不足，请继续完成任务' : undefined;
}
