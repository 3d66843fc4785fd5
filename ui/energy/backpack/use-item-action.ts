/*
 * Sends the equip or unequip request for a backpack item and reports its progress. A card calls
 * act and asks isPending about its own item, while the panel shows error. After a success the list
 * is refetched, which gives the card its new state.
 */
import { useMutation } from '@tanstack/react-query';
import { useState } from 'react';
import { answerOf } from '../../service/client.ts';
import { postApiShopEntitlementsByIdEquip, postApiShopEntitlementsByIdUnequip } from '../../service/operations/shop.ts';
import { invalidateUserAvatarFrame } from '../../service/people/avatar-frames.ts';
import { type BackpackItem, backpackQuery } from '../../service/points/backpack.ts';
import { refreshQueries } from '../../service/query-client.ts';
import { isRunningFor } from '../is-running-for.ts';

const ACTION_KEY = ['backpack-action'];

/** Equips or unequips an item. Only the item of the latest action counts as pending. */
export function useItemAction(userId: number | undefined) {
  const [error, setError] = useState('');
  const { mutate, isPending, variables } = useMutation({
    mutationKey: ACTION_KEY,
    async mutationFn({ id, equipped_at }: BackpackItem) {
      // The item as it was when clicked decides the direction.
      const send = equipped_at ? postApiShopEntitlementsByIdUnequip : postApiShopEntitlementsByIdEquip;
      // An item without an id sends nothing but still counts as a success, so the list is
      // refetched.
      if (id !== undefined) await answerOf(send({ path: { id } }));
    },
    onSuccess(_answer, item) {
      if (item.item_type_code === 'avatar_frame' && userId !== undefined) invalidateUserAvatarFrame(userId);
      // Stay pending until the list is refetched, or the card would offer the same action again.
      return refreshQueries(backpackQuery.queryKey);
    },
    onError: () => setError('操作失败，请稍后重试'),
  });
  return {
    error,
    // Items without an id are compared by reference, or all of them would match each other.
    isPending: (item: BackpackItem) =>
      isPending && (item.id === undefined ? item === variables : item.id === variables.id),
    act(item: BackpackItem) {
      // isPending is not enough here: once item 2 is clicked, it no longer covers a request for
      // item 1 that is still running.
      if (isRunningFor(ACTION_KEY, item.id)) return;
      setError('');
      mutate(item);
    },
  };
}
