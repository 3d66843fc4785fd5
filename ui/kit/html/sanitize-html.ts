import createPurifier from 'dompurify';

const purifier = createPurifier(window);

purifier.setConfig({
  ADD_ATTR: ['target', 'rel'],
  // With these, foreign HTML could restyle the client, borrow its look or ask for a password.
  FORBID_TAGS: ['style', 'form', 'fieldset', 'input', 'textarea', 'select', 'option', 'datalist', 'button', 'dialog'],
  // A `name` makes its element a global, where the bridge objects are looked for. Roles, `aria-modal` and `tabindex`
  // would let it pose as a dialog of ours or take the first stop of the Tab key.
  FORBID_ATTR: ['class', 'id', 'name', 'for', 'role', 'tabindex', 'popover', 'autoplay'],
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
});

/** A region that drags the window swallows clicks even where it is clipped. `all: var(--x)` can make one too. */
const DRAG_PROPERTY = /^(all|(-webkit-)?app-region|window-drag)$/;

purifier.addHook('afterSanitizeAttributes', (element) => {
  if (!element.hasAttribute('style')) return;
  const names = Array.from((element as HTMLElement).style ?? []);
  if (names.some((name) => DRAG_PROPERTY.test(name))) element.removeAttribute('style');
});

/** HTML from outside without scripts, style sheets and forms. Inline styles stay: show it in a box that clips. */
export const sanitizeHtml = (html: string): string => purifier.sanitize(html);

/** The text that is left of the sanitised HTML, with character references decoded. */
export const htmlPlainText = (html: string): string =>
  new DOMParser().parseFromString(`<body>${sanitizeHtml(html)}`, 'text/html').body.textContent;
