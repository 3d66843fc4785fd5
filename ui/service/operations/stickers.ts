import { del, get, mutationOf, optionsOf, post, queryKeyOf } from '../operation.ts';

export const getApiStickers = get()('/api/stickers');
export const getApiStickersOptions = optionsOf(getApiStickers);
export const getApiStickersQueryKey = queryKeyOf(getApiStickers);
export const postApiStickers = post<unknown, unknown>()('/api/stickers');
export const postApiStickersMutation = mutationOf(postApiStickers);
export const deleteApiStickersById = del()('/api/stickers/{id}');
export const deleteApiStickersByIdMutation = mutationOf(deleteApiStickersById);
