// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { queryClient } from '../../service/query-client.ts';
import { imSession } from '../session/im.ts';
import { EVENTS } from '../session/sdk.ts';
import { removeFriend } from './friend-actions.ts';
import { FriendsPanel } from './friends-panel.tsx';
import { usePeerName } from './peer-name.ts';

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory uses this object. The
 * members made with `vi.fn` can be inspected or reprogrammed by a test.
 */
const cloud = vi.hoisted(() => ({
  on: vi.fn(),
  off() {},
  setLogLevel() {},
  logout() {},
  getConversationList: async () => ({ data: [] }),
  getFriendApplicationList: vi.fn(async () => ({ data: {} })),
  getUserProfile: async () => ({ data: [{ nick: '南瓜' }] }),
  getConversationProfile: vi.fn(),
  deleteFriend: vi.fn(),
  deleteConversation: vi.fn(),
}));
// The real exports stay, among them `EVENTS`, and only the loader is replaced.
vi.mock('../session/sdk.ts', async (original) => ({
  ...(await original<object>()),
  loadChat: async () => ({ create: () => cloud }),
}));
// Each request gets an empty list, so no friend supplies a name.
vi.stubGlobal('fetch', async () => Response.json({ code: 0, data: [] }));
vi.spyOn(console, 'error').mockReturnValue();

/**
 * Plays the SDK's part by calling the ready handler itself. The last registered one is taken,
 * because `cloud.on` still holds the calls of earlier tests.
 */
async function signIn() {
  await imSession.initIM(1);
  cloud.on.mock.calls.findLast(([event]) => event === EVENTS.SDK_READY)?.[1]();
  onTestFinished(imSession.logoutIM);
}

/**
 * Returns a function that waits until the page contains a text, as rendering and requests finish
 * later.
 */
function draw(drawn: ReactNode) {
  const page = document.createElement('div');
  const root = createRoot(page);
  onTestFinished(() => root.unmount());
  root.render(<QueryClientProvider client={queryClient}>{drawn}</QueryClientProvider>);
  return (text: string) => vi.waitFor(() => expect(page.textContent).toContain(text));
}

/**
 * A hook can run only inside a component.
 */
const Name = () => usePeerName('9');

describe('friends and strangers in the chat SDK', () => {
  test('the requests tab stops loading without a connection, and when the SDK fails', async () => {
    const shows = draw(
      <FriendsPanel
        activeTab="requests"
        searchQuery=""
        showAddFriend={false}
        onTabChange={vi.fn()}
        onSelectUser={vi.fn()}
      />,
    );
    await shows('列表里没有任何人');
    // The promise executor runs at once, so `fail` is already the real reject function before
    // sign-in starts the request.
    let fail = (_: Error) => {};
    cloud.getFriendApplicationList.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
    await signIn();
    await shows('加载中...');
    fail(new Error('offline'));
    await shows('列表里没有任何人');
  });

  test.each([
    ['succeeds', [], true, 1],
    ['is refused inside the response', [{ userID: '8', code: 2700 }], false, 0],
  ])('history is deleted only if the friend is: a deletion that %s', async (_, failureUserIDList, removed, cleared) => {
    await signIn();
    // Calls from the preceding case would otherwise be counted here.
    cloud.deleteConversation.mockClear();
    // The request resolves in both cases; a refusal shows only in the list of failed ids.
    cloud.deleteFriend.mockResolvedValueOnce({ data: { failureUserIDList } });
    expect(await removeFriend('8', true)).toBe(removed);
    expect(cloud.deleteConversation).toHaveBeenCalledTimes(cleared);
  });

  test('a stranger’s name is looked up without creating a conversation', async () => {
    await signIn();
    await draw(<Name />)('南瓜');
    expect(cloud.getConversationProfile).not.toHaveBeenCalled();
  });
});
