/*
 * Loads the shop's items page by page and sends purchases. The pages are flattened and normalised
 * into one list for display. A purchase goes through `sendOnce`, and both its success path and its
 * `refresh` option use the same refresh of energy, items, orders, backpack and accelerator time.
 * Purchases share one mutation key, so a component can tell that one is running even if another
 * component started it.
 */
import { type InfiniteData, useInfiniteQuery, useIsMutating, useMutation } from '@tanstack/react-query';
import { useIsOpen } from '../../kit/layers/opening.tsx';
import { listOf, recordsOf } from '../../kit/record.ts';
import type { ApiEnvelope } from '../../service/client.ts';
import { getApiAcceleratorRemainQueryKey } from '../../service/operations/accelerator.ts';
import {
  getApiShopItemsInfiniteOptions,
  getApiShopItemsQueryKey,
  getApiShopOrdersQueryKey,
  postApiShopRedeemMutation,
} from '../../service/operations/shop.ts';
import { backpackQuery } from '../../service/points/backpack.ts';
import { refreshEnergy } from '../../service/points/energy.ts';
import type { ShopItem, ShopOrder } from '../../service/points/shop.ts';
import { queryClient, refreshQueries } from '../../service/query-client.ts';
import { sendOnce, toastFailure, UnclearOutcome, useFailureText } from '../../service/send-once.ts';
import { toast } from '../../service/window/toast-store.ts';
import { normalizeShopItem } from './shop-item.ts';

const PAGE_SIZE = 10;
/**
 * `useMutation`, `useIsMutating` and `queryClient.isMutating` must all use this same key, or a
 * running purchase goes unseen by the others.
 */
const PURCHASE = { mutationKey: ['shop-purchase'] };
const redeem = postApiShopRedeemMutation().mutationFn;

/** An item may appear on two pages, so its index is part of its key. */
const itemsOf = ({ pages }: InfiniteData<ApiEnvelope<ShopItem[] | null>>) =>
  pages
    .flatMap((page) => recordsOf(page?.data))
    .flatMap((item) => normalizeShopItem(item) ?? [])
    .map((item, place) => ({ ...item, key: `${item.id}-${place}` }));

export function useShopItems() {
  return useInfiniteQuery({
    ...getApiShopItemsInfiniteOptions({ query: { page_size: PAGE_SIZE } }),
    initialPageParam: 1,
    // A full page may have a successor, so with two full pages loaded the next one is 2 + 1 = 3.
    // The count uses the raw response, because items dropped by `normalizeShopItem` would make a
    // full page look like the last.
    getNextPageParam: (last, pages) => (listOf(last?.data).length >= PAGE_SIZE ? pages.length + 1 : undefined),
    select: itemsOf,
  });
}

const refreshPurchases = () =>
  Promise.all([
    refreshEnergy(),
    refreshQueries(
      getApiShopItemsQueryKey(),
      getApiShopOrdersQueryKey(),
      backpackQuery.queryKey,
      getApiAcceleratorRemainQueryKey(),
    ),
  ]);

/** One purchase at a time in this window: `running` outlives the dialog that started it. */
export function usePurchase() {
  // A getter rather than a value: `onError` asks at the moment of failure, when the dialog may
  // have closed.
  const isShown = useIsOpen(true);
  const { mutate, error } = useMutation({
    ...PURCHASE,
    meta: { silent: true },
    mutationFn: (body: ShopOrder) =>
      sendOnce({
        send: () => redeem({ body }),
        refresh: refreshPurchases,
        unclear: '未能确认兑换结果，能量可能已扣除，请先查看“能量明细”和“我的背包”',
      }),
    async onSuccess() {
      // The mutation stays pending until this promise settles, so `running` holds until the
      // refresh is over and the toast comes after it.
      await refreshPurchases();
      toast('success', '兑换成功');
    },
    onError(failure) {
      // While the caller is shown, `doubt` already carries the unclear outcome, and a toast would
      // say it twice.
      if (!(failure instanceof UnclearOutcome && isShown())) toastFailure(failure);
    },
  });
  return {
    /** The latest purchase may have gone through. */
    doubt: useFailureText(error instanceof UnclearOutcome && error),
    running: useIsMutating(PURCHASE) > 0,
    /** `onBought` is called only while the caller is still mounted. */
    buy(body: ShopOrder, onBought: () => void) {
      // Asks the mutation cache and not `running`, which dates from the last render: two presses
      // before the next render would both pass.
      if (queryClient.isMutating(PURCHASE) === 0) mutate(body, { onSuccess: () => onBought() });
    },
  };
}
