import { disposables } from '../kit/disposables.ts';
import { FORM_FIELDS } from './tab-key.ts';

/**
 * Clears the caret when the focus moves to anything but a field. The caret of a removed field would stay in the page,
 * where nothing is selectable, and Chromium would search the whole document for its place in every frame (about 2 ms).
 */
export function clearStrayCarets(): () => void {
  const clear = ({ type, relatedTarget }: FocusEvent) => {
    // When the window loses the focus, its field stays the active element.
    const focused = (type === 'focusout' && (relatedTarget as Element | null)) || document.activeElement;
    const selection = getSelection();
    if (selection?.type === 'Caret' && !focused?.closest(FORM_FIELDS)) selection.removeAllRanges();
  };
  const owned = disposables();
  owned.listen(document, 'focusin', clear);
  owned.listen(document, 'focusout', clear);
  return owned.dispose;
}
