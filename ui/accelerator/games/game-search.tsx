/*
 * Combines a search box with a numbered list of suggestions. The parent owns the query and the
 * selected game, while this component owns only whether the list is open. Focusing, clicking or
 * typing opens it; taking a game, pressing Escape or pressing the mouse elsewhere closes it. The
 * arrow keys move the real focus between the input and the suggestions, so Enter on a suggestion
 * is an ordinary button click.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { SearchBox } from '../../kit/controls/search-box.tsx';
import { disposables } from '../../kit/disposables.ts';
import { type AcceleratorGame, suggestGames } from './games.ts';

interface GameSearchProps {
  games: AcceleratorGame[];
  selected?: AcceleratorGame;
  placeholder: string;
  value: string;
  onChange: (value: string) => void;
  onSelect: (game: AcceleratorGame) => void;
}

/** The search box with its suggestions. */
export function GameSearch({ games, selected, placeholder, value, onChange, onSelect }: GameSearchProps) {
  const root = useRef<HTMLDivElement>(null);
  const [open, setOpen] = useState(false);
  // Computed only while the list is open. An open list without matches draws nothing, because the
  // markup below needs at least one suggestion.
  const suggestions = open ? suggestGames(games, value) : [];

  useEffect(() => {
    // The document listener exists only while the list is open; the cleanup removes it on closing
    // or unmounting.
    if (!open) return;
    const owned = disposables();
    // A press inside the root is ignored. Otherwise the list would close on mousedown, and the
    // suggestion would be gone before its click could arrive.
    owned.listen(document, 'mousedown', ({ target }) => root.current?.contains(target as Node) || setOpen(false));
    return owned.dispose;
  }, [open]);

  const type = (text: string) => {
    onChange(text);
    setOpen(true);
  };
  const take = (game: AcceleratorGame) => {
    onSelect(game);
    // The query is emptied and not replaced by the game's name, so the next search starts afresh.
    onChange('');
    setOpen(false);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // During input method composition, Escape and the arrows belong to the candidate window.
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'Escape') return setOpen(false);
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    // The stops are in document order, with the input at 0. ArrowDown there focuses stop 1, the
    // first suggestion. ArrowUp there gives -1, and ArrowDown on the last suggestion gives an
    // index past the end; neither finds an element, so the focus stays put.
    const stops = [...(root.current?.querySelectorAll<HTMLElement>('input, li button') ?? [])];
    stops[stops.indexOf(event.target as HTMLElement) + step]?.focus();
  };

  return (
    <div ref={root} role="none" onKeyDown={onKeyDown} className="relative w-60">
      <div role="none" onClick={() => setOpen(true)}>
        <SearchBox placeholder={placeholder} value={value} onChange={type} onFocus={() => setOpen(true)} />
      </div>
      {suggestions.length > 0 && (
        <div className="absolute inset-x-0 top-10 z-10 rounded-m bg-raised p-1.5 shadow-float transition-opacity duration-100 starting:opacity-0">
          <p className="px-2.5 py-1 text-hint text-muted">{value.trim() ? '搜索结果' : '热门游戏'}</p>
          <ol>
            {suggestions.map((game, place) => (
              <li key={game.name}>
                <button
                  type="button"
                  aria-current={game === selected}
                  onClick={() => take(game)}
                  className="flex h-8.5 w-full items-center gap-2.5 rounded-s px-2.5 -outline-offset-2 hover:bg-hover aria-[current=true]:bg-accent-soft"
                >
                  <span className={`font-semibold tabular-nums ${place < 3 ? 'text-accent' : 'text-muted'}`}>
                    {place + 1}
                  </span>
                  <span className="truncate">{game.name}</span>
                </button>
              </li>
            ))}
          </ol>
        </div>
      )}
    </div>
  );
}
