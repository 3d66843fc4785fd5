// A saved game id is sent as the text of an ordinary message: "[gamecard]{…}[/gamecard]".
import { isText, readRecord } from '../../kit/record.ts';
import { withoutEscapes } from './without-escapes.ts';

export interface GameCard {
  gameName: string;
  gameIcon?: string;
  /** The user's id in that game. */
  value: string;
}

/** Parses a text that consists only of a game card. */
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
    // Older clients joined the three fields with "|"; only the last field may contain one.
    return /^(?<gameName>[^|]+)\|(?<gameIcon>[^|]*)\|(?<value>.+)$/s.exec(inner)?.groups;
  }
}

export const serializeGameCard = ({ gameName, gameIcon, value }: GameCard): string =>
  `[gamecard]${JSON.stringify({ gameName, gameIcon, value })}[/gamecard]`;

/** The readable text of a message: without escapes, and for a game card its name and id. */
export function messagePlainText(text: string): string {
  const card = parseGameCard(text);
  return card ? `${card.gameName} ${card.value}` : withoutEscapes(text);
}
