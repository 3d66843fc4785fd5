// A saved game id travels as the text of an ordinary message: "[gamecard]{…}[/gamecard]".
import { isText, readRecord } from '../../kit/record.ts';
import { withoutEscapes } from './without-escapes.ts';

export interface GameCard {
  gameName: string;
  gameIcon?: string;
  /** The user's id in that game. */
  value: string;
}

/** The card of a text that is one and nothing else. */
export function parseGameCard(text: string): GameCard | undefined {
  const inner = /^\[gamecard\](.+)\[\/gamecard\]$/s.exec(text.trim())?.[1];
  if (inner === undefined) return undefined;
  const { gameName, gameIcon, value } = readCard(inner) ?? {};
  if (!isText(gameName) || !isText(value)) return undefined;
  if (gameIcon === undefined) return { gameName, value };
  return typeof gameIcon === 'string' ? { gameName, gameIcon, value } : undefined;
}

function readCard(inner: string): Record<string, unknown> | undefined {
  try {
    return readRecord(JSON.parse(inner));
  } catch {
    // Older clients joined the three by bars; only the last may hold one itself.
    return /^(?<gameName>[^|]+)\|(?<gameIcon>[^|]*)\|(?<value>.+)$/s.exec(inner)?.groups;
  }
}

export const serializeGameCard = ({ gameName, gameIcon, value }: GameCard): string =>
  `[gamecard]${JSON.stringify({ gameName, gameIcon, value })}[/gamecard]`;

/** The text as a person would read it: without escapes, and of a game card its name and id. */
export function messagePlainText(text: string): string {
  const card = parseGameCard(text);
  return card ? `${card.gameName} ${card.value}` : withoutEscapes(text);
}
