import { ATTRIBUTES, BLOCKS, INLINES, SECTIONS, SIZE_STYLES, SIZED, STYLES, VOIDS } from './allowed-html.ts';
import { tokensOf } from './html-tokens.ts';

/** Once a text has spent this, the rest of it becomes plain lines. */
const BUDGET = 5000;
/** A block costs 1, anything else 2. */
const COSTS: Record<string, number> = { hr: 4, img: 10, li: 2 };
/** For each size of a font, which takes time to load. */
const FONT_SIZE_COST = 10;
/** For each character in a table or figure, which can be so narrow that every character takes a line. */
const NARROW_TEXT_COST = 0.4;
const DEEPEST = 40;
const MOST_COLUMNS = 60;
/** The widths in pixels that indentation starts from, and must leave for the text. */
const [COLUMN, NARROWEST] = [600, 200];

const BLANK = /[ \t\r\n]+/g;
/** Characters that take time to shape, to order or to break into lines, with the cost of each. */
const CHARACTER_COSTS: readonly [RegExp, number][] = [
  [
    /[^\p{Script=Common}\p{Script=Han}\p{Script=Latin}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}\p{Script=Greek}\p{Script=Cyrillic}]|\p{M}|\p{Bidi_Control}|\u2044/gu,
    0.5,
  ],
  // Some styles preserve line breaks and tabs. Beside a right-to-left letter, brackets are compared with all open ones.
  [/[\n\p{Ps}\p{Pe}]|\t(?=\S)/gu, 0.2],
];
/** Where a line can surely end. In a text without such places, each line takes time for all of the text after it. */
const LINE_END = /[\p{L}\p{N},.][ \n]+[\p{L}\p{N}]|[ぁ-んァ-ン一-鿿가-힣]{2}/u;
const LONGEST_NODE = 5000;
/**
 * To join a line with the one before, the editor lays it out again for each of its elements. A line with more work than
 * this gets no further formatting, and one with twice as much is divided into plain lines.
 */
const MOST_LINE_WORK = 10_000;
/** The characters that take as long to lay out as an element. */
const TEXT_PER_ELEMENT = 30;
const MOST_PLAIN_LINES = 10_000;
const PLAIN_PARAGRAPH = /(?![ \n])(?:.{1,500}(?=[ \n]|$)|.{500})/gsu;

/** In this document no script runs and no image loads. */
const inert = document.implementation.createHTMLDocument('');
const scratch = inert.createElement('div');

function decodeEntities(text: string): string {
  if (!text.includes('&')) return text;
  scratch.innerHTML = text.replaceAll('<', '&lt;');
  return scratch.textContent;
}

const isSafeAddress = (address: string) =>
  ['http:', 'https:', 'mailto:', 'tel:'].includes(URL.parse(address, 'https://example.com')?.protocol ?? '');
/** Not an SVG, which can hold the page. */
const EMBEDDED_PICTURE = /data:image\/(?:png|jpeg|gif|webp);base64,[\w+/=]+/i;

/** Creates the element with its allowed attributes and styles. */
function createElement(name: string, rest: string): HTMLElement {
  const element = inert.createElement(name);
  // Set an embedded picture aside, since the browser takes quadratic time to parse the attributes of a long tag.
  const picture = name === 'img' ? EMBEDDED_PICTURE.exec(rest)?.[0] : undefined;
  const tag = picture ? rest.replace(picture, 'data:') : rest;
  if (!tag.includes('=') || tag.length > 4000) return element;
  scratch.innerHTML = `<i ${tag}`;
  const { attributes, style } = scratch.firstElementChild as HTMLElement;
  const address = { a: 'href', img: 'src' }[name];
  for (const { name, value } of attributes) {
    if (name === address && value === 'data:' && picture) element.setAttribute(name, picture);
    else if (name === address ? isSafeAddress(value) : ATTRIBUTES.get(name)?.test(value))
      element.setAttribute(name, value);
  }
  for (const property of style) {
    const pattern = STYLES.get(property) ?? (SIZED.has(name) ? SIZE_STYLES.get(property) : undefined);
    const value = style.getPropertyValue(property);
    if (pattern?.test(value)) element.style.setProperty(property, value);
  }
  return element;
}

/** An upper bound, whatever the font size. */
const pixelsOf = (length: string) =>
  (Number.parseFloat(length) || 0) * (length.endsWith('em') ? 72 : length.endsWith('%') ? 10 : 1.4);

const indentOf = ({ localName, style }: HTMLElement) =>
  [style.marginLeft, style.marginRight, style.paddingLeft, style.paddingRight].reduce(
    (sum, length) => sum + pixelsOf(length),
    /^([dou]l|blockquote|pre)$/.test(localName) ? 40 : 0,
  );

