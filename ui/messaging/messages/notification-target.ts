// Where a notice of the system account leads, and what it shows.
import { positiveId } from '../../kit/positive-id.ts';
import { SYSTEM_MESSAGE_AVATAR } from '../formats/system-notice.ts';

export interface OrderTarget {
  id: number;
  role: 'coach' | 'user';
}

/** The order that the first usable of the notice's links names. */
export function orderNotificationTarget(zovoLink?: string, webLink?: string): OrderTarget | undefined {
  for (const link of [zovoLink, webLink]) {
    const query = /^(?:zovo:\/\/service-order|\/service-order\/?)\?([^#]*)/.exec(link?.trim() ?? '')?.[1];
    const values = new URLSearchParams(query);
    const id = positiveId(values.get('id'));
    const role = values.get('role');
    if (id && (role === 'coach' || role === 'user')) return { id, role };
  }
}

/** An object key or address becomes one that an image can show; the account's own icon is no picture. */
export function notificationImageSource(image: string | undefined, toUrl: (key: string) => string): string {
  if (!image || image === SYSTEM_MESSAGE_AVATAR) return '';
  return image.startsWith('/images/') ? image : toUrl(image);
}

/** The page of a guild's team-up that is planned ahead. */
export function scheduledTeamNotificationPath(link?: string): string | undefined {
  if (!link?.startsWith('zovo://channels/') || !URL.canParse(link)) return undefined;
  const { host, pathname, searchParams } = new URL(link);
  const path = `/${host}${pathname}`;
  const team = searchParams.get('scheduled_team') ?? '';
  return /^\/channels\/[^/]+\/recruit$/.test(path) && /^[1-9]\d*$/.test(team)
    ? `${path}?scheduled_team=${team}`
    : undefined;
}
