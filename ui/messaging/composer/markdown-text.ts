// A text under the hand of its writer, and the Markdown as which it travels. Lists of conversations, notices and search
// show that Markdown as it is, and a lone address in it becomes a card: it must hold no sign more than its meaning needs.
import { defaultMarkdownSerializer, MarkdownParser, MarkdownSerializer } from 'prosemirror-markdown';
import type { Node } from 'prosemirror-model';
import { createMarkdownParser } from '../formats/markdown-parser.ts';
import { schema } from './document.ts';

const tokenizer = createMarkdownParser();
// Addresses that are links by themselves stay text here, as they were typed.
tokenizer.normalizeLinkText = (address) => address;
tokenizer.core.ruler.push('plain_addresses', ({ tokens }) => {
  for (const token of tokens) {
    token.children = token.children?.filter(({ markup }) => markup !== 'linkify' && markup !== 'autolink') ?? null;
  }
});

const cell = { block: 'paragraph' };
const row = { ignore: true };
const reader = new MarkdownParser(schema, tokenizer as never, {
  paragraph: { block: 'paragraph' },
  heading: { block: 'heading', getAttrs: ({ tag }) => ({ level: Number(tag.slice(1)) }) },
  blockquote: { block: 'blockquote' },
  bullet_list: { block: 'bullet_list' },
  ordered_list: { block: 'ordered_list', getAttrs: (token) => ({ order: Number(token.attrGet('start') ?? 1) }) },
  list_item: { block: 'list_item' },
  code_block: { block: 'code_block', noCloseToken: true },
  fence: { block: 'code_block', getAttrs: ({ info }) => ({ params: info }), noCloseToken: true },
  hr: { node: 'horizontal_rule' },
  // The editor has no tables. Their words stay.
  ...{ table: row, thead: row, tbody: row, tr: row, th: cell, td: cell },
  image: {
    node: 'image',
    getAttrs: (token) => ({
      src: token.attrGet('src'),
      alt: token.children?.map(({ content }) => content).join(''),
    }),
  },
  hardbreak: { node: 'hard_break' },
  softbreak: { node: 'hard_break' },
  link: { mark: 'link', getAttrs: (token) => ({ href: token.attrGet('href'), title: token.attrGet('title') }) },
  em: { mark: 'em' },
  strong: { mark: 'strong' },
  s: { mark: 'strike' },
  code_inline: { mark: 'code', noCloseToken: true },
});

export const readMarkdown = (text: string): Node => reader.parse(text);

/** Each character as it is, in one paragraph: the text's offset 0 is the position 1 there. */
export const readPlain = (text: string): Node => schema.node('doc', null, schema.node('paragraph', null, inline(text)));

export const inline = (text: string): Node[] =>
  text
    .split(/\r\n?|\n/)
    .flatMap((line, index) => [...(index ? [schema.node('hard_break')] : []), ...(line ? [schema.text(line)] : [])]);

/** Stands before every character that might be taken for a sign of Markdown. */
const MARK = '\u0001';
const marked = (text: string) => text.replace(/[!-/:-@[-`{-~]/g, `${MARK}$&`);

const { nodes, marks } = defaultMarkdownSerializer;

/** A picture whose address isn't known yet is left out. */
export function markdownWriter(addressOf = (source: string): string | undefined => source): (doc: Node) => string {
  const serializer = new MarkdownSerializer(
    {
      ...nodes,
      bullet_list: (state, list) => state.renderList(list, '  ', () => '- '),
      image(state, { attrs }) {
        const address = addressOf(attrs.src);
        if (address) state.write(`![${marked(attrs.alt)}](${address.replace(/[()]/g, '\\$&')})`);
      },
      hard_break: (state) => state.write('\n'),
      text: (state, { text = '' }) => state.text(marked(text), false),
    },
    {
      ...marks,
      strike: { open: '~~', close: '~~', mixable: true, expelEnclosingWhitespace: true },
      link: { open: '[', close: (_, { attrs }) => `](${attrs.href.replace(/[()]/g, '\\$&')})`, mixable: true },
    },
  );
  const writeBlock = (block: Node) =>
    withFewEscapes(serializer.serialize(schema.node('doc', null, block), { tightLists: true }).trim());
  return (doc) => withLinesJoined(doc).map(writeBlock).filter(Boolean).join('\n\n');
}

/** Paragraphs one below another were typed as lines, and are lines of one paragraph in a message. */
function withLinesJoined({ children }: Node): Node[] {
  const { paragraph } = schema.nodes;
  const blocks: Node[] = [];
  for (const block of children) {
    const before = blocks.at(-1);
    if (before?.type === paragraph && block.type === paragraph) {
      const lines = [...before.children, schema.node('hard_break'), ...block.children];
      blocks.splice(-1, 1, schema.node('paragraph', null, lines));
    } else blocks.push(block);
  }
  return blocks;
}

/** How many characters may be read again for one block. Whatever isn't tried by then keeps its backslash. */
const EFFORT = 20_000;

/** With a backslash before every mark the text surely means what was written. Those that change nothing go. */
function withFewEscapes(text: string): string {
  const parts = text.split(MARK);
  const escaped = parts.map((_, index) => index > 0);
  const write = () => parts.map((part, index) => (escaped[index] ? `\\${part}` : part)).join('');
  if (parts.length === 1) return text;

  const meaning = readMarkdown(write());
  let effort = EFFORT;
  const drop = (from: number, to: number) => {
    if (effort < 0) return;
    effort -= text.length;
    escaped.fill(false, from, to);
    if (readMarkdown(write()).eq(meaning)) return;
    escaped.fill(true, from, to);
    if (to - from === 1) return;
    const middle = (from + to) >> 1;
    // From the end: of a pair the first keeps its backslash.
    drop(middle, to);
    drop(from, middle);
  };
  drop(1, parts.length);
  return write();
}
