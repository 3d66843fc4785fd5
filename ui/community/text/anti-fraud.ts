// Whether a user has dismissed the warning against fraud: for one guild, until the service publishes another version.
import { readStored, writeStored } from '../../service/storage.ts';

/** Undefined while the user or the guild is unknown. */
export function fraudDismissalKey(userId: string, guildId: string, version: string): string | undefined {
  const parts = [userId.trim(), guildId.trim(), version || 'fallback'];
  return parts.includes('') ? undefined : `zovo:fraud:${parts.map(encodeURIComponent).join(':')}`;
}

export const isFraudWarningDismissed = (key: string | undefined): boolean => key !== undefined && readStored(key) === 1;

export function dismissFraudWarning(key: string | undefined): void {
  if (key) writeStored(key, 1);
}
