// Every group of operations of the service; each module adds its own paths.
import type { Group } from './api.ts';
import games from './groups/games.ts';

export const groups: Group[] = [games];
