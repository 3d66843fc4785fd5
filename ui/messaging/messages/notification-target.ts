// The link target and the picture of a system notice.
import { positiveId } from '../../kit/positive-id.ts';
import { SYSTEM_MESSAGE_AVATAR } from '../formats/system-notice.ts';

interface OrderTarget {
  id: number;
  role: 'coach' | 'user';
}

/** The order from the first valid link of the notice. */
export function orderNotificationTarget(zovoLink?: string, webLink?: string): OrderTarget | undefined {
  for (const link of [zovoLink, webLink]) {
    const query = /^(?:zovo:\/\/service-order|\/service-order\/?)\?([^#]*)/.exec(link?.trim() ?? '')?.[1];
    const values = new URLSearchParams(query);
    const id = positiveId(values.get('id'));
    const role = values.get('role');
    if (id && (role === 'coach' || role === 'user')) return { id, role };
  }
}

/** Turns an object key or URL into an image source; the system account's avatar counts as no picture. */
export function notificationImageSource(image: string | undefined, toUrl: (key: string) => string): string {
  if (!image || image === SYSTEM_MESSAGE_AVATAR) return '';
  return image.startsWith('/images/') ? image : toUrl(image);
}

/** The route of a guild's scheduled team. */
export function scheduledTeamNotificationPath(link?: string): string | undefined {
  if (!link?.startsWith('zovo://channels/') || !URL.canParse(link)) return undefined;
  const { host, pathname, searchParams } = new URL(link);
  const path = `/${host}${pathname}`;
  const team = searchParams.get('scheduled_team') ?? '';
  return /^\/channels\/[^/]+\/recruit$/.test(path) && /^[1-9]\d*$/.test(team)
    ? `${path}?scheduled_team=${team}`
    : undefined;
}
