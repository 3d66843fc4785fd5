// The rules of a member's card.
import type { Anchor } from '../../../kit/layers/place.ts';
import { textOf } from '../../../kit/record.ts';
import { SERVICE_GAMES } from '../../../service/companion/service-games.ts';

export const CARD_WIDTH = 300;
/** The height assumed for positioning the card before its content is known. */
const CARD_HEIGHT = 560;
/** A card that would overflow the window's bottom ends this far below the top of its row. */
const REACH = 56;
const EDGE = 8;
const TITLE_BAR = 48;

/** The card's top left corner, given that of the clicked row. */
export function memberCardPosition({ x, y }: Anchor, windowHeight: number): Anchor {
  const lowest = windowHeight - EDGE - CARD_HEIGHT;
  const top = y > lowest ? y + REACH - CARD_HEIGHT : y;
  return { x: Math.max(x - CARD_WIDTH, EDGE), y: Math.min(Math.max(top, TITLE_BAR), lowest) };
}

/** The first four of a companion's games for which the client has an icon. */
export function companionGames(games: string | undefined) {
  const known = textOf(games)
    .split(',')
    .flatMap((part) => SERVICE_GAMES.find(({ id, name }) => id === part.trim() || name === part.trim()) ?? []);
  return [...new Set(known)].slice(0, 4);
}

export const roleDotColor = (color = ''): string => (/^#[0-9a-f]{6}$/i.test(color) ? color : '#8f949d');
