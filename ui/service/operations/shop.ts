import { get, infiniteOptionsOf, mutationOf, post, queryKeyOf } from '../operation.ts';
import type { BackpackItem } from '../points/backpack.ts';

export const getApiShopBackpack = get<BackpackItem[] | null>()('/api/shop/backpack');
export const getApiShopEntitlements = get()('/api/shop/entitlements');
export const postApiShopEntitlementsByIdEquip = post()('/api/shop/entitlements/{id}/equip');
export const postApiShopEntitlementsByIdUnequip = post()('/api/shop/entitlements/{id}/unequip');
export const getApiShopFeed = get()('/api/shop/feed', { open: true });
export const getApiShopItems = get()('/api/shop/items');
export const getApiShopItemsInfiniteOptions = infiniteOptionsOf(getApiShopItems);
export const getApiShopItemsQueryKey = queryKeyOf(getApiShopItems);
export const getApiShopOrders = get()('/api/shop/orders');
export const getApiShopOrdersQueryKey = queryKeyOf(getApiShopOrders);
export const postApiShopRedeem = post<unknown, unknown>()('/api/shop/redeem');
export const postApiShopRedeemMutation = mutationOf(postApiShopRedeem);
