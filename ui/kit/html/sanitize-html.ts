import createPurifier from 'dompurify';

const purifier = createPurifier(window);

purifier.setConfig({
  ADD_ATTR: ['target', 'rel'],
  // With these, untrusted HTML could restyle the client, imitate its UI or ask for a password.
  FORBID_TAGS: ['style', 'form', 'fieldset', 'input', 'textarea', 'select', 'option', 'datalist', 'button', 'dialog'],
  // `name` allows DOM clobbering of the bridge globals. Roles, `aria-modal` and `tabindex` would let the HTML pose as
  // one of our dialogs or take the first Tab stop.
  FORBID_ATTR: ['class', 'id', 'name', 'for', 'role', 'tabindex', 'popover', 'autoplay'],
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
});

/** A window drag region swallows clicks even where it is clipped. `all: var(--x)` can create one too. */
const DRAG_PROPERTY = /^(all|(-webkit-)?app-region|window-drag)$/;

purifier.addHook('afterSanitizeAttributes', (element) => {
  if (!element.hasAttribute('style')) return;
  const names = Array.from((element as HTMLElement).style ?? []);
  if (names.some((name) => DRAG_PROPERTY.test(name))) element.removeAttribute('style');
});

/** Removes scripts, style sheets and forms from untrusted HTML. Inline styles stay: show it in a box that clips. */
export const sanitizeHtml = (html: string): string => purifier.sanitize(html);

/** The text content of the sanitised HTML, with character references decoded. */
export const htmlPlainText = (html: string): string =>
  new DOMParser().parseFromString(`<body>${sanitizeHtml(html)}`, 'text/html').body.textContent;
