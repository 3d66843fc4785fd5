// Converts between the editor's document and Markdown.
import { defaultMarkdownSerializer, MarkdownParser, MarkdownSerializer } from 'prosemirror-markdown';
import type { Node } from 'prosemirror-model';
import { createMarkdownParser } from '../formats/markdown-parser.ts';
import { schema } from './document.ts';
import { escapeParagraph, literal } from './markdown-escapes.ts';

const tokenizer = createMarkdownParser();
// Auto-linked URLs stay plain text in the editor.
tokenizer.core.ruler.push('plain_addresses', ({ tokens }) => {
  for (const token of tokens) {
    token.children = token.children?.filter(({ markup }) => markup !== 'linkify' && markup !== 'autolink') ?? null;
  }
});

// The editor shows paragraphs as lines, so each blank line between two of them needs a paragraph of its own.
tokenizer.core.ruler.push('blank_lines', (state) => {
  let lastLine: number | undefined;
  state.tokens = state.tokens.flatMap((token) => {
    if (token.level > 0 || !token.map) return token;
    const isParagraph = token.type === 'paragraph_open';
    const length = isParagraph && lastLine !== undefined ? token.map[0] - lastLine : 0;
    lastLine = isParagraph ? token.map[1] : undefined;
    const blank = () => [new state.Token('paragraph_open', 'p', 1), new state.Token('paragraph_close', 'p', -1)];
    return [...Array.from({ length }, blank).flat(), token];
  });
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
  // The editor has no tables; only their text is kept.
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

export function readMarkdown(text: string): Node {
  const doc = reader.parse(text);
  // The caret stands on the new line that a final line break begins.
  return text.endsWith('\n') ? doc.copy(doc.content.addToEnd(schema.node('paragraph'))) : doc;
}

/** Reads plain text into one paragraph; text offset 0 is document position 1. */
export const readPlain = (text: string): Node => schema.node('doc', null, schema.node('paragraph', null, inline(text)));

export const inline = (text: string): Node[] =>
  text
    .split(/\r\n?|\n/)
    .flatMap((line, index) => [...(index ? [schema.node('hard_break')] : []), ...(line ? [schema.text(line)] : [])]);

const { nodes, marks } = defaultMarkdownSerializer;

const target = (address: string) => address.replace(/[\\()]/g, '\\$&').replaceAll(' ', '%20');
const PAIRED_BRACKETS = /^[^[\]]*(?:\[[^[\]]*\][^[\]]*)*$/;
const altText = (name: string) => name.replace(PAIRED_BRACKETS.test(name) ? /[\\`<]/g : /[\\`<[\]]/g, '\\$&');

/** Pictures that haven't finished uploading are left out. */
export function markdownWriter(addressOf = (source: string): string | undefined => source): (doc: Node) => string {
  const lineWriter = new MarkdownSerializer(
    {
      ...nodes,
      image(state, { attrs }) {
        const address = addressOf(attrs.src);
        if (address) state.write(`![${altText(attrs.alt)}](${target(address)})`);
      },
      text: (state, { text = '' }) => state.write(literal(text)),
    },
    {
      ...marks,
      strike: { open: '~~', close: '~~', mixable: true, expelEnclosingWhitespace: true },
      link: { open: '[', close: (_, { attrs }) => `](${target(attrs.href)})`, mixable: true },
    },
  );
  // Line by line, so that no emphasis spans a blank line.
  const writeText = (block: Node, lineBreak: string) =>
    escapeParagraph(
      linesOf(block)
        .map((line) => lineWriter.serialize(schema.node('doc', null, schema.node('paragraph', null, line))))
        .join(lineBreak),
    );
  const blockWriter = new MarkdownSerializer(
    {
      ...nodes,
      bullet_list: (state, list) => state.renderList(list, '  ', () => '- '),
      paragraph(state, paragraph) {
        state.text(writeText(paragraph, '\n'), false);
        state.closeBlock(paragraph);
      },
      heading(state, heading) {
        state.write(`${'#'.repeat(heading.attrs.level)} ${writeText(heading, ' ').replace(/ (#+)$/, ' \\$1')}`);
        state.closeBlock(heading);
      },
    },
    {},
  );
  const writeBlock = (block: Node) =>
    blockWriter.serialize(schema.node('doc', null, block), { tightLists: true }).trim();
  return (doc) => withLinesJoined(doc).map(writeBlock).filter(Boolean).join('\n\n');
}

function linesOf({ children }: Node): Node[][] {
  const lines: Node[][] = [[]];
  for (const child of children) {
    if (child.type === schema.nodes.hard_break) lines.push([]);
    else lines.at(-1)?.push(child);
  }
  return lines;
}

/** Adjacent editor paragraphs were typed as lines, so they become lines of one Markdown paragraph. */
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