const CELLS = ['td', 'th', 'caption'];
const ROW_GROUPS = ['thead', 'tbody', 'tfoot'];
const TABLE_PARTS = ['table', 'colgroup', 'tr', ...ROW_GROUPS, ...CELLS];
/** Elements that stand only in certain others. Their start tag also ends what was left open there. */
const PARENTS: ReadonlyMap<string, readonly string[]> = new Map([
  ['li', ['ol', 'ul']],
  ['dt', ['dl']],
  ['dd', ['dl']],
  ['td', ['tr', ...ROW_GROUPS, 'table']],
  ['th', ['tr', ...ROW_GROUPS, 'table']],
  ['tr', [...ROW_GROUPS, 'table']],
  ['thead', ['table']],
  ['tbody', ['table']],
  ['tfoot', ['table']],
  ['caption', ['table']],
  ['colgroup', ['table']],
  ['col', ['colgroup', 'table']],
]);

const isBlank = (node: Node | null) => !node?.textContent?.replace(BLANK, '');
const HEADINGS = ['h1', 'h2', 'h3', 'h4', 'h5', 'h6'];
const hasRelativeSize = ({ style }: HTMLElement) => /\dem$|%$/.test(style.fontSize);
const hasLargeSize = ({ style }: HTMLElement) => Number.parseFloat(style.fontSize) > 24;

class Builder {
  readonly #content = inert.createDocumentFragment();
  /** The elements whose end hasn't come, with the width left for their text and the columns that their cells take. */
  readonly #open: { name: string; element: HTMLElement; width: number; columns: number }[] = [];
  #budget = BUDGET;
  #text = '';
  readonly #fontSizes = new Set<string>();
  /** The length of the text since a line could last end. */
  #unbroken = 0;
  #line = { elements: 0, length: 0 };
  #plainRest = '';

  write(text: string): void {
    this.#text += text;
  }

  start(name: string, rest: string): void {
    this.#flush();
    if (this.#open.length === DEEPEST) this.#budget = 0;
    if (this.#budget <= 0) {
      this.#breakPlainLine(name);
      return;
    }
    if (INLINES.has(name) && !VOIDS.has(name) && this.#lineWork > MOST_LINE_WORK) return;
    const parents = PARENTS.get(name);
    if (parents) {
      const parent = this.#find(parents);
      if (parent < 0) return;
      this.#close(parent + 1);
    } else if (BLOCKS.has(name)) {
      this.#endParagraph();
    }
    if (HEADINGS.includes(name)) {
      this.end(name);
      // Headings multiply the font size, and so do relative sizes.
      if (this.#open.some((outer) => HEADINGS.includes(outer.name))) return;
    }
    const element = createElement(name, rest);
    this.#limitFontSize(element);
    this.#append(element);
  }

  end(name: string): void {
    this.#flush();
    const index = this.#find(HEADINGS.includes(name) ? HEADINGS : [name]);
    if (index >= 0) this.#close(index);
    this.#breakPlainLine(name);
  }

  finish(): DocumentFragment {
    this.#flush();
    this.#close(0);
    this.#flush();
    const text = this.#plainRest.replace(/[ \t\r]+/g, ' ').replace(/ ?\n[ \n]*/g, '\n');
    const lines = text.split('\n');
    // In short paragraphs, since the time for complex text grows with the square of their length. Divided again, their
    // text yields the same ones, so that an article doesn't change from save to save.
    for (const part of lines.join(lines.length > MOST_PLAIN_LINES ? ' ' : '\n').match(PLAIN_PARAGRAPH) ?? []) {
      const paragraph = inert.createElement('div');
      paragraph.style.whiteSpace = 'pre-wrap';
      paragraph.append(part);
      this.#content.append(paragraph);
    }
    return this.#content;
  }

  get #lineWork(): number {
    const { elements, length } = this.#line;
    return elements * (elements + length / TEXT_PER_ELEMENT);
  }

  #endLine(): void {
    this.#line = { elements: 0, length: 0 };
  }

  #limitFontSize(element: HTMLElement): void {
    const { style } = element;
    const outer = this.#open.map(({ element }) => element);
    if (hasRelativeSize(element) && outer.some((one) => hasRelativeSize(one) || hasLargeSize(one))) style.fontSize = '';
    if (!style.fontSize) return;
    const size = [...(hasRelativeSize(element) ? outer : []), element].map((one) => one.style.fontSize).join(' ');
    if (!this.#fontSizes.has(size)) this.#budget -= FONT_SIZE_COST;
    this.#fontSizes.add(size);
  }

  #breakPlainLine(name: string): void {
    if (this.#budget <= 0 && (BLOCKS.has(name) || name === 'br')) this.#plainRest += '\n';
  }

  #flush(): void {
    let text = this.#text;
    if (!text) return;
    this.#text = '';
    for (const [characters, cost] of CHARACTER_COSTS) this.#budget -= (text.match(characters)?.length ?? 0) * cost;
    const isNarrow = this.#open.some(({ name }) => name === 'table' || name === 'figure');
    if (isNarrow) this.#budget -= text.replace(BLANK, '').length * NARROW_TEXT_COST;
    if (this.#budget <= 0) {
      // Or every save would leave another empty element before the plain lines.
      for (const { element } of this.#open.toReversed()) if (!element.hasChildNodes()) element.remove();
      this.#plainRest += text;
      return;
    }
    const parent = this.#open.at(-1)?.element ?? this.#content;
    // Tags that were left out may have split the text. A caret takes quadratic time to pass many short text nodes.
    const last = parent.lastChild;
    if (last instanceof Text && last.length < 500) {
      text = last.data + text;
      this.#line.length -= last.length;
      last.remove();
    }
    const keepsLines = this.#open.some(({ name }) => name === 'pre');
    let node = '';
    const parts = text.match(/.{1,300}.*?(?=[\p{L}\p{P}\s]|$)/gsu) ?? [];
    for (const [index, part] of parts.entries()) {
      node += part;
      if (keepsLines && part.includes('\n')) this.#endLine();
      this.#line.length += part.length;
      if (this.#lineWork > 2 * MOST_LINE_WORK) {
        this.#budget = 0;
        this.#plainRest = parts.slice(index + 1).join('');
        break;
      }
      this.#unbroken = LINE_END.test(part) ? 0 : this.#unbroken + part.length;
      const needsBreak = this.#unbroken >= 300;
      // A line break within a long text node shapes the rest of the node again.
      if (node.length < LONGEST_NODE && !needsBreak) continue;
      parent.append(node);
      node = '';
      if (!needsBreak) continue;
      parent.append(inert.createElement('wbr'));
      this.#line.elements += 1;
      this.#unbroken = 0;
    }
    if (node) parent.append(node);
  }

  #append(element: HTMLElement): void {
    this.#flush();
    const name = element.localName;
    const parent = this.#open.at(-1);
    const outerWidth = parent?.width ?? COLUMN;
    let width = outerWidth - indentOf(element);
    if (width < NARROWEST) {
      Object.assign(element.style, { margin: 0, padding: 0 });
      width = outerWidth;
    }
    const { colSpan = 1, rowSpan = 1 } = element as Partial<HTMLTableCellElement>;
    this.#budget -= (COSTS[name] ?? (BLOCKS.has(name) ? 1 : 2)) * colSpan * rowSpan;
    if (parent && CELLS.includes(name)) parent.columns += colSpan;
    if (parent && parent.columns > MOST_COLUMNS) this.#budget = 0;
    (parent?.element ?? this.#content).append(element);
    if (name === 'br' || BLOCKS.has(name)) this.#endLine();
    else this.#line.elements += 1;
    if (!VOIDS.has(name)) this.#open.push({ name, element, width, columns: 0 });
  }

  /** Leaves out what shows nothing: a caret takes quadratic time to find its place among blank elements. */
  #close(depth: number): void {
    for (const { name, element } of this.#open.splice(depth).reverse()) {
      if (BLOCKS.has(name)) this.#endLine();
      if (element.childElementCount > 0 || !isBlank(element)) continue;
      const mayShow = PARENTS.has(name) || element.hasAttribute('style') || !isBlank(element.previousSibling);
      if (mayShow && !INLINES.has(name)) continue;
      element.remove();
      this.#text = element.textContent + this.#text;
    }
  }

