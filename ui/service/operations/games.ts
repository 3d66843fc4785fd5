import { get, optionsOf } from '../operation.ts';

export const getApiGames = get()('/api/games', { open: true });
export const getApiGamesOptions = optionsOf(getApiGames);
export const getApiGamesOfficial = get<unknown[]>()('/api/games/official', { open: true });
export const getApiGamesByIdTags = get()('/api/games/{id}/tags', { open: true });
export const getApiGamesByIdTagsOptions = optionsOf(getApiGamesByIdTags);
