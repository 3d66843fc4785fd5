// @vitest-environment happy-dom
import { afterEach, describe, expect, test, vi } from 'vitest';
import { CompanionApiError, companionError, companionGet } from './companion.ts';
import { companionGameIds, companionGameInfo } from './service-games.ts';
import { connectedVoicePath } from './voice-path.ts';

afterEach(() => vi.unstubAllGlobals());

describe('companion requests and routes', () => {
  test.each([
    ['a refusal', Response.json({ code: 30004, message: '还不是陪玩' }, { status: 404 }), ['还不是陪玩', 30004, 404]],
    ['a refusal inside a 2xx response', Response.json({ code: 7, message: '忙' }), ['忙', 7, undefined]],
    ['an empty error response', new Response('', { status: 502 }), ['读取数据失败', undefined, undefined]],
    ['no network', new TypeError('Failed to fetch'), ['读取数据失败', undefined, undefined]],
  ])('%s becomes a CompanionApiError', async (_, answer, expected) => {
    vi.stubGlobal('fetch', () => (answer instanceof Error ? Promise.reject(answer) : Promise.resolve(answer)));
    const error = await companionGet('/api/coach/profile').catch((failure: unknown) => failure);
    expect(error).toBeInstanceOf(CompanionApiError);
    const { code, status } = error as CompanionApiError;
    expect([companionError(error), code, status]).toEqual(expected);
  });

  test('games are matched by id or name, without duplicates', () => {
    expect(companionGameIds(' Delta, 三角洲行动,DELTA,原神 ,')).toEqual(['delta', '原神']);
    const catalogue = [{ id: 1, name: '原神 ', slug: 'genshin', icon_url: 'https://cdn/a.png' }];
    expect(companionGameInfo('永劫无间')).toMatchObject({ id: 'naraka', icon: '/images/home/imgImage11.webp' });
    expect(companionGameInfo('GENSHIN', catalogue)).toEqual({ id: 'GENSHIN', name: '原神', icon: 'https://cdn/a.png' });
    expect(companionGameInfo('自走棋')).toMatchObject({ name: '自走棋', icon: '/images/discover/icon-all.svg' });
  });

  test.each([
    ['order_12', 'room_order_abc', '/order-voice?order_id=12'],
    ['order_12', 'room_7', '/channels/order_12/room_7'],
    ['a b', 'c/d', '/channels/a%20b/c%2Fd'],
  ])('the voice connection %s %s is shown at %s', (guildId, channelId, path) => {
    expect(connectedVoicePath(guildId, channelId)).toBe(path);
  });
});
