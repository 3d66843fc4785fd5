// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { findButton, testRoot } from '../../kit/test-dom.ts';
import { PasswordPrompt } from './password-prompt.tsx';
import { roomSeats } from './team-room.ts';
import { useRoomJoin } from './use-room-join.tsx';

vi.mock('./room-password-dialog.tsx', () => ({
  RoomPasswordDialog: ({ onConfirm, error }: { onConfirm(password: string): void; error: string }) => (
    <button type="button" title={error} onClick={() => onConfirm('1234')}>
      确认
    </button>
  ),
}));

test('does not enter a room whose password is accepted after the prompt has gone', async () => {
  const steps = { enter: vi.fn(), giveUp: vi.fn() };
  const page = document.createElement('div');
  const root = testRoot(page);
  await act(async () => root.render(<PasswordPrompt locked="room" onClose={() => {}} unlock={async () => steps} />));
  await act(() => vi.dynamicImportSettled());
  page.querySelector('button')?.click();
  act(() => root.unmount());
  await act(async () => {});
  expect([steps.enter.mock.calls.length, steps.giveUp.mock.calls.length]).toEqual([0, 1]);
});

test('a wrong password is not reported at the next room', async () => {
  let refuse = () => {};
  const unlock = () => new Promise<undefined>((_, reject) => (refuse = () => reject(new Error('密码错误'))));
  const root = testRoot();
  const ask = (room: string) =>
    act(async () => root.render(<PasswordPrompt locked={room} onClose={() => {}} unlock={unlock} />));
  await ask('room_1');
  await act(() => vi.dynamicImportSettled());
  findButton('确认')?.click();
  await ask('room_2');
  await act(async () => refuse());
  expect(findButton('确认')?.title).toBe('');
});

const enter = vi.fn(async () => true);

function LockedRoom() {
  const [join, prompt] = useRoomJoin({ enter });
  return (
    <>
      <button type="button" onClick={() => join({ id: 'r', is_private: true })}>
        加入
      </button>
      {prompt}
    </>
  );
}

test('releases a room whose password is accepted after the user has asked for anything else', async () => {
  const paths: string[] = [];
  let answer = () => {};
  const asked = new Promise<void>((resolve) => {
    answer = resolve;
  });
  vi.stubGlobal('fetch', async ({ url }: Request) => {
    paths.push(new URL(url).pathname);
    await asked;
    return Response.json({});
  });
  await act(async () => testRoot().render(<LockedRoom />));
  for (const text of ['加入', '确认']) {
    await act(async () => findButton(text)?.click());
    await act(() => vi.dynamicImportSettled());
  }
  roomSeats.request();
  answer();
  await expect.poll(() => paths).toEqual(['/api/rooms/r/join', '/api/rooms/r/leave']);
  expect(enter).not.toHaveBeenCalled();
  vi.unstubAllGlobals();
});
