/**
 * Builds the splash's HTML as one string, with its styles inline and a quote picked at random for
 * each call. The page has no script of its own: its animations are CSS, and splash.ts starts the
 * fade-out by adding the class `is-leaving` to the body.
 */
const SPLASH_QUOTES = [
  ['找对的人，开黑的局，从此告别单排！', 'Zovo'],
  ['一个人能开局，一群人才叫开黑。', 'Zovo 社区'],
  ['今晚不问段位，只问还缺几个人。', 'Zovo 社区'],
  ['胜负会被忘记，并肩作战的人不会。', 'Zovo 社区'],
  ['游戏会结束，默契不会掉线。', 'Zovo 社区'],
  ['好队友不只报点，也接得住你的每一次失误。', 'Zovo 社区'],
] as const;

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };
/**
 * One pass over the text, so the `&` of an inserted entity isn't escaped again: `<` gives `&lt;`,
 * not `&amp;lt;`.
 */
const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (sign) => escapes[sign] as string);

/**
 * The body's 260 ms opacity transition must match `FADE_MS` in splash.ts, which destroys the
 * window after that time. The body has no background, so the transparent window shows through
 * around the rounded corners of `main`.
 */
const STYLE = `
* { box-sizing: border-box; margin: 0 }
body { height: 100vh; overflow: hidden; transition: opacity 260ms ease; user-select: none;
  font: 14px/1.5 "HarmonyOS Sans SC", "PingFang SC", "Microsoft YaHei UI", "Noto Sans CJK SC", sans-serif }
body.is-leaving { opacity: 0 }
main { position: relative; height: 100%; border-radius: 18px; background: #0d0e10; color: #e8e8e8; overflow: hidden;
  display: flex; flex-direction: column; align-items: center; -webkit-app-region: drag }
main::before { content: ""; position: absolute; inset: 0; mask: linear-gradient(#000, transparent 78%);
  background: linear-gradient(#ffffff0a 1px, transparent 1px) 0 0 / 32px 32px,
    linear-gradient(90deg, #ffffff0a 1px, transparent 1px) 0 0 / 32px 32px }
.mark { width: 184px; height: 64px; margin-top: 128px; position: relative; animation: appear 520ms ease both;
  font-size: 52px; font-weight: 800; line-height: 60px; text-align: center }
.dots { display: flex; gap: 10px; margin-top: 14px }
.dots i { width: 6px; height: 6px; border-radius: 50%; background: #00d3dd; opacity: .25;
  animation: pulse 1200ms ease-in-out infinite }
blockquote { margin-top: 66px; max-width: min(600px, 100% - 96px); font-size: 21px; font-weight: 600;
  animation: appear 480ms ease 180ms both }
footer { margin-top: 6px; text-align: right; color: #b0b3b8; font-size: 14px; font-weight: 400 }
@keyframes appear { from { opacity: 0 } }
@keyframes pulse { 30% { opacity: 1 } 60% { opacity: .25 } }
@media (prefers-reduced-motion: reduce) { *, body { animation: none !important; transition: none } }
`;

/** The self-contained HTML of the splash. Without the wordmark image it shows the name as text. */
export function buildSplashHtml(wordmark: string | undefined): string {
  // `Math.random()` stays below 1, so the index stays within the list: with six quotes, 0.99 gives
  // 5.
  const [text, author] = SPLASH_QUOTES[Math.floor(Math.random() * SPLASH_QUOTES.length)] as readonly [string, string];
  // Delays of 0, 120, 240, 360 and 480 ms make the pulse run from left to right.
  const dots = [0, 1, 2, 3, 4].map((place) => `<i style="animation-delay:${place * 120}ms"></i>`).join('');
  // The wordmark goes in unescaped because it is SVG markup; the quote and its author are plain
  // text.
  return `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<title>Zovo</title>
<style>${STYLE}</style>
<body>
<main aria-label="Zovo 正在启动">
<div class="mark" role="img" aria-label="Zovo">${wordmark ?? 'zovo'}</div>
<div class="dots" aria-hidden="true">${dots}</div>
<blockquote>${escapeHtml(text)}<footer>— ${escapeHtml(author)}</footer></blockquote>
</main>
</body>
</html>`;
}
