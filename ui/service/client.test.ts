// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { serialLane } from '../kit/flow.ts';

const stored = () => [localStorage.getItem('zovo_access_token'), localStorage.getItem('zovo_refresh_token')];

/** A mock service with single-use refresh tokens; `answer` handles every request except the refresh. */
const service = {
  access: '',
  refresh: '',
  refreshes: 0,
  received: [] as { method: string; url: string; authorization: string | null; body: string }[],
  answer: (): Response => Response.json({ code: 0, data: 'here' }),
  renew: (): Response => {
    service.access += '+';
    service.refresh += '+';
    return Response.json({ code: 0, data: { access_token: service.access, refresh_token: service.refresh } });
  },
  async fetch(input: Request | string, init?: RequestInit): Promise<Response> {
    const request = new Request(input, init);
    request.signal.throwIfAborted();
    const url = request.url.slice('http://127.0.0.1:4810'.length);
    const body = await request.text();
    if (url === '/api/auth/refresh') {
      service.refreshes += 1;
      return JSON.parse(body).refresh_token === service.refresh ? service.renew() : new Response('', { status: 401 });
    }
    const authorization = request.headers.get('Authorization');
    service.received.push({ method: request.method, url, authorization, body });
    if (authorization === `Bearer ${service.access}`) return service.answer();
    return Response.json({ code: 401, message: '请先登录' }, { status: 401 });
  },
};
const initial = { ...service };
const auth = { logout: vi.fn(), syncAuthToken: vi.fn() };

/** Each window has its own modules; storage and locks are shared. */
async function openWindow() {
  vi.resetModules();
  const [{ client }, { getApiUserInfo }, { getApiBanners }] = await Promise.all([
    import('./client.ts'),
    import('./operations/user.ts'),
    import('./operations/platform/banners.ts'),
  ]);
  return { client, getApiUserInfo, getApiBanners };
}

beforeEach(() => {
  Object.assign(service, initial, { access: 'new', refresh: 'once', received: [] });
  localStorage.clear();
  localStorage.setItem('zovo_access_token', 'expired');
  localStorage.setItem('zovo_refresh_token', 'once');
  const inTurn = serialLane();
  vi.stubGlobal('fetch', service.fetch);
  vi.stubGlobal('auth', auth);
  vi.stubGlobal('navigator', { locks: { request: (_: string, work: () => Promise<unknown>) => inTurn(work) } });
  vi.clearAllMocks();
});
afterEach(() => vi.unstubAllGlobals());

describe('an expired access token', () => {
  it.each([
    ['under a lock', 1],
    ['independently, without Web Locks', 2],
  ])('fails no request when two windows refresh %s', async (_, refreshes) => {
    if (refreshes > 1) vi.stubGlobal('navigator', {});
    const windows = [await openWindow(), await openWindow()];
    const answers = await Promise.all(Array.from({ length: 10 }, (_, i) => windows[i % 2]?.getApiUserInfo()));
    expect(answers.map((answer) => answer?.data.data)).toEqual(Array(10).fill('here'));
    expect(service.refreshes).toBe(refreshes);
    expect(stored()).toEqual(['new+', 'once+']);
    expect(auth.logout).not.toHaveBeenCalled();
  });

  it('replays the request unchanged, and only once', async () => {
    const { client } = await openWindow();
    service.answer = () => Response.json({ code: 401 }, { status: 401 });
    await expect(client.post({ url: '/api/rooms', body: { name: '五排' } })).rejects.toEqual({
      code: 401,
      status: 401,
    });
    const sent = { method: 'POST', url: '/api/rooms', body: '{"name":"五排"}' };
    expect(service.received).toEqual([
      { ...sent, authorization: 'Bearer expired' },
      { ...sent, authorization: 'Bearer new+' },
    ]);
    expect(service.refreshes).toBe(1);
  });

  it('doesn’t replay a request that its caller has aborted meanwhile', async () => {
    const { client } = await openWindow();
    const caller = new AbortController();
    const { renew } = service;
    service.renew = () => {
      caller.abort();
      return renew();
    };
    const answer = client.post({ url: '/api/rooms', signal: caller.signal });
    await expect(answer).rejects.toMatchObject({ name: 'AbortError' });
    expect(service.received).toHaveLength(1);
  });

  it.each([undefined, 408, 429, 500, 502])(
    'keeps the session while the refresh is answered with %s',
    async (status) => {
      const { getApiUserInfo } = await openWindow();
      const { renew } = service;
      service.renew = () => {
        if (!status) throw new TypeError('Failed to fetch');
        return new Response('', { status });
      };
      await expect(getApiUserInfo()).rejects.toBeInstanceOf(TypeError);
      service.renew = renew;
      expect((await getApiUserInfo()).data.data).toBe('here');
      expect(auth.logout).not.toHaveBeenCalled();
    },
  );

  it.each<[string, () => Response]>([
    ['refused', () => new Response('', { status: 401 })],
    ['answered without tokens', () => Response.json({ code: 0, data: {} })],
    ['answered without data', () => Response.json({ code: 1 })],
    ['answered with a page', () => new Response('<html>')],
  ])('ends the session when the refresh is %s, and signs out once', async (_, renew) => {
    service.renew = renew;
    const { getApiUserInfo } = await openWindow();
    for (let i = 0; i < 3; i += 1) await expect(getApiUserInfo()).rejects.toMatchObject({ status: 401 });
    expect(stored()).toEqual([null, null]);
    expect(service.refreshes).toBe(1);
    expect(auth.logout).toHaveBeenCalledTimes(1);
  });

  it('adopts the session of a login in another window, which may arrive a moment later', async () => {
    localStorage.clear();
    const request = (_: string, refresh: () => Promise<unknown>) => {
      const refreshed = refresh();
      localStorage.setItem('zovo_access_token', 'new');
      localStorage.setItem('zovo_refresh_token', 'once');
      return refreshed;
    };
    vi.stubGlobal('navigator', { locks: { request } });
    const { getApiUserInfo } = await openWindow();
    expect((await getApiUserInfo()).data.data).toBe('here');
    expect(auth.logout).not.toHaveBeenCalled();
  });

  it('keeps the user signed out after a sign-out during the refresh', async () => {
    const { getApiUserInfo } = await openWindow();
    const { renew } = service;
    service.renew = () => {
      localStorage.clear();
      return renew();
    };
    await expect(getApiUserInfo()).rejects.toMatchObject({ status: 401 });
    expect(stored()).toEqual([null, null]);
  });
});

