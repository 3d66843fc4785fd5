/** The accelerator's games: which are installed, how they are sorted, and which are suggested. */
import type { InstalledGame } from '../../../bridge/payloads.ts';
import { textOf } from '../../kit/record.ts';
import type { AcceleratorGameEntry } from '../../service/accelerator.ts';

export interface AcceleratorGame extends AcceleratorGameEntry {
  /** The game's identity on the screen; never empty. */
  name: string;
  /**
   * Set when the scan found the game on this computer, which also sorts it before the others.
   */
  scanned?: InstalledGame;
}

const SUGGESTIONS = 5;
/**
 * The order of the groups is the order of the suggestions, and a group adds at most one game.
 * Keywords must be lower case, since they are compared with lowered names.
 */
const HOT_GAME_KEYWORD_GROUPS = [
  ['steam商店', 'steam'],
  ['pubg', '绝地求生'],
  ['apex'],
  ['cs2', 'counter-strike', '反恐精英'],
  ['永劫无间', 'naraka', 'naraka bladepoint'],
];

const lower = (text: unknown) => textOf(text).toLowerCase();
/**
 * Makes spellings comparable: both "APEX: Legends™" and "Apex Legends" become "apexlegends".
 */
const normalizeGameName = (name: unknown) => lower(name).replace(/[®™©\s\-|/:：.,!?]/g, '');

/** The installed games by entry name; if two match the same entry, the later one wins. */
function matchInstalledGames(entries: AcceleratorGameEntry[], installed: InstalledGame[]): Map<string, InstalledGame> {
  // The names are prepared once, because every installed game is compared with all entries. Empty
  // normalized names are dropped; otherwise a title of nothing but punctuation would match an
  // entry without an English name.
  const known = entries.map((entry) => ({
    entry,
    name: lower(entry.name),
    english: lower(entry.game_en),
    normalized: [entry.name, entry.game_en].map(normalizeGameName).filter(Boolean),
  }));
  const matches = new Map<string, InstalledGame>();
  for (const game of installed) {
    const [name, normalized] = [lower(game.name), normalizeGameName(game.name)];
    // Each rule searches all entries before the next one is tried, so an exact name beats a
    // normalized one, and the Steam id decides only when no name fits. The `name &&` keeps a
    // nameless installed game from matching an entry whose own name is empty.
    const match =
      known.find((one) => name && one.name === name) ??
      known.find((one) => name && one.english === name) ??
      known.find((one) => one.normalized.includes(normalized)) ??
      known.find(({ entry }) => game.steamAppId && entry.steam_appid === game.steamAppId);
    // Keyed by name rather than id because `listGames` merges entries of the same name.
    if (match) matches.set(textOf(match.entry.name), game);
  }
  return matches;
}

/** The entries deduplicated by name, installed games first. */
export function listGames(entries: AcceleratorGameEntry[], installed: InstalledGame[]): AcceleratorGame[] {
  const matches = matchInstalledGames(entries, installed);
  const games = new Map<string, AcceleratorGame>();
  for (const entry of entries) {
    const name = textOf(entry.name);
    // The first entry of a name wins, and entries without a name are left out, which keeps `name`
    // usable as a key.
    if (name && !games.has(name)) games.set(name, { ...entry, name, scanned: matches.get(name) });
  }
  // Installed games compare as 0 and the others as 1. The sort is stable, so both groups keep the
  // order of the entries.
  return [...games.values()].sort((a, b) => Number(!a.scanned) - Number(!b.scanned));
}

export function filterGames(games: AcceleratorGame[], search: string): AcceleratorGame[] {
  const wanted = lower(search.trim());
  // A blank search returns the same array, not a copy; the shelf relies on this when it finds a
  // card by its place in `games`.
  return wanted ? games.filter(({ name }) => lower(name).includes(wanted)) : games;
}

function suggestHotGames(games: AcceleratorGame[]): AcceleratorGame[] {
  const namesOf = ({ name, game_name, game_en }: AcceleratorGame) => [name, game_name, game_en].map(lower);
  const hot: AcceleratorGame[] = [];
  for (const keywords of HOT_GAME_KEYWORD_GROUPS) {
    // Games already picked are excluded, so one that fits two groups is not suggested twice.
    const free = games.filter((game) => !hot.includes(game));
    // A name equal to a keyword is preferred to one that merely contains it: for "steam", a game
    // called Steam wins over an earlier Steam Tools.
    const game =
      free.find((one) => namesOf(one).some((name) => keywords.includes(name.trim()))) ??
      free.find((one) => keywords.some((keyword) => namesOf(one).join(' ').includes(keyword)));
    if (game) hot.push(game);
  }
  return hot.length > 0 ? hot : games;
}

export const suggestGames = (games: AcceleratorGame[], search: string): AcceleratorGame[] =>
  (search.trim() ? filterGames(games, search) : suggestHotGames(games)).slice(0, SUGGESTIONS);
