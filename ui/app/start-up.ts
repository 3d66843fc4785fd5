/** The main window's start-up: claims the session, preloads the first screen's data and images, and reports ready. */
import type { QueryClient, QueryKey } from '@tanstack/react-query';
import { decodePicture } from '../kit/display/large-pictures.ts';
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

/** The maximum number of preloaded images. */
const IMAGES = 96;

export function createStartUp(cache: QueryClient, clock: Clock = systemClock) {
  const signedIn = createStore(hasToken());
  let preload: Promise<void> | undefined;
  let readySent = false;

  /** Starts fetching the first screen's data once there is a session. */
  const begin = async () => {
    signedIn.set(await claimSession());
    if (!signedIn.get()) return;
    preload ??= runStartupPreload(cache, clock).catch((error) =>
      console.warn('[startup-preload] 首屏预加载失败，页面将按正常策略重试:', error),
    );
  };

  return {
    /** Pages that need a session wait for this: an early unauthorised request would end the session being claimed. */
    signedIn,
    begin,
    /** Called for each page that needs a session. */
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
  // Slow requests continue in the background.
  await withTimeOut(8000, () => all, clock).catch(() => {});
  await warmStartupImages(startupImages(cache), clock);
}

const listIn = (record: unknown, name: string) => listOf(Object(record)[name]);
const fields = (record: unknown, ...names: string[]): unknown[] => names.map((name) => Object(record)[name]);

/** The first screen's images, in display order. */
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

/** Loads and decodes the images in parallel, each for at most 3 s; failures are ignored. */
async function warmStartupImages(addresses: string[], clock: Clock): Promise<void> {
  const warm = (address: string) => {
    const image = new Image();
    image.src = address;
    return decodePicture(image);
  };
  await Promise.all(addresses.map((address) => withTimeOut(3000, () => warm(address), clock).catch(() => {})));
}
