// Escapes what somebody wrote so that it is drawn as written. Previews, notices and the search see the Markdown itself,
// so a sign gets a backslash only where it would mean something, and never inside an address.
import { createMarkdownParser } from '../formats/markdown-parser.ts';

const { linkify } = createMarkdownParser();

const PUNCTUATION = /[!-/:-@[-`{-~]/;
const LITERAL = '\u0001';

/** Flags the signs of a written text, which `escapeParagraph` must tell from the Markdown around them. */
export const literal = (text: string): string =>
  text.replaceAll(LITERAL, '').replace(new RegExp(PUNCTUATION, 'g'), `${LITERAL}$&`);

interface Paragraph {
  text: string;
  /** The positions of the signs that were written; the others are Markdown. */
  written: Set<number>;
}

interface Address {
  from: number;
  to: number;
  /** The parser takes an address with a scheme in one piece; one that begins with "www." it finds in what is left. */
  hasScheme: boolean;
}

/** Markdown for a paragraph whose written text has passed through `literal`. */
export function escapeParagraph(flagged: string): string {
  // The serializer has put a backslash of its own before a "!" that touches a link.
  const parts = flagged.replaceAll(`${LITERAL}\\!`, `${LITERAL}!`).split(LITERAL);
  const written = new Set<number>();
  let length = 0;
  for (const part of parts.slice(0, -1)) {
    length += part.length;
    written.add(length);
  }
  const paragraph = { text: parts.join(''), written };
  const addresses = findAddresses(paragraph);
  const meaningful = [
    ...blockSigns(paragraph),
    ...inlineSigns(paragraph, addresses),
    ...emphasisSigns(paragraph, addresses),
  ];
  return write(paragraph, addresses, new Set(meaningful.filter((at) => written.has(at))));
}

const range = (from: number, length: number) => Array.from({ length }, (_, offset) => from + offset);
const positions = (text: string, pattern: RegExp) => Array.from(text.matchAll(pattern), ({ index }) => index);
const isMarkup = ({ text, written }: Paragraph, at: number) => PUNCTUATION.test(text[at] ?? '') && !written.has(at);
const isInside = (addresses: Address[], at: number) =>
  addresses.some(({ from, to, hasScheme }) => hasScheme && from <= at && at < to);

/** As the parser reads it, which leaves closing stars to the emphasis. */
const addressAtStart = (text: string) => linkify.matchAtStart(text)?.raw.replace(/\*+$/, '') ?? '';

function findAddresses(paragraph: Paragraph): Address[] {
  const { text } = paragraph;
  const addresses: Address[] = [];
  for (const { index: from, 1: scheme } of text.matchAll(/(?<![a-z\d.+-])(?:(https?|ftp):\/\/|www\.)/gi)) {
    if (from < (addresses.at(-1)?.to ?? 0)) continue;
    let end = from;
    while (/\S/.test(text[end] ?? '') && !isMarkup(paragraph, end)) end += 1;
    const word = text.slice(from, end);
    // The parser takes an address with a scheme first, also out of the middle of one without.
    const { length } = addressAtStart(scheme ? word : word.replace(/(https?|ftp):\/\/.*/i, ''));
    // The text of a link is no address of its own.
    const isLinkText = isMarkup(paragraph, end) && text[end] === ']';
    if (length > 0 && !isLinkText) addresses.push({ from, to: from + length, hasScheme: scheme !== undefined });
  }
  return addresses;
}

/** Each matches a line up to the sign that would make a block of it. */
const BLOCK_STARTS = [
  /^(?=#{1,6}(?:\s|$))/, // heading
  /^(?=>)/, // quote
  /^(?=[-+*](?:\s|$))/, // list
  /^\d{1,9}(?=[.)](?:\s|$))/, // numbered list
  /^(?=([-*_])(?:\s*\1){2,}\s*$)/, // rule
  /^(?=```|~~~)/, // fence
];
/** These turn the line above into a heading or a table's head. */
const UNDERLINES = [/^(?==+\s*$)/, /^(?=[|:\s]*-[-|:\s]*$)/];

function blockSigns({ text }: Paragraph): number[] {
  const lastDefinition = text.lastIndexOf(']:');
  let hasLineAbove = false;
  return Array.from(text.matchAll(/(?<=^|\n)([ \t]*)([^\n]*)/g)).flatMap(({ index, 1: indent = '', 2: line = '' }) => {
    const start = index + indent.length;
    const patterns = hasLineAbove ? [...BLOCK_STARTS, ...UNDERLINES] : BLOCK_STARTS;
    const definesLink = !hasLineAbove && line.startsWith('[') && start < lastDefinition;
    hasLineAbove = line !== '';
    if (definesLink) return start;
    const [before] = patterns.flatMap((pattern) => pattern.exec(line)?.[0] ?? []);
    // What remained of a run of these signs could close an emphasis.
    return before === undefined ? [] : range(start + before.length, /^([*_~])\1*/.exec(line)?.[0].length ?? 1);
  });
}

