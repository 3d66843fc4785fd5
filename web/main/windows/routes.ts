// Parses deep links, and builds the URLs of packaged pages.

export const appPageUrl = (route: string): string => `app://./${route}`;

export const isOwnPage = (url: string): boolean => url.startsWith('app://');

const SCHEME = /^[a-z][a-z\d+.-]*:/i;

/** A route has no leading slash and may have a query and a fragment; undefined for a link that isn't an app route. */
export function normalizeAppRoute(link: string): string | undefined {
  const text = link.trim();
  if (text.startsWith('zovo://')) {
    const rest = text.slice('zovo://'.length);
    if (rest.startsWith('.') && !rest.startsWith('./')) return undefined;
    return finish(rest.replace(/^\.\//, ''));
  }
  if (text.startsWith('/') || !URL.canParse(text)) return finish(text);
  const { protocol, pathname, search, hash } = new URL(text);
  return /^https?:$/.test(protocol) ? finish(pathname + search + hash) : undefined;
}

function finish(text: string): string | undefined {
  const route = text.replace(/^\/+/, '');
  return route === '' || SCHEME.test(route) ? undefined : route;
}

/** Normalises a route as the pages' router does: dot segments resolved, segments decoded, empty ones dropped. */
export function resolveRoute(route: string): { path: string; query: URLSearchParams } | undefined {
  try {
    const url = new URL(`/${route}`, 'http://zovo');
    const parts = url.pathname.split('/').filter(Boolean).map(decodeURIComponent);
    return url.host === 'zovo' ? { path: `/${parts.join('/')}`, query: url.searchParams } : undefined;
  } catch {
    return undefined;
  }
}

/** Guild pages are packaged once per route pattern, and take their ids from the query. */
export function packagedRoute(route: string): string {
  try {
    const url = new URL(route, 'http://zovo');
    const [first, ...ids] = url.pathname.split('/').filter(Boolean).map(decodeURIComponent);
    if (first !== 'channels' || ids.length < 1 || ids.length > 2 || route.includes('[')) return route;
    const names = ['guildId', 'channelId'].slice(0, ids.length);
    for (const [place, name] of names.entries()) url.searchParams.set(name, ids[place] as string);
    return `${[first, ...names.map((name) => `[${name}]`)].join('/')}${url.search}${url.hash}`;
  } catch {
    return route;
  }
}
