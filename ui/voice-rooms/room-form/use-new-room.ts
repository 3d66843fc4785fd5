import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { toggled } from '../../kit/toggled.ts';
import type { Game } from '../../service/game.ts';
import { getApiGamesOptions } from '../../service/operations/games.ts';
import { playerBounds, roomGames } from './room-games.ts';
import { buildRoomTitle } from './room-title.ts';
import { NO_TAGS } from './tag-chips.tsx';

type OfferedGame = Game & { guild_id?: string };

export interface NewRoomOptions {
  open: boolean;
  guildId?: string;
  /** The game that is chosen when the dialog opens. */
  gameId?: number;
  /** The game can't be changed, and the room goes to `guildId`. */
  lockGameSelection?: boolean;
  /** The games offered, each with its official guild; the whole catalogue when there are none. */
  gameOptions?: readonly OfferedGame[];
}

interface Entries {
  gameId?: number;
  /** If undefined, the name is built from the tags. */
  typedName?: string;
  description: string;
  /** If undefined, the game's maximum applies. */
  chosenLimit?: number;
  tags: ReadonlySet<string>;
  password: string;
  error: string;
}

const EMPTY: Entries = { description: '', tags: NO_TAGS, password: '', error: '' };
const startWith = (gameId?: number) => ({ gameId, tags: NO_TAGS, chosenLimit: undefined });

/** The form of a new room. Typed text survives closing; game, tags and limit are reset at each opening. */
export function useNewRoom({ open, guildId, gameId, lockGameSelection = false, gameOptions }: NewRoomOptions) {
  const [entries, setEntries] = useState<Entries>({ ...EMPTY, gameId });
  const change = (changed: Partial<Entries>) => setEntries((now) => ({ ...now, ...changed }));
  /** A new object for each opening. */
  const [last, setLast] = useState({ open, gameId });
  if (last.open !== open || last.gameId !== gameId) {
    setLast({ open, gameId });
    if (open) change(startWith(gameId));
  }

  const { data } = useQuery({ ...getApiGamesOptions(), enabled: open, meta: { silent: true } });
  const catalogue = roomGames<OfferedGame>(data?.data);
  const games = gameOptions?.length ? roomGames(gameOptions) : catalogue;
  const listed = catalogue.find(({ id }) => id === entries.gameId);
  const game = games.find(({ id }) => id === entries.gameId) ?? listed;
  const { lower, upper } = playerBounds(listed ?? game);
  const { chosenLimit = upper } = entries;
  const limit = chosenLimit >= lower && chosenLimit <= upper ? chosenLimit : upper;
  const name = entries.typedName ?? buildRoomTitle(entries.tags, limit, game?.name ?? '');

  return {
    ...entries,
    games,
    game,
    guildId: lockGameSelection ? guildId : game?.guild_id || guildId,
    lower,
    upper,
    limit,
    name,
    change,
    chooseGame: (id: number) => id !== entries.gameId && change(startWith(id)),
    toggleTag: (tag: string) =>
      change({ tags: toggled(entries.tags, tag), typedName: name.trim() ? entries.typedName : undefined }),
    opening: last,
    reset: () => setEntries({ ...EMPTY, gameId }),
    /** Resets the form after its room was made, unless the next one has been typed meanwhile. */
    finish: () =>
      setEntries((now) =>
        now.typedName === entries.typedName && now.description === entries.description ? { ...EMPTY, gameId } : now,
      ),
  };
}
