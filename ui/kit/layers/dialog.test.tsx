// @vitest-environment happy-dom
import { act, useState } from 'react';
import type { Root } from 'react-dom/client';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { Select } from '../controls/select.tsx';
import { findButton, testRoot } from '../test-dom.ts';
import { ConfirmDialog, type ConfirmDialogProps } from './confirm-dialog.tsx';
import { Dialog } from './dialog.tsx';
import { Menu } from './menu.tsx';
import { PaneShown } from './opening.tsx';

let root: Root;

beforeEach(() => {
  root = testRoot();
});

/** Ignores elements in their exit animation. */
const find = (selector: string) => {
  // Looks at the first match only: if that one is leaving, the result is null even when a later
  // match is open.
  const found = document.querySelector<HTMLElement>(selector);
  return found?.closest('[inert]') ? null : found;
};
/**
 * Starts at the focused element and bubbles up to `window`, where the layer stack listens for
 * keys.
 */
const press = (key: string, init: KeyboardEventInit = {}) =>
  act(() => document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, ...init })));
/**
 * Sends both events of a real press, since they have different readers: the layer stack notices
 * outside presses on `pointerdown`, while a dialog's backdrop closes on `mousedown`, where
 * `detail` tells a single click from a double one.
 */
const pressOn = (target: Element | null | undefined, detail = 1) =>
  act(() => {
    target?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
    target?.dispatchEvent(new MouseEvent('mousedown', { bubbles: true, detail }));
  });

/**
 * Two layers from one component: the dialog, and the option list of its `Select` above it. The
 * empty `game` matches no option until one is chosen.
 */
function RoomDialog() {
  const [open, setOpen] = useState(true);
  const [game, setGame] = useState('');
  return (
    <Dialog open={open} onClose={() => setOpen(false)} title="创建房间">
      <Select options={[{ value: 'lol', label: '英雄联盟' }]} value={game} onChange={setGame} />
    </Dialog>
  );
}

/** Confirming closes the dialog, or else leaves its pane. */
function DeletionOverPage({ closes, onPage }: { closes: boolean; onPage: () => void }) {
  // If `closes` is true, confirming turns `open` false and the pane stays shown. Otherwise `open`
  // stays true and the value of `PaneShown` turns false, so the dialog is hidden without being
  // closed.
  const [asking, setAsking] = useState(true);
  // The page button reports four event types, so the number of calls shows how much of a click got
  // through.
  return (
    <>
      <button type="button" onPointerDown={onPage} onMouseDown={onPage} onClick={onPage} onDoubleClick={onPage}>
        打开文章
      </button>
      <PaneShown value={closes || asking}>
        <ConfirmDialog
          open={!closes || asking}
          title=""
          content=""
          onClose={() => {}}
          onConfirm={() => setAsking(false)}
        />
      </PaneShown>
    </>
  );
}

function ProfileWithReport() {
  // The number of layers above the profile: 2 shows the inner dialog and the menu, 1 only the
  // inner dialog. They share `close`, so closing the top one lowers the count by one.
  const [open, setOpen] = useState(0);
  const close = () => setOpen((count) => count - 1);
  return (
    <Dialog title="资料" onClose={close}>
      <button type="button" onClick={() => setOpen(2)}>
        举报
      </button>
      {open > 0 && (
        <Dialog title="原因" onClose={close}>
          ？
        </Dialog>
      )}
      {open > 1 && <Menu aria-label="更多原因" anchor={{ x: 0, y: 0 }} onClose={close} />}
    </Dialog>
  );
}

/** The question isn't a child of the dialog, and confirming it closes the dialog or removes the button that asked. */
function DialogWithQuestion({ closes }: { closes: boolean }) {
  // While `asking`, both dialogs are open and the asking button is still there; only `done`
  // removes it.
  const [step, setStep] = useState<'closed' | 'open' | 'asking' | 'done'>('closed');
  return (
    <>
      <button type="button" onClick={() => setStep('open')}>
        试麦
      </button>
      <Dialog open={step !== 'closed'} onClose={() => {}} title="麦克风">
        {step !== 'done' && (
          <button type="button" onClick={() => setStep('asking')}>
            完成检测
          </button>
        )}
      </Dialog>
      <ConfirmDialog
        open={step === 'asking'}
        title=""
        content=""
        onClose={() => {}}
        onConfirm={() => setStep(closes ? 'closed' : 'done')}
      />
    </>
  );
}

