// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { testRoot } from '../../kit/test-dom.ts';
import { ChatInputArea } from './chat-input-area.tsx';

test('a picked SVG stays with its conversation, even if that is left before it is drawn', async () => {
  // Replaced as the test goes on: `draw` gets the function that finishes a drawing, `take` gets
  // each report from the composer's callbacks.
  let draw = (_finish: (png: string) => void) => {};
  let take = (_what: string) => {};
  let name = '';
  vi.stubGlobal('imageDialog', { openImage: async () => ({ dataUrl: 'data:image/svg+xml;base64,', name }) });
  vi.stubGlobal('pictures', { drawSvg: () => new Promise<string>((finish) => draw(finish)) });
  const root = testRoot();
  const show = (id: string) =>
    act(() =>
      root.render(
        <ChatInputArea
          conversationId={id}
          deferEditor
          value=""
          onChange={() => {}}
          onSend={() => {}}
          onImageSelect={(file) => take(`${file.name} sent to ${id}`)}
          onImageUpload={async (file) => {
            take(`${file.name} written to ${id}`);
            return 'https://zovo.example/a.png';
          }}
        />,
      ),
    );
  const press = (selector: string) => act(async () => document.querySelector<HTMLElement>(selector)?.click());
  const pick = async (picture: string) => {
    name = picture;
    // Settles when `drawSvg` is called, so `pick` returns the finishing function while the drawing
    // itself is still pending.
    const drawing = new Promise<(png: string) => void>((resolve) => {
      draw = resolve;
    });
    await press('[aria-label="添加"]');
    await press('[role="menuitem"]:last-child');
    return drawing;
  };
  // Call it in the same tick as the finishing function. The report comes in a later microtask, and
  // would be lost if `take` were still the previous function.
  const nextTaken = () =>
    new Promise<string>((resolve) => {
      take = resolve;
    });
  const PNG = 'data:image/png;base64,AAAA';

  await show('A');
  const finishFirst = await pick('1.svg');
  await act(() => root.render(null));
  finishFirst(PNG);
  expect(await nextTaken()).toBe('1.png sent to A');

  await show('A');
  await press('[aria-label="展开"]');
  const finishSecond = await pick('2.svg');
  await show('B');
  const finishThird = await pick('3.svg');
  // `2.svg` was picked for A, but B is open now. It is finished first, so if it were inserted
  // anyway, its report would arrive before the expected one.
  finishSecond(PNG);
  finishThird(PNG);
  expect(await nextTaken()).toBe('3.png written to B');
});
