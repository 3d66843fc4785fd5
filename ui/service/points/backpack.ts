import { queryOptions } from '@tanstack/react-query';
import { recordsOf } from '../../kit/record.ts';
import { answerOf } from '../client.ts';
import { getApiShopBackpack } from '../operations/shop.ts';

/** An item that the user owns. */
export interface BackpackItem {
  id?: number;
  item_name?: string;
  /** Such as "avatar_frame" and "screen_share_time". */
  item_type_code?: string;
  item_type_name?: string;
  /** A path of the application, an object key or a web address. */
  image_url?: string;
  spec_label?: string;
  /** 1 is active. */
  status?: number;
  /** Permanent when empty. */
  expire_at?: string | null;
  /** In use when not empty. */
  equipped_at?: string | null;
  is_equippable?: boolean;
  stack_count?: number;
  stack_batch_count?: number;
}

export const backpackQuery = queryOptions({
  queryKey: ['shop-backpack'],
  queryFn: async ({ signal }): Promise<BackpackItem[]> => recordsOf(await answerOf(getApiShopBackpack({ signal }))),
  staleTime: 30_000,
});
