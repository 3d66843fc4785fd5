import createPurifier, { type Config } from 'dompurify';

const words = (text: string) => text.split(' ');

/** What an article needs. Forms, and names or roles that could pose as parts of the client, are missing on purpose. */
const ALLOWED: Config = {
  ALLOWED_TAGS: words(
    'a abbr address article aside b blockquote br caption center cite code col colgroup dd del div dl dt em ' +
      'figcaption figure font footer h1 h2 h3 h4 h5 h6 header hr i img ins kbd li mark ol p pre q s samp section ' +
      'small span strike strong sub summary sup table tbody td tfoot th thead tr tt u ul var',
  ),
  ALLOWED_ATTR: words(
    'align alt bgcolor border cellpadding cellspacing color colspan height href rel rowspan size src start style ' +
      'target title type valign value width',
  ),
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
};

/** Others could cover the client, drag its window, or load pictures that nothing checks. */
const STYLES =
  /^(color|background-color|font-(family|size|style|weight)|text-(align|indent|decoration-.+|wrap-mode)|line-height|letter-spacing|list-style-(position|type)|vertical-align|white-space-collapse|border-(?!image).+|(margin|padding)-.+|(max-)?width|height|table-layout)$/;
/** An embedded SVG can hold the page. */
const OTHER_DATA = /^data:(?!image\/(png|jpe?g|gif|webp)[;,])/i;
/** The browser reads "1000x" as 1000, and a `rowspan` of 0 as all the rows below. */
const SPAN = /^([1-9]|[1-4]\d)$/;

const purifier = createPurifier(window);
purifier.addHook('afterSanitizeAttributes', (element) => {
  const { style } = element as HTMLElement;
  for (const name of Array.from(style)) {
    // A few hundred inline blocks in one another would end the page's process, but a picture holds no other.
    const isAllowed = name === 'display' ? element.localName === 'img' : STYLES.test(name);
    if (!isAllowed) style.removeProperty(name);
  }
  if (OTHER_DATA.test(element.getAttribute('src') ?? '')) element.removeAttribute('src');
  for (const name of ['colspan', 'rowspan']) {
    if (!SPAN.test(element.getAttribute(name) ?? '1')) element.removeAttribute(name);
  }
});

export const sanitizeHtml = (html: string): string => purifier.sanitize(html, ALLOWED);

/** Its pictures load only once it is inserted into the page. */
export const sanitizedContent = (html: string): DocumentFragment =>
  purifier.sanitize(html, { ...ALLOWED, RETURN_DOM_FRAGMENT: true }) ?? new DocumentFragment();

/** The text content of the sanitised HTML, with character references decoded. */
export const htmlPlainText = (html: string): string => sanitizedContent(html).textContent ?? '';
