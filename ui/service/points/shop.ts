/** The exchange shop's records, as the service sends them. */

export interface ShopItemSpec {
  /** Sent back unchanged with a purchase. */
  id?: number | string;
  label?: string;
  /** How long one unit lasts, counted in `unit`. */
  duration?: number;
  unit?: string;
  points_cost?: number;
  stock?: number;
}

export interface ShopItem {
  id?: number;
  name?: string;
  /** HTML. */
  description?: string;
  image_url?: string;
  item_type_code?: string;
  /** The fallback for an empty `item_type_code`. */
  item_type?: number | string;
  item_type_name?: string;
  tag_code?: string;
  points_cost?: number;
  /** Unlimited when absent. */
  stock?: number;
  redeemed_count?: number;
  specs?: ShopItemSpec[];
}

export interface ShopOrder {
  item_id: number;
  quantity: number;
  spec_id?: number | string;
}

/** A user's recent purchase. */
export interface ShopFeedEntry {
  id?: number;
  user_id?: number;
  nickname?: string;
  avatar?: string;
  item_name?: string;
  image_url?: string;
}
