import { layerHandlesTab } from '../kit/layers/layer.ts';

export const FORM_FIELDS = [
  'input:not([type=button], [type=submit], [type=reset], [type=checkbox], [type=radio], [type=range], [type=file])',
  'textarea',
  'select',
  '[contenteditable]:not([contenteditable=false])',
].join();

/** Restricts Tab to moving between the fields of a form. An open dialog or panel has its own Tab order. */
export function keepTabInForms(): () => void {
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Tab' || event.defaultPrevented || event.ctrlKey || event.altKey || event.metaKey) return;
    const target = event.target as Element;
    if (!layerHandlesTab() && !target.closest?.(FORM_FIELDS)) event.preventDefault();
  };
  addEventListener('keydown', onKeyDown, true);
  return () => removeEventListener('keydown', onKeyDown, true);
}
