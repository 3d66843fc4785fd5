/*
 * Defines the shop's filter menus and applies the chosen filter to a list of items. The menus are
 * the source of the types: `ShopFilter` takes its range and sort ids from them, and the two lookup
 * tables need an entry for each id, so a new option without a rule fails to compile.
 */
import { ALL_CATEGORIES } from '../category-tabs.ts';
import type { ShopItemView } from './shop-item.ts';

/**
 * The order matters, as `ShopFilter` reads the range from place 0 and the sort from place 1. Each
 * `id` is also a key of `ShopFilter`.
 */
export const SHOP_FILTERS = [
  {
    id: 'range',
    label: '兑换区间',
    options: [
      { id: 'default', label: '默认' },
      { id: '0-1k', label: '0-1K' },
      { id: '1k-1w', label: '1K-1W' },
      { id: '1w-10w', label: '1W-10W' },
    ],
  },
  {
    id: 'sort',
    label: '排序',
    options: [
      { id: 'default', label: '默认' },
      { id: 'price-asc', label: '数额从低到高' },
      { id: 'price-desc', label: '数额从高到低' },
      { id: 'sales-asc', label: '销量从低到高' },
      { id: 'sales-desc', label: '销量从高到低' },
    ],
  },
] as const;

export interface ShopFilter {
  category: string;
  search: string;
  range: (typeof SHOP_FILTERS)[0]['options'][number]['id'];
  sort: (typeof SHOP_FILTERS)[1]['options'][number]['id'];
}

export const NO_FILTER: ShopFilter = { category: ALL_CATEGORIES, search: '', range: 'default', sort: 'default' };

/**
 * Borders belong to the lower range: 1000 is in the first, 1001 in the second. A price above
 * 100,000 appears only under `default`.
 */
const RANGES: Record<ShopFilter['range'], (price: number) => boolean> = {
  default: () => true,
  '0-1k': (price) => price >= 0 && price <= 1000,
  '1k-1w': (price) => price > 1000 && price <= 10_000,
  '1w-10w': (price) => price > 10_000 && price <= 100_000,
};

/**
 * Sorting is ascending, so a negated value puts the largest first.
 */
const RANKS: Record<ShopFilter['sort'], (item: ShopItemView) => number> = {
  default: () => 0,
  'price-asc': (item) => item.price,
  'price-desc': (item) => -item.price,
  'sales-asc': (item) => item.redeemed,
  'sales-desc': (item) => -item.redeemed,
};

export function filterShopItems<Item extends ShopItemView>(
  items: readonly Item[],
  { category, search, range, sort }: ShopFilter,
): Item[] {
  // An empty search matches each name.
  const wanted = search.trim().toLowerCase();
  // `filter` creates a new array, so the sort leaves the given list untouched. Equal ranks keep
  // their order, which makes `default` the original order.
  return items
    .filter((item) => category === ALL_CATEGORIES || category === item.itemTypeCode)
    .filter((item) => item.name.toLowerCase().includes(wanted) && RANGES[range](item.price))
    .sort((a, b) => RANKS[sort](a) - RANKS[sort](b));
}
