// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { testRoot } from '../../kit/test-dom.ts';
import { PasswordPrompt } from './password-prompt.tsx';

vi.mock('./room-password-dialog.tsx', () => ({
  RoomPasswordDialog: ({ onConfirm }: { onConfirm(password: string): void }) => (
    <button type="button" onClick={() => onConfirm('1234')} />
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
