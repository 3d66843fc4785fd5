/*
 * Answers requests for the game list with world.games, without filtering.
 */
import { group } from '../api.ts';

export default group((api, world) => {
  api.open.get('/api/games', () => world.games);
});
