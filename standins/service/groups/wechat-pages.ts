// The WeChat sign-in pages: the widget's script, the code to scan, and the callback that notifies the login page.
import { html, raw } from 'hono/html';
import { group } from '../api.ts';
import { PAGES } from '../origins.ts';
import { KNOWN_WECHAT } from '../seed/people.ts';

/**
 * Runs in the login page, not here. It finds the service's origin from the script tag whose
 * address ends in `/wechat/login.js`, so the page must load it under that path, and it replaces
 * whatever the container element held.
 */
const WIDGET = `
globalThis.WxLogin = function WxLogin({ id, appid, scope, redirect_uri, state, style }) {
  const frame = document.createElement('iframe');
  const origin = new URL(document.querySelector('script[src$="/wechat/login.js"]').src).origin;
  frame.src = origin + '/wechat/scan?appid=' + appid + '&scope=' + scope + '&redirect_uri=' + redirect_uri
    + '&state=' + state + '&style=' + (style ?? 'black');
  frame.width = '300';
  frame.height = '400';
  frame.style.border = '0';
  document.getElementById(id).replaceChildren(frame);
};
`;

/** A square of dots that looks like a QR code but encodes nothing. */
function dots(): string {
  // Three nested squares of 7, 5 and 3 cells in one path. The even-odd rule fills the outer one,
  // leaves the middle one open and fills the inner one, which gives the ring and core of a QR
  // corner.
  const finder = (x: number, y: number) => `<path d="M${x} ${y}h7v7h-7zm1 1v5h5v-5zm1 1h3v3h-3z" fill-rule="evenodd"/>`;
  let cells = '';
  // Walks the 25 × 25 grid row by row: place 27 is column 2 of row 1.
  for (let place = 0; place < 625; place++) {
    const [x, y] = [place % 25, Math.floor(place / 25)];
    // Keeps 8 × 8 cells free in three corners: the 7 cells of the finder and a gap of one.
    const corner = (x < 8 || x > 16) && y < 8 ? true : x < 8 && y > 16;
    // A fixed formula instead of chance, so the picture is the same each time. Cell (10, 2) gives
    // 70 + 26 + 60 = 156, remainder 1, and is drawn; cell (9, 0) gives 63, remainder 3, and stays
    // blank.
    if (!corner && (x * 7 + y * 13 + x * y * 3) % 5 < 2) cells += `<path d="M${x} ${y}h1v1h-1z"/>`;
  }
  return `<svg viewBox="0 0 25 25" width="180" height="180" fill="#16181d">${finder(0, 0)}${finder(18, 0)}${finder(0, 18)}${cells}</svg>`;
}

/**
 * `html` escapes plain strings, so content with markup must itself come from `html` or `raw`.
 */
const page = (title: string, content: unknown) => html`<!doctype html>
  <html lang="zh-CN">
    <meta charset="utf-8" />
    <title>${title}</title>
    <style>
      body { margin: 0; font: 14px/1.6 'Noto Sans SC', 'Microsoft YaHei', sans-serif; color: #c9ced7; text-align: center }
      .code { display: inline-block; margin: 24px 0 12px; padding: 12px; background: #fff; border-radius: 12px }
      a { display: block; margin: 8px auto; width: 204px; padding: 8px 0; border-radius: 8px; color: #fff; background: #2a2c33; text-decoration: none }
    </style>
    ${content}
  </html>`;

export default group((api) => {
  api.web.get('/wechat/login.js', (context) => context.body(WIDGET, 200, { 'content-type': 'text/javascript' }));

  api.web.get('/wechat/scan', (context) => {
    // A relative address is resolved against this request, and without one the service's own
    // callback page is used. Query parameters already in the address are kept.
    const target = new URL(context.req.query('redirect_uri') ?? '/wechat/callback', context.req.url);
    target.searchParams.set('state', context.req.query('state') ?? '');
    // Changes the shared `target` and returns its address as a string at once, so the second
    // call's code doesn't affect the first link.
    const scanned = (account: string) => {
      target.searchParams.set('code', account);
      return target.href;
    };
    // The first link stands for an account known from the seed data. The second makes its name
    // from the current time, so it normally leads to binding a phone number.
    return context.html(
      page(
        '微信登录',
        html`<div class="code">${raw(dots())}</div>
          <a href="${scanned(KNOWN_WECHAT)}">扫码：已绑定的微信</a>
          <a href="${scanned(`wechat-${Date.now()}`)}">扫码：新的微信</a>`,
      ),
    );
  });

  // The page's script trades the code and state for a sign-in result and posts it to the parent
  // window, but only if `bridge_origin` matches `PAGES`. Code 0 passes the data on, another code
  // passes the message as an error, and the state goes along so the receiver can match the answer.
  api.web.get('/wechat/callback', (context) =>
    context.html(
      page(
        '微信登录',
        html`<p>正在登录…</p>
          <script>
            const query = new URLSearchParams(location.search);
            const target = query.get('bridge_origin') ?? '';
            const tell = (result) =>
              parent.postMessage({ source: 'zovo-wechat-callback', state: query.get('state'), ...result }, target);
            if (${raw(String(PAGES))}.test(target))
              fetch('/api/auth/wechat/callback?' + new URLSearchParams({ code: query.get('code'), state: query.get('state') }))
                .then((answer) => answer.json())
                .then(({ code, message, data }) => tell(code === 0 ? { data } : { error: message }))
                .catch(() => tell({ error: '微信登录失败' }));
          </script>`,
      ),
    ),
  );
});
