// Anybody can send a message, so the work of parsing and drawing one is bounded.
import type { Token } from 'markdown-it';
import { createMarkdownParser } from './markdown-parser.ts';

const MAX_DEPTH = 20;
/** In tokens, of which an element takes two. */
const MAX_COST = 2000;
/** A picture is a component and a request. */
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
// Counted while parsing: the tokens of a hostile table take long to make, let alone to draw.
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

/** From each possible start of an address, the parser may search to the end of its word. */
function addressSearchOf(text: string): number {
  const words = text.split(/\s+/);
  return words.reduce((sum, word) => sum + word.length * (word.match(/\/\/|www\.|@/gi)?.length ?? 0), 0);
}

/** The tokens of a message; nothing for one that is nested too deeply or has too many elements. */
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
