const FORM_FIELDS = [
  'input:not([type=button], [type=submit], [type=reset], [type=checkbox], [type=radio], [type=range], [type=file])',
  'textarea',
  'select',
  '[contenteditable]:not([contenteditable=false])',
].join();

/**
 * In this client Tab moves between the fields of a form and nowhere else. What leads its own way through its buttons is
 * marked `data-tab-order="own"`.
 */
export function keepTabInForms(): () => void {
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Tab' || event.defaultPrevented || event.ctrlKey || event.altKey || event.metaKey) return;
    const target = event.target as Element;
    if (!target.closest?.(`${FORM_FIELDS}, [data-tab-order="own"]`)) event.preventDefault();
  };
  addEventListener('keydown', onKeyDown, true);
  return () => removeEventListener('keydown', onKeyDown, true);
}
