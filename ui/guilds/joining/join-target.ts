/** Parses the text pasted to join a guild: an invitation, the URL of one of its pages, or its id. */
import { extractGuildInviteSearchCode } from '../../service/guild/guild-invite.ts';

type JoinTarget = { code: string } | { guildId: string };

export function readJoinTarget(text: string): JoinTarget | undefined {
  const code = extractGuildInviteSearchCode(text);
  if (code) return { code };
  const guildId = parseGuildIdInput(text);
  return guildId ? { guildId } : undefined;
}

function parseGuildIdInput(text: string): string | undefined {
  const given = text.trim();
  if (/^[\w-]+$/.test(given)) return given;
  const path = URL.canParse(given) ? new URL(given).pathname : given;
  return /\/channels\/([\w-]+)/.exec(path)?.[1];
}
