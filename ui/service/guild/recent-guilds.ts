import { readStored, writeStored } from '../storage.ts';

const KEY = 'zovo:recent-guild-id';
const MOST = 50;

/** Records that the user opened this guild; the most recent comes first. */
export function rememberRecentGuild(guildId: string | number | null | undefined): void {
  const id = String(guildId ?? '').trim();
  if (!id) return;
  const others = readRecentGuildIds().filter((other) => other !== id);
  writeStored(KEY, [id, ...others].slice(0, MOST));
  dispatchEvent(new Event('zovo:recent-guild-change'));
}

function readRecentGuildIds(): string[] {
  const stored = readStored(KEY);
  if (Array.isArray(stored)) {
    const ids = stored.filter((id) => typeof id === 'string' || typeof id === 'number').map((id) => String(id).trim());
    const found = [...new Set(ids)].filter(Boolean);
    if (found.length > 0) return found;
  }
  // Older versions stored a single bare id.
  const text = localStorage.getItem(KEY)?.trim();
  return text ? [text] : [];
}
