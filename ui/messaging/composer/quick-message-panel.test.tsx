// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { findButton, testRoot } from '../../kit/test-dom.ts';
import { QuickMessagePanel } from './quick-message-panel.tsx';
import { saveQuickMessages } from './quick-message-store.ts';

test.each(['panel', 'toolbar'] as const)(
  'a phrase from the %s is sent so that it renders as saved',
  async (variant) => {
    saveQuickMessages([{ id: 'a', title: '偶像', content: '__Faker__', createdAt: 1, updatedAt: 1 }]);
    const onSend = vi.fn();
    const panel = { variant, onSend, anchor: document.body, onClose() {}, onManageGames() {} };
    await act(() => testRoot().render(<QuickMessagePanel {...panel} />));
    await act(() => findButton('偶像__Faker__')?.click());
    expect(onSend).toHaveBeenCalledWith(String.raw`\_\_Faker__`);
  },
);
