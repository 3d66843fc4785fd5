// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { findButton, testRoot } from '../../../kit/test-dom.ts';
import { queryClient } from '../../../service/query-client.ts';
import { settings } from '../../../service/settings.ts';
import type { CommunityPost } from '../post.ts';
import { CommunityPostDetail } from './post-detail.tsx';

afterEach(() => vi.unstubAllGlobals());

test.each([
  ['https://zovo.example/channels/101?a=1#b', '', 'https://zovo.example/channels/101?a=1#b'],
  ['app://./channels/101?a=1#b', '', 'https://api.example/channels/101?a=1#b'],
  ['app://./channels/101?a=1#b', 'https://zovo.example/web/', 'https://zovo.example/web/channels/101?a=1#b'],
])('sharing from %s, with the web version at %j, copies %s', async (page, web, link) => {
  const writeText = vi.fn(async () => {});
  vi.stubGlobal('fetch', async () => Response.json({ code: 1 }));
  // A URL object has the pathname, search and hash that the share button reads, so it can take the
  // place of location.
  vi.stubGlobal('location', new URL(page));
  vi.stubGlobal('navigator', { clipboard: { writeText } });
  // Unstubbing the globals doesn't restore settings, so each row sets both addresses.
  Object.assign(settings, { WEB_BASE_URL: web, SERVICE_BASE_URL: 'https://api.example' });
  const post = { id: '1', title: '公告', content: '' } as CommunityPost;
  await act(async () =>
    testRoot().render(
      <QueryClientProvider client={queryClient}>
        <CommunityPostDetail item={post} guildId="preview:101" onClose={() => {}} />
      </QueryClientProvider>,
    ),
  );
  // The label changes only after the clipboard write has resolved, which the awaited act lets
  // happen.
  await act(async () => findButton('分享')?.click());
  expect(writeText).toHaveBeenCalledWith(link);
  expect(findButton('已复制')).toBeDefined();
});
