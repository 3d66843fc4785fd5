/*
 * Offers the games as a row of toggle buttons, with an entry for all games in front. The selection
 * belongs to the parent: a click only reports the id, and the pressed state follows `gameId`.
 */
import type { Game } from '../../service/game.ts';

interface GameFilterProps {
  games: readonly Game[];
  /** Undefined means all games. */
  gameId: number | undefined;
  onChange: (gameId: number | undefined) => void;
}

/** React's own wheel listener is passive, and couldn't keep the column from scrolling. */
function scrollSidewaysOnWheel(row: HTMLElement | null) {
  if (!row) return;
  const onWheel = (event: WheelEvent) => {
    // The stronger axis wins, so a plain mouse wheel, which moves vertically, scrolls the row
    // sideways.
    const turn = Math.abs(event.deltaX) > Math.abs(event.deltaY) ? event.deltaX : event.deltaY;
    // If the games all fit, the event is left alone and the page scrolls as usual.
    if (turn === 0 || row.scrollWidth <= row.clientWidth) return;
    event.preventDefault();
    row.scrollLeft += turn;
  };
  row.addEventListener('wheel', onWheel, { passive: false });
  // React runs this when the element goes away. As the function is defined outside the component,
  // its identity is stable and the listener isn't replaced on each render.
  return () => row.removeEventListener('wheel', onWheel);
}

export function GameFilter({ games, gameId, onChange }: GameFilterProps) {
  // The entry for all games has an undefined id, which equals an undefined `gameId`, and takes its
  // name as key.
  return (
    <fieldset
      ref={scrollSidewaysOnWheel}
      aria-label="游戏"
      // Fades what lies beyond the end; the last game scrolls clear of that.
      className="flex min-w-0 grow gap-6 overflow-x-auto mask-r-from-[calc(100%-24px)] pr-6 [scrollbar-width:none]"
    >
      {[{ id: undefined, name: '全部' }, ...games].map(({ id, name }) => (
        <button
          key={id ?? name}
          type="button"
          aria-pressed={id === gameId}
          onClick={() => onChange(id)}
          className="relative h-10 max-w-27 shrink-0 truncate text-lead text-muted transition-colors after:absolute after:inset-x-0 after:bottom-0 after:h-0.75 after:scale-x-0 after:rounded-full after:bg-accent after:transition-transform hover:text-text focus-visible:-outline-offset-2 aria-pressed:font-semibold aria-pressed:text-text aria-pressed:after:scale-x-100 forced-colors:not-focus-visible:outline-none forced-colors:after:bg-[Highlight]"
        >
          {name}
        </button>
      ))}
    </fieldset>
  );
}
