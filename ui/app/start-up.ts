/** How the main window comes up: the session handed over at the login, the first screen's data, its images, ready. */
import type { QueryClient, QueryKey } from '@tanstack/react-query';
import { type Clock, systemClock, withTimeOut } from '../kit/flow.ts';
import { listOf } from '../kit/record.ts';
import type { Router } from '../kit/router.ts';
import { createStore } from '../kit/store.ts';
import { desktop } from '../service/desktop.ts';
import * as first from '../service/first-screen.ts';
import { cdnUrl } from '../service/pictures/cdn-url.ts';
import { loadAhead } from '../service/query-client.ts';
import { clientBootstrapQuery, featureFlagsQuery } from '../service/runtime-config.ts';
import { currentUserQuery } from '../service/session/current-user.ts';
import { hasToken } from '../service/session/tokens.ts';
import { claimSession } from './session.ts';

/** The most images that are loaded ahead. */
const IMAGES = 96;

export function createStartUp(cache: QueryClient, clock: Clock = systemClock) {
  const signedIn = createStore(hasToken());
  let preload: Promise<void> | undefined;
  let readySent = false;

  /** Asks for what the first screen shows, once there is a session. */
  const begin = async () => {
    signedIn.set(await claimSession());
    if (!signedIn.get()) return;
    preload ??= runStartupPreload(cache, clock).catch((error) =>
      console.warn('[startup-preload] 首屏预加载失败，页面将按正常策略重试:', error),
    );
  };

  return {
    /** No page that needs a session is drawn before: its first refused request would end the one on its way. */
    signedIn,
    begin,
    /** For each page that needs a session. */
    async arrive(router: Pick<Router, 'replace'>): Promise<void> {
      await begin();
      if (!signedIn.get()) {
        if (desktop.auth) desktop.auth.logout();
        else void router.replace('/login');
        return;
      }
      await preload;
      if (readySent) return;
      readySent = true;
      desktop.startup?.ready();
    },
  };
}

/** Fills the cache with the first screen's data, for 8 s at most, and loads its images. */
async function runStartupPreload(cache: QueryClient, clock: Clock): Promise<void> {
  const all = Promise.all([
    loadAhead(cache, currentUserQuery),
    loadAhead(cache, first.myGuildsQuery),
    loadAhead(cache, first.presenceStatusQuery),
    loadAhead(cache, first.officialGamesQuery),
    loadAhead(cache, first.officialGuildsQuery),
    loadAhead(cache, first.communityGuildsQuery),
    loadAhead(cache, first.openRoomsQuery()),
    loadAhead(cache, first.lobbyBannersQuery),
    loadAhead(cache, clientBootstrapQuery),
    loadAhead(cache, featureFlagsQuery),
  ]);
  // What is late goes on loading behind the window.
  await withTimeOut(8000, () => all, clock).catch(() => {});
  await warmStartupImages(startupImages(cache), clock);
}

const listIn = (record: unknown, name: string) => listOf(Object(record)[name]);
const fields = (record: unknown, ...names: string[]): unknown[] => names.map((name) => Object(record)[name]);

/** The images of the first screen, those that are seen first in front. */
export function startupImages(cache: QueryClient): string[] {
  const cached = (query: { queryKey: QueryKey }): unknown => cache.getQueryData(query.queryKey);
  const official = listIn(cached(first.officialGuildsQuery), 'list').slice(0, 6);
  const community = listIn(cached(first.communityGuildsQuery), 'list').slice(0, 8);
  const rooms = Object(cached(first.openRoomsQuery())).data;
  const openRooms = Array.isArray(rooms) ? rooms : listIn(rooms, 'list');
  const covers = ['cover_image', 'discover_cover_image', 'avatar'];
  const keys = [
    ...fields(Object(cached(currentUserQuery)).data, 'avatar', 'cover'),
    ...listOf(cached(first.lobbyBannersQuery)).flatMap((banner) => fields(banner, 'image_url', 'tag_icon')),
    ...listOf(cached(first.myGuildsQuery)).flatMap((guild) => fields(guild, 'avatar')),
    ...official.flatMap((guild) => [...fields(guild, ...covers), ...listIn(guild, 'member_avatars').slice(0, 3)]),
    // With few rooms the lobby shows communities in their place.
    ...(openRooms.length < 10
      ? community.flatMap((guild) => fields(guild, ...covers))
      : openRooms
          .slice(0, 8)
          .flatMap((room) => [
            ...fields(room, 'game_cover_url', 'owner_avatar'),
            ...listIn(room, 'members').flatMap((member) => fields(member, 'avatar')),
          ])),
  ];
  const images = keys.flatMap((key) => (typeof key === 'string' && key.trim() ? cdnUrl(key.trim()) : []));
  return [...new Set(images)].slice(0, IMAGES);
}

/** Loads and decodes them side by side, each for 3 s at most; a broken one is no trouble. */
async function warmStartupImages(addresses: string[], clock: Clock): Promise<void> {
  const warm = (address: string) => {
    const image = new Image();
    image.src = address;
    return image.decode();
  };
  await Promise.all(addresses.map((address) => withTimeOut(3000, () => warm(address), clock).catch(() => {})));
}
