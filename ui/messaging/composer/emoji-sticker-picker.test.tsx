// @vitest-environment happy-dom
import { QueryClientProvider } from '@tanstack/react-query';
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { testRoot } from '../../kit/test-dom.ts';
import { queryClient } from '../../service/query-client.ts';
import { toasts } from '../../service/window/toast-store.ts';
import { EmojiStickerPicker } from './emoji-sticker-picker.tsx';

test('reports a sticker that the service refuses to delete, also in a 2xx response', async () => {
  vi.stubGlobal('fetch', async ({ method }: Request) =>
    method === 'GET'
      ? Response.json({ code: 0, data: [{ id: 5, image_url: 'sticker.png', name: '你好' }] })
      : Response.json({ code: 40003, message: '表情正在审核' }),
  );
  const ignore = () => {};
  await act(() =>
    testRoot().render(
      <QueryClientProvider client={queryClient}>
        <EmojiStickerPicker
          open
          anchor={document.body}
          onClose={ignore}
          onSelectEmoji={ignore}
          onSelectSticker={ignore}
        />
      </QueryClientProvider>,
    ),
  );
  const press = (selector: string) => act(() => document.querySelector<HTMLElement>(selector)?.click());
  await press('[role="tab"]:last-child');
  await vi.waitFor(() => expect(document.querySelector('[aria-label="删除表情"]')).not.toBeNull());
  await press('[aria-label="删除表情"]');
  await vi.waitFor(() => expect(toasts.get().map(({ message }) => message)).toEqual(['表情正在审核']));
});
