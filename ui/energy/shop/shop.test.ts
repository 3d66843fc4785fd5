/*
 * Pins down the shop's rules with small tables: how raw records are normalised, which kind an item
 * is, how filters and sorting combine, and what limits or blocks a purchase. Item cases pass
 * through `viewOf` first, so the filters and kind checks run on normalised items.
 */
import { describe, expect, test } from 'vitest';
import type { ShopItem } from '../../service/points/shop.ts';
import { maxQuantityOf, type Purchase, purchaseObstacle } from './purchase.ts';
import { filterShopItems, NO_FILTER, type ShopFilter } from './shop-filters.ts';
import { isAcceleratorItem, isAvatarFrameItem, normalizeShopItem, type ShopItemView } from './shop-item.ts';

/**
 * The default id comes first, so a case can override it. The cast hides the undefined result,
 * which holds only while the id is numeric.
 */
const viewOf = (item: ShopItem) => normalizeShopItem({ id: 1, ...item }) as ShopItemView;

describe('shop items', () => {
  test('an item needs only a numeric id', () => {
    expect(normalizeShopItem({ name: 'A' })).toBeUndefined();
    // `constructor` is a name plain objects inherit. A careless lookup in a label table would
    // return a function here instead of falling back to the code itself.
    expect(viewOf({ tag_code: 'constructor' })).toMatchObject({
      name: '未命名商品',
      price: 0,
      redeemed: 0,
      itemTypeCode: 'other',
      itemTypeName: '其他',
      tagLabel: 'constructor',
      specs: [{ id: 'default', label: '默认' }],
    });
  });

  test('variants fall back on the item for price and stock', () => {
    const specs = [
      { duration: 7, unit: '天', points_cost: 0 },
      { id: 0, duration: 7, stock: 0 },
      { id: 'x', points_cost: 9 },
    ];
    // A price of 0 falls back to the item's 50, while a stock of 0 is kept. A variant with no id,
    // or with id 0, gets one from its position and no `redeemSpecId`.
    expect(viewOf({ points_cost: 50, stock: 4, specs }).specs).toEqual([
      { id: 'spec-0', label: '7天', pointsCost: 50, duration: 7, unit: '天', stock: 4 },
      { id: 'spec-1', label: '7', pointsCost: 50, duration: 7, stock: 0 },
      { id: 'x', redeemSpecId: 'x', label: '默认', pointsCost: 9, stock: 4 },
    ]);
  });

  // The last row shows that the name outweighs the type: type 4 alone is an accelerator, but this
  // name makes it a frame.
  test.each<[ShopItem, boolean, boolean]>([
    [{ item_type: 1 }, true, false],
    [{ item_type: 4 }, false, true],
    [{ item_type: 14 }, false, false],
    [{ item_type_code: 'ACCELERATOR' }, false, true],
    [{ item_type: 4, name: '加速头像框' }, true, false],
  ])('the kind of %j', (item, frame, accelerator) => {
    expect([isAvatarFrameItem(viewOf(item)), isAcceleratorItem(viewOf(item))]).toEqual([frame, accelerator]);
  });

  // The prices sit on the range limits: 1000 still belongs to the lowest range and 1001 to the
  // next. Hat and Cap tie on price and sales, so sorting must keep their order.
  const items = [
    viewOf({ name: 'Cup', points_cost: 1001, redeemed_count: 5 }),
    viewOf({ name: 'Hat', points_cost: 1000, item_type_code: 'wear' }),
    viewOf({ name: 'Car', points_cost: 100_001, redeemed_count: 9 }),
    viewOf({ name: 'Cap', points_cost: 1000, item_type_code: 'wear' }),
  ];
  // The search ignores case and outer spaces: ' CA ' matches Car and Cap, and the category then
  // leaves Cap.
  test.each<[Partial<ShopFilter>, string]>([
    [{ range: '0-1k' }, 'Hat Cap'],
    [{ range: '1k-1w' }, 'Cup'],
    [{ range: '1w-10w' }, ''],
    [{ sort: 'price-desc' }, 'Car Cup Hat Cap'],
    [{ sort: 'sales-asc' }, 'Hat Cap Cup Car'],
    [{ search: ' CA ', category: 'wear' }, 'Cap'],
  ])('the filter %j shows "%s"', (filter, names) => {
    expect(
      filterShopItems(items, { ...NO_FILTER, ...filter })
        .map(({ name }) => name)
        .join(' '),
    ).toBe(names);
  });
});

describe('a purchase', () => {
  const option = (stock?: number) => ({ id: 1, label: 'A', pointsCost: 50, stock });

  test('the stock limits the quantity', () => {
    // Missing or negative stock sets no limit beyond the cap of 99. Zero still allows a quantity
    // of 1, as being sold out is reported by `purchaseObstacle`.
    expect([undefined, -1, 0, 5, 150].map(option).map(maxQuantityOf)).toEqual([99, 99, 1, 5, 99]);
  });

  // Several rows hold more than one obstacle, which fixes their order of precedence. The base
  // purchase costs 2 × 50 = 100, so a balance of 100 just suffices and 99 does not.
  test.each<[Partial<Purchase>, string | undefined]>([
    [{ shopOpen: false, balance: undefined }, '兑换服务暂不可用'],
    [{ balance: undefined, running: true }, '加载中'],
    [{ running: true, option: option(0) }, '兑换中'],
    [{ option: option(0) }, '已售罄'],
    [{ option: option(1), balance: 0 }, '库存不足'],
    [{ balance: 99 }, '能量余额不足，请继续完成任务'],
    [{}, undefined],
  ])('the first obstacle of %j is %s', (change, text) => {
    expect(
      purchaseObstacle({ option: option(), quantity: 2, shopOpen: true, balance: 100, running: false, ...change }),
    ).toBe(text);
  });
});
