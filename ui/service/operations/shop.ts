/*
 * Declares the operations for the shop's items, feed, orders and redemption, and for what the user
 * owns and equips. The item list has infinite-query options and a key, and redeeming has a
 * mutation form, all derived from the plain operations.
 */
import { get, infiniteOptionsOf, mutationOf, post, queryKeyOf } from '../operation.ts';
import type { BackpackItem } from '../points/backpack.ts';
import type { ShopFeedEntry, ShopItem, ShopOrder } from '../points/shop.ts';

/**
 * Shared by the feed and the item list; both fields are optional, so a call may leave out the
 * page.
 */
type Paging = { page?: number; page_size?: number };

export const getApiShopBackpack = get<BackpackItem[] | null>()('/api/shop/backpack');
export const getApiShopEntitlements = get()('/api/shop/entitlements');
export const postApiShopEntitlementsByIdEquip = post()('/api/shop/entitlements/{id}/equip');
export const postApiShopEntitlementsByIdUnequip = post()('/api/shop/entitlements/{id}/unequip');
export const getApiShopFeed = get<ShopFeedEntry[] | null, Paging>()('/api/shop/feed', { open: true });
/**
 * The list may be null rather than empty, so code that joins pages must allow for a page without
 * an array.
 */
export const getApiShopItems = get<ShopItem[] | null, Paging>()('/api/shop/items');
export const getApiShopItemsInfiniteOptions = infiniteOptionsOf(getApiShopItems);
export const getApiShopItemsQueryKey = queryKeyOf(getApiShopItems);
export const getApiShopOrders = get()('/api/shop/orders');
export const getApiShopOrdersQueryKey = queryKeyOf(getApiShopOrders);
export const postApiShopRedeem = post<unknown, ShopOrder>()('/api/shop/redeem');
export const postApiShopRedeemMutation = mutationOf(postApiShopRedeem);
