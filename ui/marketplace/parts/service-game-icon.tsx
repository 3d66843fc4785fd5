import { Picture } from '../../kit/display/picture.tsx';
import { companionGameInfo } from '../../service/companion/service-games.ts';
import type { Game } from '../../service/game.ts';

interface ServiceGameIconProps {
  /** The game's id or name. */
  game: string;
  /** Where games that aren't built in are looked up. */
  catalogue?: readonly Game[];
  /** False where the name is shown beside the icon. */
  named?: boolean;
  className?: string;
}

export function ServiceGameIcon({ game, catalogue, named = true, className = 'size-5' }: ServiceGameIconProps) {
  const { name, icon } = companionGameInfo(game, catalogue);
  return (
    <Picture
      src={icon}
      fallback="/images/discover/icon-all.svg"
      {...(named && { alt: name, title: name })}
      className={`shrink-0 rounded-[22%] object-cover ${className}`}
    />
  );
}
