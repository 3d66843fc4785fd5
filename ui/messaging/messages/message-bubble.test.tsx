// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act, type ReactNode } from 'react';
import type { Root } from 'react-dom/client';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { type Router, RouterProvider } from '../../kit/router.ts';
import { testRoot } from '../../kit/test-dom.ts';
import { buildInviteLink } from '../../service/guild/guild-invite.ts';
import { getApiGuildInviteLinksByCodeQueryKey } from '../../service/operations/guild-invite-links.ts';
import { queryClient } from '../../service/query-client.ts';
import type { ChatMessage } from '../formats/chat-message.ts';
import { buildCompanionShareUrl } from '../formats/companion-share.ts';
import { ImagePreviewOverlay } from './image-preview-overlay.tsx';
import { MessageBubble } from './message-bubble.tsx';

/**
 * These mocks are shared by the tests and the hooks below don't clear their calls, so a test that
 * counts calls after an earlier one must clear the mock itself.
 */
const push = vi.fn(async () => true);
const openInMain = vi.fn();
const open = vi.fn();
let root: Root;

beforeEach(() => {
  vi.useFakeTimers();
  // A request that the seeded query cache doesn't satisfy gets this answer instead of reaching the
  // network.
  vi.stubGlobal('fetch', async () => Response.json({ code: 1 }));
  vi.stubGlobal('externalLink', { open });
  root = testRoot();
});
afterEach(async () => {
  // Unmounting comes first, so that effect cleanups still run against the stubs and the fake
  // clock.
  await act(() => root.unmount());
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/**
 * The async act waits for effects and settled promises before a test looks at the page. The router
 * has only a push method, so a component that needs more of it fails here.
 */
const draw = (drawn: ReactNode) =>
  act(async () =>
    root.render(
      <RouterProvider value={{ push } as unknown as Router}>
        <QueryClientProvider client={queryClient}>{drawn}</QueryClientProvider>
      </RouterProvider>,
    ),
  );
/**
 * Repeated calls render into the same root with the same id, so a second call updates the mounted
 * bubble instead of creating a new one.
 */
const show = (message: Partial<ChatMessage>) =>
  draw(<MessageBubble message={{ id: '1', type: 'text', avatar: '', ...message }} />);
/**
 * Reads the whole body, which includes overlays in portals. Text from neighbouring elements is
 * joined without spaces, so the expected strings below run together.
 */
const page = () => document.body.textContent ?? '';
const find = (selector: string) => document.querySelector<HTMLElement>(selector);
/**
 * A missing target is skipped silently, so a wrong selector shows up only in a later assertion.
 */
const click = (target: string | HTMLElement | null) =>
  act(async () => (typeof target === 'string' ? find(target) : target)?.click());

describe('message bubble', () => {
  // Each row gives the text, a selector and the content expected there; undefined means that no
  // element may match. The last selector leaves out the avatar, which is also an img.
  test.each([
    ['**八点！**别迟到', 'strong', '八点！'],
    ['- [x] 眼', 'li:has(input:checked)', '眼'],
    ['<b>粗</b>', 'p', '<b>粗</b>'],
    ['一\n二', 'p:has(br)', '一二'],
    ['看 https://zovo.example/map，快来', 'a[href="https://zovo.example/map"]', 'https://zovo.example/map'],
    ['在 www.zovo.example/a 上', 'a[href="http://www.zovo.example/a"]', 'www.zovo.example/a'],
    ['[信](mailto:a@zovo.example)', 'a[href="mailto:a@zovo.example"]', '信'],
    ['[脚本](javascript:alert(1))', 'a', undefined],
    ['[设置](/settings)', 'a', undefined],
    ['[应用](zovo://channels/1)', 'a', undefined],
    ['![]( )', 'img[src]:not([src*="avatar"])', undefined],
  ])('renders the text %s', async (content, selector, text) => {
    await show({ content });
    expect(find(selector)?.textContent).toBe(text);
  });

  // Each text is short for the work it would cause. The table, for example, has 250 columns and
  // 260 body rows, or 65,000 cells, from about 1,500 characters.
  test.each([
    ['deep emphasis', `${'~~a '.repeat(1400)}${'a~~ '.repeat(1400)}`],
    ['deep quotes', `${'>'.repeat(30)} a`],
    ['a table of empty cells', `${'|a'.repeat(250)}\n${'|-'.repeat(250)}\n${'a\n'.repeat(260)}`],
    ['many pictures', '![](a)'.repeat(100)],
    ['an unbroken run of URLs', `_${'https://zovo.example/a'.repeat(500)}`],
  ])('%s from a peer is shown as plain text', async (_, content) => {
    await show({ content });
    expect(find('p')?.textContent).toBe(content);
    // No child elements means that nothing in the text was formatted.
    expect(find('p *')).toBeNull();
  });

  test('a picture inside a link opens only its preview', async () => {
    // The outer address must not survive as a link, while the picture inside it stays clickable.
    await show({ content: '[![](https://zovo.example/a.png)](https://hidden.example)' });
    expect(find('a')).toBeNull();
    await click('[aria-label="预览图片"]');
    expect(find('[aria-label="图片预览"]')).not.toBeNull();
  });

  test('an invite link opens in the main window, any other URL in the browser', async () => {
    // Stands in for the desktop bridge, so that the invite has a main window to open in.
    vi.stubGlobal('appNavigation', { openInMain });
    const invite = buildInviteLink('abc123');
    await show({ content: `${invite} 快来` });
    await click('a');
    expect(openInMain).toHaveBeenCalledExactlyOnceWith('/i/abc123');
    await show({ content: `https://zovo.example/b 快来` });
    await click('a');
    // The single call also proves that the earlier click on the invite didn't reach the browser.
    expect(open).toHaveBeenCalledExactlyOnceWith('https://zovo.example/b');
  });

  test('a card is shown only when it is the whole text', async () => {
    const card = '[gamecard]{"gameName":"星海","value":"阿飞#1"}[/gamecard]';
    await show({ content: card });
    expect(page()).toContain('我的游戏ID阿飞#1');
    // The same card after other words is ordinary text, so its heading must be gone.
    await show({ content: `我的 ${card}` });
    expect(page()).not.toContain('我的游戏ID');

    // Seeding the cache under the card's query key lets it draw without a request.
    queryClient.setQueryData(['companion-detail', 7], {
      id: 7,
      status: 1,
      game: 'lol,pubg,原神,apex',
      recent_views: 1204,
    });
    await show({ content: buildCompanionShareUrl(7) });
    expect(page()).toContain('最近浏览: 1,204');
    // Of the four games, pubg appears under its Chinese name, 原神 as it is, and the fourth only as
    // a count.
    expect(page()).toContain('绝地求生原神+1');
    await click('[aria-label="查看ZOVO 战友的陪玩推荐"]');
    expect(push).toHaveBeenCalledExactlyOnceWith('/discover/?tab=companion-service&coach_id=7');
  });

  test('a companion card discards its data when a refetch fails', async () => {
    const queryKey = ['companion-detail', 8];
    queryClient.setQueryData(queryKey, { id: 8, status: 1, nickname: '阿飞' });
    await show({ content: buildCompanionShareUrl(8) });
    expect(page()).toContain('阿飞');
    // Invalidating refetches the mounted query, which now gets the answer stubbed before each test
    // and counts as failed.
    await act(() => queryClient.invalidateQueries({ queryKey }));
    // Advancing by 0 ms runs timers that are already due and lets pending promises settle, so the
    // failure is drawn.
    await act(() => vi.advanceTimersByTimeAsync(0));
    expect(page()).toContain('陪玩资料暂时无法加载');
  });

  test('a file is downloaded only from an http or https URL', async () => {
    const file = vi.fn(async () => {});
    vi.stubGlobal('download', { file });
    await show({ type: 'file', fileName: 'a.txt', fileUrl: 'file:///etc/passwd' });
    await click('[aria-label="下载"]');
    await show({ type: 'file', fileName: 'a.txt', fileUrl: 'https://zovo.example/a' });
    await click('[aria-label="下载"]');
    // Both clicks are covered by one assertion: had the file address been passed on, there would
    // be two calls.
    expect(file).toHaveBeenCalledExactlyOnceWith('https://zovo.example/a', 'a.txt');
  });

  test('an invite expires while it is shown, and sends a signed-out user to the login', async () => {
    // The key comes from the same helper module as the request, so the seeded invite has the key
    // of a real lookup.
    queryClient.setQueryData(getApiGuildInviteLinksByCodeQueryKey({ path: { code: 'abc123' } }), {
      code: 0,
      data: {
        server: { id: '1', name: '夜猫子' },
        target_url: '/channels/1/2',
        target_type: 'voice_room',
        expires_at: new Date(Date.now() + 5000).toISOString(),
      },
    });
    // Removes the call recorded by the companion card test, which would break the exact count
    // below.
    push.mockClear();
    await show({ type: 'invite_link', inviteLink: buildInviteLink('abc123') });
    expect(page()).toContain('夜猫子开黑语音房前往频道');
    // The invite's action is the last button in the document.
    await click([...document.querySelectorAll('button')].at(-1) ?? null);
    // The invite path /i/abc123 is encoded into the redirect parameter, so the login page can lead
    // back to it.
    expect(push).toHaveBeenCalledExactlyOnceWith('/login?redirect=%2Fi%2Fabc123');
    // The fake clock also drives Date, so this step lands exactly on the expiry time set above
    // without a real wait.
    await act(() => vi.advanceTimersByTimeAsync(5000));
    expect(page()).toContain('邀请链接已失效');
  });

  test('a revoked invite shows as expired after its next lookup', async () => {
    // A different code from the previous test, because both use the same query client and could
    // otherwise share cached data.
    const queryKey = getApiGuildInviteLinksByCodeQueryKey({ path: { code: 'abc456' } });
    queryClient.setQueryData(queryKey, {
      code: 0,
      data: { server: { id: '1', name: '夜猫子' }, target_url: '/channels/1' },
    });
    await show({ type: 'invite_link', inviteLink: buildInviteLink('abc456') });
    expect(page()).toContain('前往频道');
    // Replaced only after the valid invite was drawn, so the refetch is what meets the 404.
    vi.stubGlobal('fetch', async () => Response.json({ code: 404 }, { status: 404 }));
    await act(() => queryClient.invalidateQueries({ queryKey }));
    await act(() => vi.advanceTimersByTimeAsync(0));
    expect(page()).toContain('邀请链接已失效');
  });

  test('the image preview zooms from half to four times the size', async () => {
    const onClose = vi.fn();
    await draw(<ImagePreviewOverlay src="a.png" onClose={onClose} />);
    const press = (key: string, times = 1) =>
      act(async () => {
        // The events go to the window, where the preview listens. All presses fall within one act,
        // so the steps have to add up even without a render between them.
        for (let time = 0; time < times; time += 1) window.dispatchEvent(new KeyboardEvent('keydown', { key }));
      });
    // Two presses already reach 50%, and the other seven must not go below it.
    await press('-', 9);
    expect(page()).toContain('50%');
    // Four steps of 25% from 50% give 150%, which also shows that the extra presses weren't stored
    // up.
    await press('=', 4);
    expect(page()).toContain('150%');
    // At any zoom other than 100% a double-click resets the view.
    await act(async () => find('img')?.dispatchEvent(new MouseEvent('dblclick', { bubbles: true })));
    expect(page()).toContain('100%');
    // Twelve presses would reach 400%, so the rest test the upper limit.
    await press('+', 99);
    expect(page()).toContain('400%');
    await press('Escape');
    expect(onClose).toHaveBeenCalledOnce();
  });
});