describe('requests and responses', () => {
  it('encodes paths, queries and headers as the service expects', async () => {
    localStorage.setItem('zovo_access_token', 'new');
    const { client, getApiBanners } = await openWindow();
    await client.get({
      url: '/api/rooms/{id}',
      path: { id: 'a/b' },
      query: { tags: ['上分', 'b&c'], range: { from: 1 }, empty: undefined, full: false },
    });
    service.access = 'newer';
    await getApiBanners();
    expect(service.received).toMatchObject([
      {
        url: '/api/rooms/a%2Fb?tags=%E4%B8%8A%E5%88%86&tags=b%26c&range[from]=1&full=false',
        authorization: 'Bearer new',
      },
      // A public operation is sent without the token; if the service demands one, it gets a fresh one.
      { url: '/api/banners', authorization: null },
      { url: '/api/banners', authorization: 'Bearer newer+' },
    ]);
  });

  it('returns successful responses and throws refusals', async () => {
    localStorage.setItem('zovo_access_token', 'new');
    const { getApiUserInfo } = await openWindow();
    const outcome = (answer: () => Response) => {
      service.answer = answer;
      return getApiUserInfo().then(
        ({ data }) => data,
        (error) => ({ thrown: error }),
      );
    };
    expect(await outcome(() => new Response(null, { status: 204 }))).toEqual({});
    expect(await outcome(() => new Response('好', { headers: { 'Content-Type': 'text/plain' } }))).toBe('好');
    expect(await outcome(() => Response.json({ code: 1, message: '满员' }, { status: 500 }))).toEqual({
      thrown: { code: 1, message: '满员', status: 500 },
    });
    expect(await outcome(() => new Response('Bad Gateway', { status: 502 }))).toEqual({ thrown: 'Bad Gateway' });
    expect(await outcome(() => new Response('', { status: 502 }))).toEqual({ thrown: {} });
  });

  it.each<[string, () => Response, unknown]>([
    ['no content', () => new Response(null, { status: 204 }), undefined],
    ['an empty text', () => new Response(''), undefined],
    ['a null payload', () => Response.json({ code: 0, data: null }), null],
    ['nulls in the payload', () => Response.json({ data: { a: null, b: [null, { c: null }, 0] } }), { b: [{}, 0] }],
    ['a refusal', () => Response.json({ code: 7, message: '满员' }), 'failed: 满员'],
    ['a proxy’s HTML page', () => new Response('<html>'), 'failed: 重置失败'],
    ['a list', () => Response.json([]), 'failed: 重置失败'],
    ['a file', () => new Response('PNG', { headers: { 'Content-Type': 'image/png' } }), 'failed: 重置失败'],
  ])('answerOf reads %s', async (_, answer, expected) => {
    localStorage.setItem('zovo_access_token', 'new');
    const { getApiUserInfo } = await openWindow();
    const { answerOf, getErrorMessage } = await import('./client.ts');
    service.answer = answer;
    const read = answerOf(getApiUserInfo()).catch((error) => `failed: ${getErrorMessage(error, '重置失败')}`);
    expect(await read).toStrictEqual(expected);
  });
});

describe('a service that hangs', () => {
  afterEach(() => vi.useRealTimers());
  const never = () => new Promise<Response>(() => {});

  it.each<[string, (url: string) => Response | Promise<Response>]>([
    ['before the response', never],
    ['in the middle of a response', () => new Response(new ReadableStream())],
    ['at the refresh', (url) => (url.endsWith('/refresh') ? never() : new Response('', { status: 401 }))],
  ])('%s times out the request, keeps the session and allows the next request', async (_, answer) => {
    const { getApiUserInfo } = await openWindow();
    vi.useFakeTimers();
    let signal: AbortSignal | null | undefined;
    vi.stubGlobal('fetch', async (input: Request | string, init: RequestInit) => {
      signal = init.signal;
      return answer(typeof input === 'string' ? input : input.url);
    });
    const failed = expect(getApiUserInfo()).rejects.toMatchObject({ name: 'TimeOutError' });
    await vi.advanceTimersByTimeAsync(31_000);
    await failed;
    expect(signal?.aborted).toBe(true);
    expect(auth.logout).not.toHaveBeenCalled();

    vi.useRealTimers();
    vi.stubGlobal('fetch', service.fetch);
    expect((await getApiUserInfo()).data.data).toBe('here');
  });
});
