/** Links that come from outside: messages, notices, advertisements. */
import { desktop } from '../desktop.ts';

export function isHttpLinkUrl(text: string): boolean {
  try {
    return ['http:', 'https:'].includes(new URL(text.trim()).protocol);
  } catch {
    return false;
  }
}

/** Opens it in the system's browser. Anything but an http address does nothing. */
export function openHttpLink(text: string): void {
  if (!isHttpLinkUrl(text)) return;
  if (desktop.externalLink) desktop.externalLink.open(text.trim());
  else window.open(text.trim(), '_blank', 'noopener,noreferrer');
}

export type AdvertisementTarget = { type: 'zovo' | 'http'; url: string };

/** Where an advertisement or a notice leads: into the application where there is one, else to the web. */
export function resolveAdvertisementTarget(
  { zovo_url = '', link_url = '' }: { zovo_url?: string | null; link_url?: string | null },
  inDesktop = desktop.ipc !== undefined,
): AdvertisementTarget | undefined {
  if (inDesktop && /^zovo:\/\/./.test(zovo_url?.trim() ?? '')) return { type: 'zovo', url: (zovo_url ?? '').trim() };
  return isHttpLinkUrl(link_url ?? '') ? { type: 'http', url: (link_url ?? '').trim() } : undefined;
}
