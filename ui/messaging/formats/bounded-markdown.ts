// Messages are untrusted, so the cost of parsing and rendering one is limited.
import type { Token } from 'markdown-it';
import { createMarkdownParser } from './markdown-parser.ts';

const MAX_DEPTH = 20;
/** In tokens, of which an element takes two. */
const MAX_COST = 2000;
/** A picture costs a component and a request. */
const COSTS: Record<string, number> = { image: 80, link_open: 4 };

/** In characters. */
const MAX_ADDRESS_SEARCH = 300_000;

class TooComplex extends Error {}

let cost = 0;
function spend(amount: number) {
  cost += amount;
  if (cost > MAX_COST) throw new TooComplex();
}

const parser = createMarkdownParser();
// Counted while parsing: a hostile table is slow even to tokenise.
parser.block.State = class extends parser.block.State {
  override push(...token: Parameters<InstanceType<typeof parser.block.State>['push']>) {
    spend(1);
    return super.push(...token);
  }
};
// Each inline rule runs here first, also while the parser only looks ahead for the end of a link.
parser.inline.ruler.after('text', 'cost', () => {
  spend(1);
  return false;
});

function walk(tokens: Token[], outerDepth: number) {
  let depth = outerDepth;
  for (const { type, nesting, children } of tokens) {
    depth += nesting;
    if (depth > MAX_DEPTH) throw new TooComplex();
    spend(COSTS[type] ?? 1);
    if (children) walk(children, depth);
  }
}

/** Estimates the linkify cost: from each possible URL start, the parser may scan to the end of the word. */
function addressSearchOf(text: string): number {
  const words = text.split(/\s+/);
  return words.reduce((sum, word) => sum + word.length * (word.match(/\/\/|www\.|@/gi)?.length ?? 0), 0);
}

/** The tokens of a message; undefined if it is nested too deeply or has too many elements. */
export function parseBoundedMarkdown(text: string): Token[] | undefined {
  if (addressSearchOf(text) > MAX_ADDRESS_SEARCH) return undefined;
  try {
    cost = 0;
    const tokens = parser.parse(text, {});
    cost = 0;
    walk(tokens, 0);
    return tokens;
  } catch (error) {
    if (!(error instanceof TooComplex)) throw error;
  }
}
