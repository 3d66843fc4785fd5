import { useQuery } from '@tanstack/react-query';
import { recordsOf, trimmedText } from '../kit/record.ts';
import type { Game } from '../service/game.ts';
import { getApiGamesOptions } from '../service/operations/games.ts';

const gameOptions = ({ data }: { data: Game[] }) =>
  recordsOf(data).flatMap(({ id, name }) => {
    const label = typeof id === 'number' && trimmedText(name);
    return label ? [{ value: String(id), label }] : [];
  });

/** The games that a guild can be linked to, as the options of a `Select`. */
export const useGameOptions = (enabled = true) =>
  useQuery({ ...getApiGamesOptions(), enabled, staleTime: 300_000, meta: { silent: true }, select: gameOptions });
