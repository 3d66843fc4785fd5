/** Links to our own pages, and untrusted ones from messages, notices and advertisements. */
import { desktop } from '../desktop.ts';
import { settings } from '../settings.ts';

/** The address before a page's path in a browser: the desktop client's own, `app://.`, opens nowhere else. */
export const webBase = (): string =>
  isHttpLinkUrl(location.href)
    ? location.origin
    : (settings.WEB_BASE_URL || settings.SERVICE_BASE_URL).replace(/\/+$/, '');

export function isHttpLinkUrl(text: string): boolean {
  try {
    return ['http:', 'https:'].includes(new URL(text.trim()).protocol);
  } catch {
    return false;
  }
}

/** Opens an http or https URL in the system browser; ignores anything else. */
export function openHttpLink(text: string): void {
  if (!isHttpLinkUrl(text)) return;
  if (desktop.externalLink) desktop.externalLink.open(text.trim());
  else window.open(text.trim(), '_blank', 'noopener,noreferrer');
}

export type AdvertisementTarget = { type: 'zovo' | 'http'; url: string };

/** The target of an advertisement or notice: the in-app link in the desktop client, otherwise the web link. */
export function resolveAdvertisementTarget(
  { zovo_url = '', link_url = '' }: { zovo_url?: string | null; link_url?: string | null },
  inDesktop = desktop.ipc !== undefined,
): AdvertisementTarget | undefined {
  if (inDesktop && /^zovo:\/\/./.test(zovo_url?.trim() ?? '')) return { type: 'zovo', url: (zovo_url ?? '').trim() };
  return isHttpLinkUrl(link_url ?? '') ? { type: 'http', url: (link_url ?? '').trim() } : undefined;
}
