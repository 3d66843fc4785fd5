/*
 * Covers both steps from a link to a packaged page: `normalizeAppRoute` reduces a link to a route
 * or refuses it, and `packagedRoute` turns guild paths into their pattern with the ids in the
 * query.
 */
import { describe, expect, test } from 'vitest';
import { normalizeAppRoute, packagedRoute } from './routes.ts';

describe('app routes', () => {
  test.each([
    ['  discover ', 'discover'],
    ['/channels/12/34?a=1#b', 'channels/12/34?a=1#b'],
    ['//discover', 'discover'],
    ['zovo://chat', 'chat'],
    ['zovo://./discover?tab=2', 'discover?tab=2'],
    ['zovo://../secret', undefined],
    ['zovo://.hidden', undefined],
    ['zovo://javascript:alert(1)', undefined],
    ['https://zovo.example/service-order?id=1#a', 'service-order?id=1#a'],
    ['https://zovo.example/', undefined],
    ['data:text/html,x', undefined],
    ['ftp://zovo.example/discover', undefined],
    ['', undefined],
  ])('the link "%s" leads to %s', (link, route) => {
    expect(normalizeAppRoute(link)).toBe(route);
  });

  // In the second row the path's 12 replaces the query's 9 in place, so `x=1` stays behind it.
  // '%zz' can't be decoded, so that route comes back unchanged.
  test.each([
    [
      'channels/12/34?university_visitor=1',
      'channels/[guildId]/[channelId]?university_visitor=1&guildId=12&channelId=34',
    ],
    ['channels/12?guildId=9&x=1#top', 'channels/[guildId]?guildId=12&x=1#top'],
    ['channels/%E4%B8%80', 'channels/[guildId]?guildId=%E4%B8%80'],
    ['channels/[guildId]?guildId=12', 'channels/[guildId]?guildId=12'],
    ['channels/%zz/34', 'channels/%zz/34'],
    ['channels/1/2/3', 'channels/1/2/3'],
    ['discover?tab=2', 'discover?tab=2'],
  ])('the route %s is packaged as %s', (route, packaged) => {
    expect(packagedRoute(route)).toBe(packaged);
  });
});
