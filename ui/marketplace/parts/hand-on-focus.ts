/**
 * For a button that disappears once its action is done: `ref={handOnFocus}`. The next step's button may appear in its
 * place and must not inherit the focus, so that goes to the nearest element around the button that takes it
 * (`tabIndex={-1}`) and is still there.
 */
export function handOnFocus(button: HTMLElement | null): () => void {
  return () => {
    if (!button || document.activeElement !== button) return;
    const around: HTMLElement[] = [];
    for (let one = button.parentElement; one; one = one.parentElement) {
      if (one.hasAttribute('tabindex')) around.push(one);
    }
    // React is still removing elements, and a new field may take the focus itself.
    queueMicrotask(() => {
      if (document.activeElement !== document.body) return;
      around.find((one) => one.isConnected)?.focus({ preventScroll: true });
    });
  };
}
