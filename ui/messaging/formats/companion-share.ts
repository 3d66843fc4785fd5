// The link that recommends a companion; a message that is only such a link shows as a card.
import { positiveId } from '../../kit/positive-id.ts';
import { settings } from '../../service/settings.ts';

const LOCAL_HOSTS = new Set(['localhost', '127.0.0.1', '[::1]']);

/** Parses an http or https URL without credentials. */
function readWebUrl(text: string): URL | undefined {
  const url = URL.canParse(text) ? new URL(text) : undefined;
  return url && /^https?:$/.test(url.protocol) && !url.username && !url.password ? url : undefined;
}

export const buildCompanionSharePath = (coachId: number): string =>
  positiveId(coachId) ? `/discover/?tab=companion-service&coach_id=${coachId}` : '';

/** The desktop client's pages have no web origin, so their links use the web service's. */
export function buildCompanionShareUrl(coachId: number, origin: string = location.origin): string {
  const path = buildCompanionSharePath(coachId);
  return path && new URL(path, readWebUrl(origin.trim()) ?? settings.SERVICE_BASE_URL).href;
}

/** Parses a text that consists only of a companion share link. */
export function extractCompanionShare(text: string): { coachId: number; url: string } | undefined {
  const trimmed = text.trim();
  const link = /^<(.*)>$/s.exec(trimmed)?.[1]?.trim() ?? trimmed;
  const url = /\s/.test(link) ? undefined : readWebUrl(link);
  if (!url || !/^\/discover\/?$/.test(url.pathname) || url.href.includes('#')) return undefined;
  const ours = [new URL(settings.SERVICE_BASE_URL).origin, location.origin].includes(url.origin);
  if (!ours && !LOCAL_HOSTS.has(url.hostname)) return undefined;
  const [tab, ...moreTabs] = url.searchParams.getAll('tab');
  const [id, ...moreIds] = url.searchParams.getAll('coach_id');
  const coachId = positiveId(id);
  if (tab !== 'companion-service' || moreTabs.length + moreIds.length > 0) return undefined;
  return coachId ? { coachId, url: url.href } : undefined;
}
