// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { RoomPasswordDialog } from './room-password-dialog.tsx';

test('the password dialog takes four digits, one per box, and starts empty each time', async () => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  const onConfirm = vi.fn();
  const onClearError = vi.fn();
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  const show = (open: boolean) =>
    act(() =>
      root.render(
        <RoomPasswordDialog open={open} onClose={() => {}} {...{ onConfirm, onClearError }} error="密码错误" />,
      ),
    );
  await show(true);

  const boxes = () => [...document.querySelectorAll('[role=dialog] input')] as HTMLInputElement[];
  const confirm = () => [...document.querySelectorAll('button')].find((one) => one.textContent === '确认');
  const type = (text: string) =>
    act(() => {
      const box = document.activeElement as HTMLInputElement;
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(box, text);
      box.dispatchEvent(new Event('input', { bubbles: true }));
    });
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
  await act(() => root.unmount());
});