describe('dialogs', () => {
  test('Escape and an outside press close only the top layer', async () => {
    await act(() => root.render(<RoomDialog />));
    // A scripted click doesn't move the focus, so the combobox is focused first; the check after
    // Escape expects the focus back on it.
    const openList = () =>
      act(() => {
        find('[role=combobox]')?.focus();
        find('[role=combobox]')?.click();
      });

    await openList();
    // A key pressed during IME composition must leave the list open, as Escape then cancels the
    // composition.
    await press('Escape', { isComposing: true });
    expect(find('[role=listbox]')).toBeTruthy();
    await press('Escape');
    expect([find('[role=listbox]'), Boolean(find('[role=dialog]'))]).toEqual([null, true]);
    expect(document.activeElement).toBe(find('[role=combobox]'));

    await openList();
    // The press is outside the list but inside the dialog's panel, where the walk down the layer
    // stack ends, so the dialog stays open.
    await pressOn(find('[role=dialog]'));
    expect([find('[role=listbox]'), Boolean(find('[role=dialog]'))]).toEqual([null, true]);

    await openList();
    await act(() => find('[role=option]')?.click());
    expect(find('[role=combobox]')?.textContent).toBe('英雄联盟');

    await press('Escape');
    expect(find('[role=dialog]')).toBeNull();
  });

  test('a confirmation closes only by its buttons by default, and confirms once', async () => {
    // Replaced on each confirmation by the function that resolves the newest promise.
    let finish = () => {};
    const onConfirm = vi.fn(() => new Promise<void>((resolve) => (finish = resolve)));
    const onClose = vi.fn();
    // Rendering into the same root again updates the props of the mounted dialog instead of
    // opening another.
    const show = (more: Partial<ConfirmDialogProps> = {}) =>
      act(() =>
        root.render(
          <ConfirmDialog open title="离开服务器？" content="？" onClose={onClose} onConfirm={onConfirm} {...more} />,
        ),
      );

    await show();
    const backdrop = find('[role=dialog]')?.parentElement;
    await press('Escape');
    await pressOn(backdrop);
    expect(onClose).not.toHaveBeenCalled();

    // The second click comes while the first promise is pending and the button is busy, so it must
    // not count. Once `finish` has resolved the promise, the next click confirms again.
    await act(() => findButton('确认')?.click());
    await act(() => findButton('确认')?.click());
    expect(onConfirm).toHaveBeenCalledTimes(1);
    await act(async () => finish());
    await act(() => findButton('确认')?.click());
    expect(onConfirm).toHaveBeenCalledTimes(2);

    await show({ closeOnOverlay: true, showCancel: false });
    expect(findButton('取消')).toBeUndefined();
    // This press bubbles from the panel to the backdrop, which ignores it because the target isn't
    // the backdrop itself.
    await pressOn(find('[role=dialog]'));
    expect(onClose).not.toHaveBeenCalled();
    // A count of 2 marks the second press of a double click, which the backdrop of a dialog
    // ignores.
    await pressOn(backdrop, 2);
    expect(onClose).not.toHaveBeenCalled();
    await pressOn(backdrop);
    expect(onClose).toHaveBeenCalledTimes(1);
  });

  // If the lower dialog closed too, the focus goes to what had opened that one. If it is still
  // open but its asking button is gone, its panel takes the focus.
  test.each([
    { closes: true, focused: () => findButton('试麦') },
    { closes: false, focused: () => find('[aria-label=麦克风]') },
  ])(
    'the focus returns to what is left after a confirmed question (the dialog below closed: $closes)',
    async ({ closes, focused }) => {
      await act(() => root.render(<DialogWithQuestion closes={closes} />));
      for (const name of ['试麦', '完成检测', '确认']) {
        // A layer remembers the focused element as its opener, so each button needs the focus
        // before its click.
        act(() => findButton(name)?.focus());
        await act(() => findButton(name)?.click());
      }
      expect(document.activeElement).toBe(focused());
    },
  );

  test.each([true, false])(
    'a double click on a dialog that ends reaches nothing beneath (closed: %s)',
    async (closes) => {
      const reached = vi.fn();
      await act(() => root.render(<DeletionOverPage closes={closes} onPage={reached} />));
      // Plays one click as the browser would, with `dblclick` only at a count of 2. Returns how
      // many events reached the page button and empties the mock, so each call counts only its
      // own.
      const clickOn = (text: string, detail: number) =>
        act(() => {
          findButton(text)?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
          for (const type of ['mousedown', 'mouseup', 'click', ...(detail === 2 ? ['dblclick'] : [])]) {
            findButton(text)?.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, detail }));
          }
          return reached.mock.calls.splice(0).length;
        });
      // Both presses lie at 0, 0 and follow at once, so the next one counts as the second half of
      // a double click. Its first half ended the dialog, leaving it inert or hidden, so nothing
      // may get through.
      await clickOn('确认', 1);
      expect(await clickOn('打开文章', 2)).toBe(0);
      // By keyboard, a click counts none.
      act(() => findButton('打开文章')?.click());
      // The mouse events are still held back from the double click, yet a click with the count 0
      // passes.
      expect(reached.mock.calls.splice(0)).toHaveLength(1);
      // The press before the third click was on the page, which hasn't closed, so nothing is held
      // back. A click reaches the button as `pointerdown`, `mousedown` and `click`, which makes 3;
      // `dblclick` adds the fourth.
      expect([await clickOn('打开文章', 3), await clickOn('打开文章', 1), await clickOn('打开文章', 2)]).toEqual([
        3, 3, 4,
      ]);
    },
  );

  test('a press elsewhere is no double click, however soon it follows', async () => {
    const reached = vi.fn();
    await act(() => root.render(<DeletionOverPage closes onPage={reached} />));
    act(() => findButton('确认')?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true })));
    act(() => findButton('确认')?.click());
    // A move of 40 px is beyond the tolerance of 2 px, so the pointer no longer counts as resting
    // and the next `pointerdown` passes, although the dialog has just closed.
    act(() => void document.body.dispatchEvent(new PointerEvent('pointermove', { bubbles: true, clientX: 40 })));
    act(() => findButton('打开文章')?.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, clientX: 40 })));
    expect(reached).toHaveBeenCalledTimes(1);
  });

  test('the layers of a kept pane are hidden with it, and come back in their order', async () => {
    const show = (shown: boolean) =>
      act(() =>
        root.render(
          <PaneShown value={shown}>
            <ProfileWithReport />
          </PaneShown>,
        ),
      );
    // The labels in document order, without layers that are hidden with their pane or fading out.
    const shownLayers = () =>
      [...document.querySelectorAll('[role=dialog], [role=menu]')]
        .filter((layer) => !layer.closest('[hidden], [inert]'))
        .map((layer) => layer.getAttribute('aria-label'));
    await show(true);
    await act(() => findButton('举报')?.focus());
    await act(() => findButton('举报')?.click());
    expect(shownLayers()).toEqual(['资料', '原因', '更多原因']);
    // Hiding the pane takes its three layers off the stack while their components stay mounted
    // with their state.
    await show(false);
    expect(shownLayers()).toEqual([]);
    await show(true);
    // The menu must be on top again for this to close it first; entering the stack in document
    // order ensures that, whichever layer enters first.
    await press('Escape');
    expect(shownLayers()).toEqual(['资料', '原因']);
    await press('Escape');
    expect(shownLayers()).toEqual(['资料']);
    // The inner dialog kept its opener from its first opening. Had it captured the focus anew when
    // the pane came back, the focus might not return to this button.
    expect(document.activeElement?.textContent).toBe('举报');
  });
});
