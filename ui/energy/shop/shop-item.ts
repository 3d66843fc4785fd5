/*
 * Converts shop items from the service into the complete form that the cards, filters and purchase
 * panel use, and recognises two special kinds of item. `normalizeShopItem` fills gaps with
 * defaults and passes each variant through `optionOf`, so later code can rely on a name, a price
 * and at least one variant.
 */
import { asNumber, recordsOf, textOf } from '../../kit/record.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import type { ShopItem, ShopItemSpec } from '../../service/points/shop.ts';
import { ITEM_PLACEHOLDER } from '../images.ts';

export interface ShopSpecOption {
  /**
   * Identifies the variant in the list; it is made up from its place if the service gives none.
   */
  id: string | number;
  label: string;
  pointsCost: number;
  /** The id sent in a purchase; undefined for a variant without an id. */
  redeemSpecId?: string | number;
  duration?: number;
  unit?: string;
  /**
   * 0 means sold out; a missing value means no known limit.
   */
  stock?: number;
}

export interface ShopItemView {
  id: number;
  name: string;
  description?: string;
  /** Price, duration and unit are those of the first variant. */
  price: number;
  duration?: number;
  unit?: string;
  redeemed: number;
  image: string;
  itemTypeCode: string;
  itemTypeName: string;
  tagCode: string;
  tagLabel: string;
  stock?: number;
  specs: [ShopSpecOption, ...ShopSpecOption[]];
}

const SHOP_TAG_LABELS = new Map([
  ['featured', '精选'],
  ['new', '新品'],
  ['hot', '热门'],
]);

export function normalizeShopItem(item: ShopItem): ShopItemView | undefined {
  const { id, description, stock } = item;
  // An item without a numeric id couldn't be ordered, so it is rejected.
  if (typeof id !== 'number') return undefined;
  // Serves as the only variant of an item without specs, and as the source of missing values for
  // the others.
  const plain: ShopSpecOption = { id: 'default', label: '默认', pointsCost: asNumber(item.points_cost) ?? 0, stock };
  const [first = plain, ...others] = recordsOf(item.specs).map((spec, place) => optionOf(spec, place, plain));
  const tagCode = textOf(item.tag_code);
  return {
    id,
    name: textOf(item.name) || '未命名商品',
    description,
    price: first.pointsCost,
    duration: first.duration,
    unit: first.unit,
    redeemed: asNumber(item.redeemed_count) ?? 0,
    image: cdnUrl(item.image_url) || ITEM_PLACEHOLDER,
    itemTypeCode: textOf(item.item_type_code) || textOf(item.item_type) || 'other',
    itemTypeName: textOf(item.item_type_name) || '其他',
    tagCode,
    tagLabel: SHOP_TAG_LABELS.get(tagCode) ?? tagCode,
    stock,
    specs: [first, ...others],
  };
}

/**
 * A label is built from the duration if needed: 30 and `天` give `30天`. A cost of 0 or less falls
 * back to the item's own, while a stock of 0 is kept.
 */
function optionOf(spec: ShopItemSpec, place: number, plain: ShopSpecOption): ShopSpecOption {
  const { id, label, duration, unit, points_cost = 0, stock = plain.stock } = spec;
  return {
    id: id || `spec-${place}`,
    label: label || (typeof duration === 'number' ? `${duration}${unit ?? ''}` : plain.label),
    pointsCost: points_cost > 0 ? points_cost : plain.pointsCost,
    redeemSpecId: id || undefined,
    duration,
    unit,
    stock,
  };
}

/**
 * One match is enough: the exact code, the pattern in the code, or the word in the type's or
 * item's name.
 */
const isOfKind = (number: string, codes: RegExp, word: string) => (item: ShopItemView) =>
  item.itemTypeCode === number || codes.test(item.itemTypeCode) || `${item.itemTypeName} ${item.name}`.includes(word);

export const isAvatarFrameItem = isOfKind('1', /avatar|frame/i, '头像框');
const namesAcceleration = isOfKind('4', /acceler/i, '加速');
/**
 * An item that matches both kinds, such as one named `加速头像框`, counts as an avatar frame.
 */
export const isAcceleratorItem = (item: ShopItemView) => namesAcceleration(item) && !isAvatarFrameItem(item);

/**
 * 300 for 30 gives `300/30`, to which callers add the unit; without a duration it is just `300`.
 */
export const priceText = (price: number, duration = 0) => (duration > 0 ? `${price}/${duration}` : `${price}`);
