// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { findButton, testRoot, typeInto } from '../../kit/test-dom.ts';
import { RoomPasswordDialog } from './room-password-dialog.tsx';

test('the password dialog takes four digits, one per box, and starts empty each time', async () => {
  const onConfirm = vi.fn();
  const onClearError = vi.fn();
  const root = testRoot();
  const show = (open: boolean) =>
    act(() =>
      root.render(
        <RoomPasswordDialog open={open} onClose={() => {}} {...{ onConfirm, onClearError }} error="密码错误" />,
      ),
    );
  await show(true);

  const boxes = () => [...document.querySelectorAll('[role=dialog] input')] as HTMLInputElement[];
  const confirm = () => findButton('确认');
  const type = (text: string) => typeInto(document.activeElement, text);
  const focused = () => boxes().indexOf(document.activeElement as HTMLInputElement);

  boxes()[0]?.focus();
  await type('a');
  expect(focused()).toBe(0);
  for (const text of ['1', '27', '3']) await type(text);
  expect([focused(), confirm()?.disabled]).toEqual([3, true]);
  await act(() =>
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Backspace', bubbles: true })),
  );
  expect([focused(), boxes()[2]?.value]).toEqual([2, '3']);
  await type('8');
  await type('4');
  await act(() => confirm()?.click());
  expect(onConfirm).toHaveBeenCalledExactlyOnceWith('1784');
  expect(onClearError).toHaveBeenCalledTimes(6);

  await show(false);
  await show(true);
  expect(boxes().map(({ value }) => value)).toEqual(['', '', '', '']);
});
