// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { createRoot } from 'react-dom/client';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { queryClient } from '../../service/query-client.ts';
import { type GuildSearch, useGuildSearch } from './guild-search.ts';

/**
 * Search stores the hook's result here on each render, so that the test can read it outside React.
 */
let found: GuildSearch | undefined;
function Search() {
  found = useGuildSearch('abc123');
  return null;
}

describe('the guild search', () => {
  test('clears earlier results when the same search later fails', async () => {
    // With each request failing, the first results can come only from the cache.
    vi.stubGlobal('fetch', async () => Response.json({ code: 404 }, { status: 404 }));
    const server = { id: '1', name: '夜猫子' };
    // The keys must equal those the hook builds. Data set just now counts as fresh, so mounting
    // alone fetches nothing.
    queryClient.setQueryData(['guilds', 'search', 'abc123'], [server]);
    queryClient.setQueryData(['guildInvite', 'search', 'abc123'], { server, target_url: '/channels/1' });
    const root = createRoot(document.createElement('div'));
    onTestFinished(() => root.unmount());
    root.render(
      <QueryClientProvider client={queryClient}>
        <Search />
      </QueryClientProvider>,
    );
    await vi.waitFor(() => expect(found).toMatchObject({ guilds: [server], invite: { server } }));
    // Refetches both mounted queries. Their failure leaves the old data in the cache, and the hook
    // has to hide it.
    await queryClient.invalidateQueries();
    await vi.waitFor(() => expect(found).toMatchObject({ guilds: [], invite: undefined, inviteInvalid: true }));
  });
});
