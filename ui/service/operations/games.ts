import type { Game } from '../game.ts';
import { get, optionsOf } from '../operation.ts';

export const getApiGames = get<Game[]>()('/api/games', { open: true });
export const getApiGamesOptions = optionsOf(getApiGames);
export const getApiGamesOfficial = get<Game[]>()('/api/games/official', { open: true });
export const getApiGamesByIdTags = get<string[]>()('/api/games/{id}/tags', { open: true });
export const getApiGamesByIdTagsOptions = optionsOf(getApiGamesByIdTags);
