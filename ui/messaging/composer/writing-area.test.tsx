// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { testRoot } from '../../kit/test-dom.ts';
import { ChatInputArea } from './chat-input-area.tsx';

test('a picked SVG stays with its conversation, even if that is left before it is drawn', async () => {
  const drawings: ((png: string) => void)[] = [];
  let name = '';
  vi.stubGlobal('imageDialog', { openImage: async () => ({ dataUrl: 'data:image/svg+xml;base64,', name }) });
  vi.stubGlobal('pictures', { drawSvg: () => new Promise((resolve) => drawings.push(resolve)) });
  const root = testRoot();
  const taken: string[] = [];
  const show = (id: string) =>
    act(() =>
      root.render(
        <ChatInputArea
          conversationId={id}
          deferEditor
          value=""
          onChange={() => {}}
          onSend={() => {}}
          onImageSelect={(file) => taken.push(`${file.name} sent to ${id}`)}
          onImageUpload={async (file) => {
            taken.push(`${file.name} written to ${id}`);
            return 'https://zovo.example/a.png';
          }}
        />,
      ),
    );
  const press = (selector: string) => act(async () => document.querySelector<HTMLElement>(selector)?.click());
  const pick = async (picture: string) => {
    name = picture;
    await press('[aria-label="添加"]');
    await press('[role="menuitem"]:last-child');
    await vi.waitFor(() => expect(drawings).toHaveLength(1));
    return drawings.pop() as (png: string) => void;
  };
  const PNG = 'data:image/png;base64,AAAA';

  await show('A');
  const finishFirst = await pick('1.svg');
  await act(() => root.render(null));
  finishFirst(PNG);
  await vi.waitFor(() => expect(taken).toEqual(['1.png sent to A']));

  await show('A');
  await press('[aria-label="展开"]');
  const finishSecond = await pick('2.svg');
  await show('B');
  const finishThird = await pick('3.svg');
  finishSecond(PNG);
  finishThird(PNG);
  await vi.waitFor(() => expect(taken).toEqual(['1.png sent to A', '3.png written to B']));
});