function inlineSigns(paragraph: Paragraph, addresses: Address[]): number[] {
  const { text, written } = paragraph;
  const isSign = (at: number) => isMarkup(paragraph, at);
  const brackets = positions(text, /[[\]]/g);
  const hasLink = brackets.some((at) => text[at] === '[' && isSign(at) && !(text[at - 1] === '!' && isSign(at - 1)));
  const lastTarget = positions(text, /\]\(/g).findLast((at) => written.has(at)) ?? -1;
  const ticks = Array.from(text.matchAll(/`+/g));
  const hasCode = ticks.some(({ index, 0: run }) => range(index, run.length).some(isSign));
  const starts = new Set(addresses.map(({ from }) => from));
  return [
    ...brackets.filter((at) => hasLink || (text[at] === '[' && at < lastTarget)),
    ...positions(text, /!\[/g).filter((at) => isSign(at + 1)),
    // The last run of backticks has nothing to close it.
    ...(hasCode ? ticks : ticks.slice(0, -1)).flatMap(({ index, 0: run }) => range(index, run.length)),
    ...positions(text, /\\/g).filter(
      (at) => PUNCTUATION.test(text[at + 1] ?? '') || text[at + 1] === '\n' || starts.has(at + 1),
    ),
    ...positions(text, /&(?=#?\w+;)/g),
    ...positions(text, /<(?=[^ \n<>:@]*[:@][^ \n<>]*>)/g),
  ];
}

const isBlank = (character = ' ') => ' \t\n'.includes(character);
const isWordy = (character = '') => /[\p{L}\p{N}]/u.test(character);

/** A run of signs is escaped where it could open an emphasis that a later one could close. */
function emphasisSigns(paragraph: Paragraph, addresses: Address[]): number[] {
  const { text } = paragraph;
  // An address may get a bracket before it.
  const starts = new Set(addresses.map(({ from }) => from));
  return [/\*+/g, /_+/g, /~{2,}/g].flatMap((pattern) => {
    const runs = Array.from(text.matchAll(pattern), ({ index, 0: run }) => {
      const [before, after] = [text[index - 1], text[index + run.length]];
      // An underscore inside a word is only a character.
      const isUnderscore = run.startsWith('_');
      return {
        signs: range(index, run.length),
        opens: !isBlank(after) && !(isUnderscore && isWordy(before)),
        closes: !isBlank(before) && !(isUnderscore && isWordy(after) && !starts.has(index + run.length)),
      };
    }).filter(({ signs }) => !signs.every((at) => isInside(addresses, at)));
    const hasMarkup = runs.some(({ signs }) => signs.some((at) => isMarkup(paragraph, at)));
    const lastCloser = runs.findLastIndex(({ closes }) => closes);
    return runs.flatMap(({ signs, opens, closes }, index) =>
      (hasMarkup ? opens || closes : opens && index < lastCloser) ? signs : [],
    );
  });
}

/** From the end, since how an address is written depends on what follows it. */
function write({ text, written }: Paragraph, addresses: Address[], escaped: Set<number>): string {
  const endingAt = new Map(addresses.map((address) => [address.to, address]));
  let rest = '';
  let end = text.length;
  while (end > 0) {
    const address = endingAt.get(end);
    if (address) {
      const { from, hasScheme } = address;
      const shown = text.slice(from, end);
      const isBare = hasScheme
        ? addressAtStart(shown + firstWord(rest)) === shown
        : !range(from, shown.length).some((at) => escaped.has(at));
      if (isBare) rest = shown + rest;
      else if (hasScheme) rest = `<${shown}>${rest}`;
      else {
        rest = `[${shown.replace(/[\\`*_~[\]&<]/g, '\\$&')}](http://${shown.replace(/[\\()&]/g, '\\$&')})${rest}`;
        if (text[from - 1] === '!') escaped.add(from - 1);
      }
      end = from;
    } else {
      end -= 1;
      // What is no address as it was written mustn't become one that swallows the backslashes after it.
      const swallows = written.has(end) && text.startsWith('://', end) && firstWord(rest).includes('\\');
      rest = (escaped.has(end) || swallows ? '\\' : '') + text[end] + rest;
    }
  }
  return rest;
}

const firstWord = (text: string) => /^\S*/.exec(text)?.[0] ?? '';
