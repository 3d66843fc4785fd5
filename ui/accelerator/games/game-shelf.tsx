/*
 * Shows the search field and the scrolling row of game cards, both fed by the store behind
 * `selection`. The search text is local state and filters the games again on every render, so no
 * filtered list is kept. A choice made in the search or on a card goes through `select`, which
 * first hands the game to the store and then brings its card into view. Two things move the row,
 * the eased wheel and `scrollTo`, and `scrollTo` cancels the first before it begins. Below the
 * cards, `list` decides between skeletons, a retry and an empty message.
 */
import { useEffect, useRef, useState } from 'react';
import { EmptyState } from '../../kit/display/empty-state.tsx';
import { FailedState } from '../../kit/display/failed-state.tsx';
import { Skeleton } from '../../kit/display/skeleton.tsx';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { useStore } from '../../kit/store.ts';
import { AcceleratorGameCard, CARD_WIDTH } from './accelerator-game-card.tsx';
import { easedWheelScroll } from './eased-wheel-scroll.ts';
import { GameSearch } from './game-search.tsx';
import type { GameSelection } from './game-selection.ts';
import { type AcceleratorGame, filterGames } from './games.ts';

/** The row's padding: `px-6`. */
const MARGIN_PX = 24;

interface GameShelfProps {
  selection: GameSelection;
  /** The selected game is being started. */
  starting: boolean;
  /** The name of the game being accelerated. */
  runningGame?: string;
}

/** "我的游戏": the search and the row of games. */
export function GameShelf({ selection, starting, runningGame }: GameShelfProps) {
  const { list, games, game: selected, moves } = useStore(selection);
  const [search, setSearch] = useState('');
  const row = useRef<HTMLDivElement>(null);
  const wheel = useRef<ReturnType<typeof easedWheelScroll>>(undefined);
  const shown = filterGames(games, search);

  const scrollTo = useStable((left: number) => {
    // A wheel scroll still easing towards its own goal would compete with the smooth scroll for
    // the row's position.
    wheel.current?.cancel();
    row.current?.scrollTo({ left, behavior: 'smooth' });
  });
  useEffect(() => {
    wheel.current = row.current ? easedWheelScroll(row.current) : undefined;
    // The row has no handle if the element was not mounted, and React accepts an undefined
    // cleanup.
    return wheel.current?.release;
  }, []);
  useEffect(() => {
    // The effect also runs on mount, when a count of zero must leave the row where it is.
    if (moves > 0) scrollTo(0);
  }, [moves, scrollTo]);

  const select = useStable((game: AcceleratorGame) => {
    void selection.selectGame(game);
    // With a search the row holds just the matches, so a place in `games` would point at the wrong
    // card; the game is moved to the front instead. Blanks count as no search, as they do in
    // `filterGames`.
    if (search.trim()) return selection.moveToFront(game);
    // The index fits because `filterGames` returns `games` unchanged without a search, and the
    // cards come before the skeletons. A game that is not in the list gives index -1, hence no
    // card, and the next line returns.
    const [view, card] = [row.current, row.current?.children[games.indexOf(game)]];
    if (!view || !(card instanceof HTMLElement)) return;
    const left = card.offsetLeft - view.scrollLeft;
    // A card that is cut off at either side is scrolled to the left margin. In a row 600 wide and
    // scrolled by 300, a card 150 wide at offset 820 has `left` 520; 520 + 150 = 670 exceeds 600 -
    // 24 = 576, so the row scrolls to 796.
    if (left < 0 || left + card.offsetWidth > view.clientWidth - MARGIN_PX) scrollTo(card.offsetLeft - MARGIN_PX);
  });

  return (
    <section className="shrink-0">
      <header className="flex items-center justify-between px-6">
        <h2 className="text-title font-semibold">我的游戏</h2>
        <GameSearch
          games={games}
          selected={selected}
          placeholder={runningGame && runningGame === selected?.name ? runningGame : '搜索游戏名称'}
          value={search}
          onChange={setSearch}
          onSelect={select}
        />
      </header>
      <div
        ref={row}
        className="relative flex min-h-60 items-start gap-4 overflow-x-auto px-6 pt-4 pb-1 [scrollbar-width:none]"
      >
        {shown.map((game) => (
          <AcceleratorGameCard
            key={game.name}
            game={game}
            selected={game === selected}
            starting={starting}
            running={game.name === runningGame}
            onSelect={select}
          />
        ))}
        {list === 'loading' &&
          [1, 2, 3, 4, 5, 6, 7, 8].map((key) => (
            <Skeleton key={key} className={`${CARD_WIDTH} aspect-3/4 rounded-m`} />
          ))}
        {list === 'failed' && <FailedState onRetry={selection.loadAcceleratorGames} className="grow self-center" />}
        {list === 'loaded' && shown.length === 0 && (
          <EmptyState title={games.length > 0 ? '没有找到相关游戏' : '暂无可加速的游戏'} className="grow self-center" />
        )}
      </div>
    </section>
  );
}
