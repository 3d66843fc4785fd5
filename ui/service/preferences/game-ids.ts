/** The user's in-game ids, stored locally; chats share them as cards. */
import { isText } from '../../kit/record.ts';
import { readStored, userKey, writeStored } from '../storage.ts';

interface GameIdEntry {
  gameId: number;
  gameName: string;
  gameIcon?: string;
  /** The user's id in that game. */
  value: string;
  updatedAt: number;
}

const KEY = 'zovo_game_ids';

export function getGameIds(): GameIdEntry[] {
  const stored = readStored(userKey(KEY));
  return Array.isArray(stored) ? stored.filter(isEntry) : [];
}

const isEntry = (item: Partial<GameIdEntry> | null): item is GameIdEntry =>
  typeof item?.gameId === 'number' && isText(item.value);

/** One entry per game; the last saved comes last. */
export function saveGameId(entry: Omit<GameIdEntry, 'updatedAt'>): GameIdEntry[] {
  const others = getGameIds().filter(({ gameId }) => gameId !== entry.gameId);
  const entries = [...others, { ...entry, value: entry.value.trim(), updatedAt: Date.now() }];
  writeStored(userKey(KEY), entries);
  return entries;
}
