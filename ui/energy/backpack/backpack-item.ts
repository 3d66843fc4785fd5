/*
 * Derives what the backpack shows from a raw item: its tab, whether it passes the filters, its
 * picture, its second line and its expiry. One label helper serves both the tab and the second
 * line, so an item without variant details falls back to its type.
 */
import { numericDate } from '../../kit/display/time-text.ts';
import { textOf } from '../../kit/record.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import type { BackpackItem } from '../../service/points/backpack.ts';
import { ALL_CATEGORIES, type CategoryTab } from '../category-tabs.ts';

const backpackItemTypeLabel = (item: BackpackItem) => item.item_type_name || item.item_type_code || '其他';

/**
 * The code is preferred as the value because names may differ within one code: 头像框 and 旧头像框 share
 * the tab avatar_frame. Without a code the label doubles as the value.
 */
export function categoryOf(item: BackpackItem): CategoryTab {
  const label = backpackItemTypeLabel(item);
  return { value: item.item_type_code || label, label };
}

/**
 * Searches the raw fields, so the fallback label 其他 finds nothing by itself. An empty search
 * matches every text.
 */
export function filterBackpack(items: readonly BackpackItem[], category: string, search: string): BackpackItem[] {
  const wanted = search.trim().toLowerCase();
  const matches = (text?: string) => textOf(text).toLowerCase().includes(wanted);
  return items
    .filter((item) => category === ALL_CATEGORIES || category === categoryOf(item).value)
    .filter((item) => [item.item_name, item.item_type_name, item.item_type_code, item.spec_label].some(matches));
}

export const pictureOf = ({ image_url }: BackpackItem) => (image_url?.startsWith('/') ? image_url : cdnUrl(image_url));

export function subLineOf(item: BackpackItem): string {
  const { spec_label, stack_batch_count: batches = 1 } = item;
  return [spec_label, batches > 1 && `${batches}批`].filter(Boolean).join(' ') || backpackItemTypeLabel(item);
}

export function formatBackpackExpiry(expireAt?: string | null): string {
  if (!expireAt) return '永久';
  const date = new Date(expireAt);
  // Text that is no date, such as 赛季末, is shown unchanged.
  if (Number.isNaN(date.getTime())) return expireAt;
  return numericDate(date);
}
