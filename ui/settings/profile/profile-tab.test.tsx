// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { testRoot, typeInto } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { ProfileTab } from './profile-tab.tsx';

/**
 * Waits 50 ms of real time inside act, so that the stubbed fetches, the refetch after a save and
 * the renders they cause are done before the next check.
 */
const settle = () => act(() => new Promise((resolve) => setTimeout(resolve, 50)));

test('a save loses nothing: what is typed meanwhile, what is answered too late, or refused once the tab was left', async () => {
  const user = { id: 1, nickname: '橘子', bio: '', avatar: 'avatar/1.webp' };
  const answers: ((status: number) => void)[] = [];
  // A PUT changes `user` before it waits for its status, so the service holds the new values while
  // the answer is pending. `answers` lets the test choose when each save is answered, and with
  // which status.
  vi.stubGlobal('fetch', async (request: Request) => {
    if (!request.url?.includes('/api/user/')) return Response.json({ code: 1 });
    if (request.method !== 'PUT') return Response.json({ code: 0, data: user });
    Object.assign(user, await request.json());
    const status = await new Promise<number>((resolve) => answers.push(resolve));
    return Response.json({ code: 0 }, { status });
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  const onDirtyChange = vi.fn();
  const saveRef = { current: null as (() => void) | null };
  const root = testRoot();
  const show = async (shown: boolean) => {
    const tab = <ProfileTab onDirtyChange={onDirtyChange} saveRef={saveRef} resetRef={{ current: null }} />;
    act(() => root.render(<QueryClientProvider client={queryClient}>{shown && tab}</QueryClientProvider>));
    await settle();
  };
  await show(true);
  const bio = () => document.querySelector('textarea');
  const save = () => act(async () => void saveRef.current?.());

  typeInto(bio(), '你好');
  await save();
  typeInto(bio(), '你好，一起玩');
  // Another device changes the avatar.
  user.avatar = 'avatar/2.webp';
  answers.shift()?.(200);
  await settle();
  expect([user.bio, bio()?.value, onDirtyChange.mock.lastCall]).toEqual(['你好', '你好，一起玩', [true]]);

  // The stub stores the text before it answers 502. The read after the failure then finds the form
  // equal to the stored values, so nothing is left unsaved.
  await save();
  answers.shift()?.(502);
  await settle();
  expect([user.bio, onDirtyChange.mock.lastCall]).toEqual(['你好，一起玩', [false]]);

  // With `early` true the tab is open again when the 403 arrives; with false it is opened only
  // afterwards. The typed text has to be back in both cases.
  for (const early of [true, false]) {
    typeInto(bio(), '写了很久');
    await save();
    await show(false);
    // Undoes what the stub stored, as a refused save changes nothing.
    user.bio = '你好';
    await show(early);
    answers.shift()?.(403);
    await show(early);
    await show(true);
    expect([bio()?.value, onDirtyChange.mock.lastCall]).toEqual(['写了很久', [true]]);
  }
});
