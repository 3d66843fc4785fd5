import createPurifier from 'dompurify';

const purifier = createPurifier(window);

purifier.setConfig({
  ADD_ATTR: ['target', 'rel'],
  // With these, foreign HTML could restyle the client, borrow its look or ask for a password.
  FORBID_TAGS: ['style', 'form', 'fieldset', 'input', 'textarea', 'select', 'option', 'datalist', 'button', 'dialog'],
  FORBID_ATTR: ['class', 'id', 'for', 'popover', 'autoplay'],
  ALLOW_DATA_ATTR: false,
});

// A region that drags the window swallows clicks even where it is clipped.
purifier.addHook('afterSanitizeAttributes', (element) => {
  if (!element.hasAttribute('style')) return;
  for (const name of ['app-region', '-webkit-app-region', 'all']) (element as HTMLElement).style?.removeProperty(name);
});

/** HTML from outside without scripts, style sheets and forms. Inline styles stay: show it in a box that clips. */
export const sanitizeHtml = (html: string): string => purifier.sanitize(html);

/** The text that is left of the sanitised HTML, with character references decoded. */
export const htmlPlainText = (html: string): string =>
  new DOMParser().parseFromString(`<body>${sanitizeHtml(html)}`, 'text/html').body.textContent;
