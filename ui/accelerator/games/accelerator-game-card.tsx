/*
 * Draws one game as a button with its cover, its name and marks for its state. The card keeps no
 * state: the parent says whether it is selected, starting or running, and a click only hands the
 * game back through `onSelect`. The cover comes from `acc_cover_url`, then `cover_url`, then a
 * bundled image.
 */
import { memo } from 'react';
import { BoltIcon } from '../../kit/display/icons.ts';
import { Picture } from '../../kit/display/picture.tsx';
import { trimmedText } from '../../kit/record.ts';
import { cdnUrl } from '../../service/pictures/cdn-url.ts';
import type { AcceleratorGame } from './games.ts';

/**
 * `shrink-0` holds the width in a flex row, which would otherwise squeeze the cards instead of
 * overflowing.
 */
export const CARD_WIDTH = 'w-35 shrink-0';

interface AcceleratorGameCardProps {
  game: AcceleratorGame;
  selected: boolean;
  /** The selected game is being started. */
  starting: boolean;
  /**
   * Independent of `selected`, so the badge stays on the running game when the user selects
   * another card. The starting overlay, by contrast, needs both `starting` and `selected`.
   */
  running: boolean;
  onSelect: (game: AcceleratorGame) => void;
}

function AcceleratingOverlay() {
  // Drawn twice: a faint full outline, and a bright segment on top. `pathLength` declares the
  // outline to be 100 long, so the dash pattern of 30 and 70 fills exactly one lap and shows a
  // single segment covering 30% of it.
  const hexagon = 'M32 4 56 18v28L32 60 8 46V18Z';
  return (
    <span className="absolute inset-0 grid place-items-center bg-black/65 text-accent *:col-start-1 *:row-start-1">
      <svg viewBox="0 0 64 64" aria-hidden="true" className="size-18 fill-none stroke-current stroke-2">
        <path d={hexagon} opacity=".25" />
        <path
          d={hexagon}
          pathLength={100}
          strokeDasharray="30 70"
          strokeLinecap="round"
          className="accelerator-trace"
        />
      </svg>
      <BoltIcon className="size-7 fill-current" />
    </span>
  );
}

/**
 * The pulsing ring is hidden for users who prefer reduced motion, and the hidden text tells screen
 * readers what the icon shows.
 */
function AcceleratingBadge() {
  return (
    <span className="absolute top-2 left-2 grid size-7 place-items-center rounded-full bg-accent text-on-accent">
      <span className="absolute inset-0 animate-ping rounded-full bg-accent/50 motion-reduce:hidden" />
      <BoltIcon className="relative size-4" />
      <span className="sr-only">正在加速</span>
    </span>
  );
}

/**
 * `memo` compares the props by identity, so a card skips a render only if the parent passes the
 * same `game` object and the same `onSelect` function as before.
 */
export const AcceleratorGameCard = memo(function AcceleratorGameCard({
  game,
  selected,
  starting,
  running,
  onSelect,
}: AcceleratorGameCardProps) {
  return (
    <button
      type="button"
      aria-pressed={selected}
      onClick={() => onSelect(game)}
      className={`group ${CARD_WIDTH} rounded-m text-note text-muted outline-offset-4 hover:text-text aria-pressed:font-medium aria-pressed:text-text`}
    >
      <span className="relative block aspect-3/4 overflow-hidden rounded-m bg-raised outline-offset-2 outline-accent group-aria-pressed:outline-2">
        <Picture
          src={cdnUrl(trimmedText(game.acc_cover_url) || trimmedText(game.cover_url))}
          fallback="/images/accelerator/default-game-cover.webp"
          className="size-full object-cover transition-transform duration-200 group-hover:scale-104"
        />
        {starting && selected && <AcceleratingOverlay />}
        {running && <AcceleratingBadge />}
        {game.scanned && !starting && (
          <span className="absolute top-2 right-2 rounded-s bg-black/70 px-1.5 text-hint font-normal text-white">
            已安装
          </span>
        )}
      </span>
      <span className="mt-2 block wrap-anywhere">{game.name}</span>
    </button>
  );
});
