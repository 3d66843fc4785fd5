/*
 * Keeps launch settings per game name and turns them into the string to launch. A stored record
 * replaces the scan's findings as a whole; the two are not merged field by field.
 */
import { asText, isRecord } from '../../kit/record.ts';
import { readStored, writeStored } from '../../service/storage.ts';
import type { AcceleratorGame } from './games.ts';

export interface GameLaunchSettings {
  mode: 'steam' | 'custom';
  steamUrl: string;
  customPath: string;
}

const keyOf = (name: string) => `acc:launch:${name}`;

/** The user's saved launch settings for the game, or else those that the scanner found. */
export function readLaunchSettings({ name, scanned }: AcceleratorGame): GameLaunchSettings {
  const stored = readStored(keyOf(name));
  // Anything but a record, such as a damaged value, falls through to the scan.
  if (isRecord(stored)) {
    return {
      mode: stored.mode === 'steam' ? 'steam' : 'custom',
      steamUrl: asText(stored.steamUrl) ?? '',
      customPath: asText(stored.customPath) ?? '',
    };
  }
  const customPath = scanned?.executablePath ?? '';
  return scanned?.steamAppId
    ? { mode: 'steam', steamUrl: `steam://rungameid/${scanned.steamAppId}`, customPath }
    : { mode: 'custom', steamUrl: '', customPath };
}

export const storeLaunchSettings = (name: string, settings: GameLaunchSettings) => writeStored(keyOf(name), settings);

/**
 * A blank result means there is nothing to launch.
 */
export const launchTarget = ({ mode, steamUrl, customPath }: GameLaunchSettings): string =>
  (mode === 'steam' ? steamUrl : customPath).trim();
