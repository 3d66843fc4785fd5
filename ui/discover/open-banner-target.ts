import { trimmedText } from '../kit/record.ts';
import { openDirectChat } from '../messaging/direct-message-origin-store.ts';
import type { Banner } from '../service/promotions/banner.ts';
import { openHttpLink } from '../service/window/links.ts';

const DIRECT_CHAT = 'zovo://dm/';

export const bannerTarget = ({ zovo_url, link_url }: Banner): string => trimmedText(zovo_url) || trimmedText(link_url);

/** Opens a direct chat, a page of the application or a web page. Any other kind of address does nothing. */
export function openBannerTarget(target: string): void {
  if (target.startsWith(DIRECT_CHAT)) openDirectChat(target.slice(DIRECT_CHAT.length), '');
  // The desktop process stops this navigation and follows the address as a deep link.
  else if (target.startsWith('zovo://')) location.assign(target);
  else openHttpLink(target);
}
