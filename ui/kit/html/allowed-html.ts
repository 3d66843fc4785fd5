// What an article may hold. Every value is bounded, because layout costs multiply: some hundred bytes of nested columns
// or of cells that span a thousand others keep the browser busy for minutes.

const words = (text: string): ReadonlySet<string> => new Set(text.split(' '));

/** Elements that start a line of their own. */
export const BLOCKS = words(
  'p div center h1 h2 h3 h4 h5 h6 blockquote pre hr figure figcaption ul ol li dl dt dd ' +
    'table caption colgroup col thead tbody tfoot tr th td',
);
/** Their content is kept in a `div`. */
export const SECTIONS = words(
  'address article aside details fieldset footer form header legend main nav section summary',
);
export const INLINES = words(
  'a abbr b br cite code del em font i img ins kbd mark q s samp small span strike strong sub sup tt u var',
);
export const VOIDS = words('br col hr img');

const KEYWORD = /^[a-z-]+$/;
const COLOR = /^([a-z]+|#[\da-f]+|(rgb|hsl)a?\([\d.,%/ ]+\))$/i;
const SPACE = /^(auto|0|\d{1,3}(\.\d+)?(px|pt)|\d(\.\d+)?r?em|[12]?\d(\.\d+)?%)$/;
const SIZE = /^(auto|\d{1,4}(\.\d+)?(px|pt|%)?|\d{1,2}(\.\d+)?r?em)$/;

const sides = (property: string, pattern: RegExp) =>
  ['top', 'right', 'bottom', 'left'].map((side): [string, RegExp] => [property.replace('*', side), pattern]);

/** The value of each longhand property, as the browser serialises it. */
export const STYLES: ReadonlyMap<string, RegExp> = new Map([
  ['color', COLOR],
  ['background-color', COLOR],
  // Up to 72 pixels or points, 3 ems or 300 %.
  [
    'font-size',
    /^(([89]|[1-6]\d|7[0-2])(\.\d+)?(px|pt)|(0\.[5-9]\d*|[12](\.\d+)?|3)r?em|([5-9]\d|[12]\d\d|300)(\.\d+)?%|(x+-)?(small|large)|medium)$/,
  ],
  ['font-style', /^(normal|italic)$/],
  ['font-weight', /^(normal|bold|[1-9]00)$/],
  ['letter-spacing', /^(normal|\d(\.\d+)?(px|pt)|0?\.\d+em)$/],
  ['line-height', /^(normal|[1-3](\.\d+)?(em)?|[1-9]\d(\.\d+)?(px|pt)|[1-3]\d\d%)$/],
  ['list-style-position', KEYWORD],
  ['list-style-type', KEYWORD],
  ['text-align', KEYWORD],
  ['text-decoration-line', /^[a-z -]+$/],
  ['text-indent', SPACE],
  ['text-wrap-mode', KEYWORD],
  ['vertical-align', KEYWORD],
  ['white-space-collapse', /^(collapse|preserve|preserve-breaks)$/],
  ['border-collapse', KEYWORD],
  ...sides('border-*-color', COLOR),
  ...sides('border-*-style', KEYWORD),
  ...sides('border-*-width', /^(thin|medium|thick|\d(\.\d+)?px)$/),
  ...['top-left', 'top-right', 'bottom-left', 'bottom-right'].map((corner): [string, RegExp] => [
    `border-${corner}-radius`,
    SPACE,
  ]),
  ...sides('margin-*', SPACE),
  ...sides('padding-*', SPACE),
]);

/** Elements that may also have these styles. A narrow box of other elements could hold one letter on each line. */
export const SIZED = words('img figure table col th td');
export const SIZE_STYLES: ReadonlyMap<string, RegExp> = new Map([
  ['display', /^(block|inline|inline-block)$/],
  ['height', SIZE],
  ['max-width', SIZE],
  ['table-layout', KEYWORD],
  ['width', SIZE],
]);

const ALIGNMENT = /^[a-z]+$/i;
const SMALL_NUMBER = /^\d{1,2}$/;
const NUMBER = /^\d{1,4}$/;
const SHORT_TEXT = /^.{0,200}$/s;

export const ATTRIBUTES: ReadonlyMap<string, RegExp> = new Map([
  ['align', ALIGNMENT],
  ['alt', SHORT_TEXT],
  ['bgcolor', COLOR],
  ['border', SMALL_NUMBER],
  ['cellpadding', SMALL_NUMBER],
  ['cellspacing', SMALL_NUMBER],
  ['color', COLOR],
  ['colspan', SMALL_NUMBER],
  ['height', SIZE],
  ['rel', SHORT_TEXT],
  ['rowspan', SMALL_NUMBER],
  ['size', /^[+-]?\d$/],
  ['start', NUMBER],
  ['target', /^_blank$/],
  ['title', SHORT_TEXT],
  ['type', /^([1ai]|disc|circle|square)$/i],
  ['valign', ALIGNMENT],
  ['value', NUMBER],
  ['width', SIZE],
]);
