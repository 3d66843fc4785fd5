/** The client-side router: maps the window's URL to a lazily loaded page, and navigates without a reload. */
import { type ComponentType, createContext, use } from 'react';
import { Turns } from './flow.ts';
import { createStore, type Observable, useStore } from './store.ts';

export interface RouteEntry {
  /** `/channels/[guildId]/[channelId]` */
  pattern: string;
  load: () => Promise<{ default: ComponentType }>;
}

export interface Route {
  pattern: string;
  /** Path, query and fragment, as the window's address shows them. */
  address: string;
  path: string;
  /** Path and query parameters; for a repeated parameter, the first value. */
  values: Readonly<Record<string, string | undefined>>;
  Page: ComponentType;
}

/** `subscribe` reports completed navigations, `onFailed` failed and superseded ones. */
export interface Router extends Observable<Route> {
  /** Both resolve to false if the navigation failed or was superseded. */
  push(address: string): Promise<boolean>;
  replace(address: string): Promise<boolean>;
  /** Preloads a page's code. */
  prefetch(address: string): void;
  /** The error of a superseded navigation carries `cancelled: true`. */
  onFailed(listener: (address: string, error: Error & { cancelled?: true }) => void): () => void;
  close(): void;
}

const RouterContext = createContext<Router | undefined>(undefined);
export const RouterProvider = RouterContext.Provider;

/** `const router = useRouter(); <Button onClick={() => router.push('/discover')}>` */
export function useRouter(): Router {
  const router = use(RouterContext);
  if (!router) throw new Error('useRouter needs a RouterProvider');
  return router;
}

/** `const { guildId, channelId } = useRoute().values;` Re-renders after each navigation. */
export const useRoute = (): Route => useStore(useRouter());

/** The decoded segments of a path; a malformed segment is kept as it is. */
export function pathParts(path: string): string[] {
  const parts = path
    .replace(/[?#].*/s, '')
    .split('/')
    .filter(Boolean);
  return parts.map((part) => {
    try {
      return decodeURIComponent(part);
    } catch {
      return part;
    }
  });
}

/** Matches a URL against a route pattern; undefined if it doesn't match. */
export function matchRoute(pattern: string, url: URL): Omit<Route, 'Page'> | undefined {
  const wanted = pathParts(pattern);
  const given = pathParts(url.pathname);
  if (wanted.length !== given.length) return undefined;
  const query = new URLSearchParams(url.search);
  const ids: Record<string, string> = {};
  for (const [index, part] of wanted.entries()) {
    const name = /^\[(.+)\]$/.exec(part)?.[1];
    if (name && given[index] === part) {
      // The main process opens a packaged page by its pattern, with the ids in the query.
      given[index] = query.get(name) ?? '';
      query.delete(name);
    }
    const value = given[index];
    if (!value || (!name && value !== part)) return undefined;
    if (name) ids[name] = value;
  }
  const path = `/${given.map(encodeURIComponent).join('/')}`;
  const values = { ...Object.fromEntries([...query].reverse()), ...ids };
  return { pattern, path, values, address: path + (query.size ? `?${query}` : '') + url.hash };
}

/** Resolves an address against this window's URL; undefined if it points to another origin. */
export function pageUrl(address: string, here = location.href): URL | undefined {
  if (!URL.canParse(address, here)) return undefined;
  const url = new URL(address, here);
  const own = new URL(here);
  return url.protocol === own.protocol && url.host === own.host ? url : undefined;
}

/** Opens the page for the window's URL, or `home` when no route matches. */
export async function openRouter(entries: readonly RouteEntry[], home: string): Promise<Router> {
  /** Cache the pages: even for a loaded module, `import()` takes a frame or two. */
  const pages = new Map<RouteEntry['load'], ComponentType>();
  const find = (address: string) => {
    const url = pageUrl(address);
    if (!url) return undefined;
    for (const { pattern, load } of entries) {
      const match = matchRoute(pattern, url);
      if (match) return { match, load };
    }
    return undefined;
  };
  const open = async (address: string): Promise<Route> => {
    const found = find(address);
    if (!found) throw new Error(`No page at ${address}`);
    const Page = pages.get(found.load) ?? (await found.load()).default;
    pages.set(found.load, Page);
    return { ...found.match, Page };
  };

  const first = await open(find(location.href) ? location.href : home);
  history.replaceState(null, '', first.address);
  const route = createStore(first);
  const turns = new Turns();
  const failed = new Set<Parameters<Router['onFailed']>[0]>();

  const go = async (address: string, write?: 'pushState' | 'replaceState') => {
    const turn = turns.next();
    try {
      const next = await open(address).catch((error: Error) => error);
      if (turn.stale) throw Object.assign(new Error(`Another navigation came before ${address}`), { cancelled: true });
      if (next instanceof Error) throw next;
      // Navigating to the current address doesn't add a history entry.
      if (write) history[next.address === route.get().address ? 'replaceState' : write](null, '', next.address);
      route.set(next);
      return true;
    } catch (error) {
      for (const listener of failed) listener(address, error as Error);
      return false;
    }
  };
  const onPopState = () => void go(location.href);
  addEventListener('popstate', onPopState);

  return {
    get: route.get,
    subscribe: route.subscribe,
    push: (address) => go(address, 'pushState'),
    replace: (address) => go(address, 'replaceState'),
    prefetch: (address) =>
      void find(address)
        ?.load()
        .catch(() => {}),
    onFailed(listener) {
      failed.add(listener);
      return () => failed.delete(listener);
    },
    close: () => removeEventListener('popstate', onPopState),
  };
}
