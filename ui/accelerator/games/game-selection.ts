/** The screen's games, with the selected one and its regions. */
import type { InstalledGame } from '../../../bridge/payloads.ts';
import { Turns } from '../../kit/flow.ts';
import { asNumber, asText, textOf } from '../../kit/record.ts';
import { createStore } from '../../kit/store.ts';
import type { AcceleratorServer } from '../../service/accelerator.ts';
import type { AcceleratorService } from '../accelerator-service.ts';
import { type AcceleratorGame, listGames } from './games.ts';
import { putFirstInRecentOrder, readRecentGameOrder, sortByRecentOrder } from './recent-game-order.ts';

interface GameSelectionState {
  list: 'loading' | 'loaded' | 'failed';
  games: AcceleratorGame[];
  game?: AcceleratorGame;
  regions: AcceleratorServer[];
  region?: AcceleratorServer;
  /** Counts how often a game was moved to the front; the row then scrolls to its start. */
  moves: number;
}

export type GameSelection = ReturnType<typeof createGameSelection>;

export function createGameSelection(
  service: Pick<AcceleratorService, 'games' | 'servers'>,
  installedGames: () => Promise<InstalledGame[]>,
) {
  const store = createStore<GameSelectionState>({ list: 'loading', games: [], regions: [], moves: 0 });
  const set = (changes: Partial<GameSelectionState>) => store.set((state) => ({ ...state, ...changes }));
  const reorder = (games: AcceleratorGame[]) => set({ games, moves: store.get().moves + 1 });
  // Separate, so that reloading the list doesn't make a pending region request stale, or the other
  // way round.
  const [gameLoads, regionLoads] = [new Turns(), new Turns()];
  let recentOrder: number[] = [];

  async function loadAcceleratorServers(game: AcceleratorGame): Promise<AcceleratorServer[]> {
    // Without a usable id there is nothing to ask the service for, so the game simply has no
    // regions.
    if (!game.game_id) return [];
    try {
      // Gives each region a fixed shape: an id that can't be read as a number becomes 0, and a
      // missing game name is taken from the game.
      return (await service.servers(game.game_id)).map((region) => ({
        id: asNumber(region.id) ?? 0,
        game_name: asText(region.game_name) ?? game.name,
        game_en: textOf(region.game_en),
        server_name: textOf(region.server_name),
      }));
    } catch (error) {
      console.error('[AcceleratorPanel] 加载区服失败:', error);
      return [];
    }
  }

  /** Selects the game and its region with the given id, or else its first region. */
  async function selectGame(game: AcceleratorGame, regionId?: number): Promise<void> {
    const turn = regionLoads.next();
    // Clears the regions before the request. Otherwise the previous game's region would stay
    // selected beside the new game until the response arrived.
    set({ game, regions: [], region: undefined });
    const regions = await loadAcceleratorServers(game);
    // If another game was selected in the meantime, this response is dropped, or a slow answer
    // could put the first game's regions under the second. With regions 3 and 7, a `regionId` of 7
    // selects 7, while 9 or none selects 3. An empty list leaves the region undefined.
    if (!turn.stale) set({ regions, region: regions.find(({ id }) => id === regionId) ?? regions[0] });
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    selectGame,
    selectRegion: (region: AcceleratorServer) => set({ region }),
    // Compares by identity, so `game` must be the object held in `games`; a copy would leave the
    // game in the row twice.
    moveToFront: (game: AcceleratorGame) => reorder([game, ...store.get().games.filter((other) => other !== game)]),

    async loadAcceleratorGames(): Promise<void> {
      const turn = gameLoads.next();
      try {
        const [entries, installed] = await Promise.all([service.games(), installedGames()]);
        if (turn.stale) return;
        // Read on each successful load. Between loads, `recordRecentGame` works on this copy.
        recentOrder = readRecentGameOrder();
        const games = sortByRecentOrder(listGames(entries, installed), recentOrder);
        set({ list: 'loaded', games });
        // Selects the first game only if none is selected, so a reload doesn't override the user's
        // choice.
        if (games[0] && !store.get().game) void selectGame(games[0]);
      } catch (error) {
        console.error('[AcceleratorPanel] 加载游戏列表失败:', error);
        // Changes only the status, so games from an earlier load remain. A stale failure must not
        // mark a newer load as failed.
        if (!turn.stale) set({ list: 'failed' });
      }
    },

    recordRecentGame({ game_id }: AcceleratorGame): void {
      // The order is updated before sorting, since the sort reads it. `reorder` then also raises
      // `moves`.
      recentOrder = putFirstInRecentOrder(game_id, recentOrder);
      reorder(sortByRecentOrder(store.get().games, recentOrder));
    },

    close(): void {
      // Makes pending loads stale, so their responses no longer write to the store.
      gameLoads.end();
      regionLoads.end();
    },
  };
}