  /** The index of the innermost open element with one of the names, in the same table or table cell. */
  #find(names: readonly string[]): number {
    const edges = names.some((name) => TABLE_PARTS.includes(name)) ? ['table'] : CELLS;
    const index = this.#open.findLastIndex(({ name }) => names.includes(name) || edges.includes(name));
    return names.includes(this.#open[index]?.name ?? '') ? index : -1;
  }

  /** A block ends an open paragraph and continues its formatting. */
  #endParagraph(): void {
    const index = this.#find(['p']);
    if (index < 0) return;
    const formats = this.#open.slice(index + 1);
    this.#close(index);
    for (const { element } of formats) this.#append(element.cloneNode() as HTMLElement);
  }
}

/**
 * Rebuilds untrusted HTML from what an article needs: see `allowed-html.ts`. The browser parses only single tags and
 * text of the original, so nothing else gets in, and no nesting can keep its parser busy.
 */
export function sanitizedContent(html: string): DocumentFragment {
  const builder = new Builder();
  for (const token of tokensOf(html)) {
    if (typeof token === 'string') {
      builder.write(decodeEntities(token));
      continue;
    }
    const name = SECTIONS.has(token.name) ? 'div' : token.name;
    if (!BLOCKS.has(name) && !INLINES.has(name)) continue;
    if (token.isEnd) builder.end(name);
    else builder.start(name, token.rest);
  }
  return builder.finish();
}

export function sanitizeHtml(html: string): string {
  const box = inert.createElement('div');
  box.append(sanitizedContent(html));
  return box.innerHTML;
}

/** The text content of the sanitised HTML, with character references decoded. */
export const htmlPlainText = (html: string): string => sanitizedContent(html).textContent ?? '';
