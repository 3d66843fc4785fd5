/*
 * Declares the operations that list, add and delete stickers, with query options and a key for the
 * list and mutation forms for both changes.
 */
import { del, get, mutationOf, optionsOf, post, queryKeyOf } from '../operation.ts';

interface Sticker {
  id: number;
  /** A storage key. */
  image_url: string;
  name: string;
}

export const getApiStickers = get<Sticker[]>()('/api/stickers');
export const getApiStickersOptions = optionsOf(getApiStickers);
export const getApiStickersQueryKey = queryKeyOf(getApiStickers);
/**
 * The body has no id; the answer is the full record, including it.
 */
export const postApiStickers = post<Sticker, Omit<Sticker, 'id'>>()('/api/stickers');
export const postApiStickersMutation = mutationOf(postApiStickers);
export const deleteApiStickersById = del()('/api/stickers/{id}');
export const deleteApiStickersByIdMutation = mutationOf(deleteApiStickersById);
