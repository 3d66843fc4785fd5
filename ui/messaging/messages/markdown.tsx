/*
 * Turns message text into React nodes. The parser returns a flat token list, or nothing, in which
 * case the text appears as one scrollable paragraph. Otherwise a stack folds the list into a tree,
 * and each finished token becomes an element; an inline token holds its own token list, so the two
 * functions call each other. Pictures and links are handed to the caller's callbacks, which decide
 * what an address may do.
 */
import type { Token } from 'markdown-it';
import { createElement, Fragment, type ReactNode } from 'react';
import { parseBoundedMarkdown } from '../formats/bounded-markdown.ts';
import { withoutEscapes } from '../formats/without-escapes.ts';

interface MarkdownProps {
  text: string;
  drawImage: (source: string, alt: string) => ReactNode;
  drawLink: (address: string, content: ReactNode) => ReactNode;
}

export const looks = {
  p: 'my-1',
  h1: 'my-1 text-title font-semibold',
  h2: 'my-1 text-lead font-semibold',
  h3: 'my-1 font-semibold',
  h4: 'my-1 font-semibold',
  h5: 'my-1 font-semibold',
  h6: 'my-1 font-semibold',
  strong: 'font-bold text-white',
  em: 'italic opacity-85',
  s: 'line-through opacity-60',
  blockquote: 'my-1 border-l-3 border-accent pl-2.5 opacity-85',
  ul: 'my-1 list-disc pl-4.5 marker:text-muted',
  ol: 'my-1 list-decimal pl-4.5 marker:text-muted',
  code: 'rounded-[4px] border border-line bg-window px-1 py-px text-note',
  pre: 'my-1 overflow-x-auto rounded-s border border-line bg-window px-3 py-2 text-left text-note',
  hr: 'my-2 border-line',
  table: 'my-1 block max-w-full overflow-x-auto',
  th: 'border border-line px-2.5 py-1 font-semibold',
  td: 'border border-line px-2.5 py-1',
};

/** Above this many lines layout is too slow, so the lines are joined. */
const MAX_LINES = 2000;

/** Renders a message's Markdown; a text that is too complex is shown unformatted. */
export function Markdown({ text, ...drawn }: MarkdownProps): ReactNode {
  const tokens = parseBoundedMarkdown(text);
  if (tokens) return draw(tokens, drawn);
  // Without this class the browser collapses line breaks into spaces. A text of 2000 lines keeps
  // its breaks, one of 2001 loses them.
  const lines = text.split('\n').length > MAX_LINES ? '' : 'whitespace-pre-wrap';
  return <p className={`${looks.p} max-h-120 overflow-y-auto ${lines}`}>{withoutEscapes(text)}</p>;
}

type Drawn = Omit<MarkdownProps, 'text'>;

/** Builds a tree from the parser's flat list of opening, content and closing tokens. */
function draw(tokens: Token[], drawn: Drawn): ReactNode {
  // A stack of unfinished elements, innermost last. The bottom entry has no token and collects the
  // top-level nodes, which are the result.
  const open: { token?: Token; content: ReactNode[]; hasImage?: boolean }[] = [{ content: [] }];
  for (const [index, token] of tokens.entries()) {
    if (token.nesting === 1) {
      open.push({ token, content: [] });
      continue;
    }
    // A picture opens its preview, so a link around it is dropped: its target would be hidden.
    if (token.type === 'image') for (const outer of open) outer.hasImage = true;
    // For bold text, the opening token pushes an entry, the text lands in it, and the closing
    // token pops it. The pop must come before the next line, so that the finished element goes
    // into its parent.
    const done = token.nesting === -1 ? open.pop() : undefined;
    const inner = open.at(-1)?.content;
    // In a list item the text's inline token comes two after the item's opening token. The
    // checkbox must be taken before the token is drawn below, because that step cuts the mark from
    // the text.
    if (tokens[index - 2]?.type === 'list_item_open') inner?.push(takeCheckbox(token));
    const isDropped = done?.hasImage && token.type === 'link_close';
    // The opening token is drawn rather than the closing one, since it carries attributes such as
    // the link address. A dropped link leaves its content in place.
    const node = isDropped ? done.content : element(done?.token ?? token, done?.content, drawn);
    inner?.push(<Fragment key={index}>{node}</Fragment>);
  }
  return open[0]?.content;
}

function element(token: Token, content: ReactNode, drawn: Drawn): ReactNode {
  switch (token.type) {
    case 'inline':
      return draw(token.children ?? [], drawn);
    case 'text':
      return token.content;
    case 'softbreak':
    case 'hardbreak':
      return <br />;
    case 'code_inline':
      return <code className={looks.code}>{token.content}</code>;
    case 'fence':
    case 'code_block':
      return (
        <pre className={looks.pre}>
          <code>{token.content}</code>
        </pre>
      );
    case 'image':
      return drawn.drawImage(String(token.attrGet('src') ?? ''), token.content);
    case 'link_open':
      return drawn.drawLink(String(token.attrGet('href') ?? ''), content);
  }
  // markdown-it hides the paragraphs of tight lists, so only their content is drawn, without
  // paragraph margins.
  if (token.hidden) return content;
  // markdown-it stores a table column's alignment in a style attribute. Only center and right are
  // taken from it; left or no style gives undefined.
  const align = /center|right/.exec(String(token.attrGet('style')))?.[0] as 'center' | 'right' | undefined;
  const start = token.attrGet('start');
  return createElement(
    token.tag,
    {
      className: looks[token.tag as keyof typeof looks],
      start: start ? Number(start) : undefined,
      style: align && { textAlign: align },
    },
    content,
  );
}

/** A list item that begins with `[ ]` or `[x]` gets a checkbox. */
function takeCheckbox({ children }: Token): ReactNode {
  const first = children?.[0];
  // For "[x] a" the mark is four characters long, brackets and space included, which leaves "a".
  // An upper-case X also counts as checked.
  const mark = first?.type === 'text' && /^\[([ x])\]\s/i.exec(first.content);
  if (!mark) return null;
  first.content = first.content.slice(mark[0].length);
  return (
    <input
      key="box"
      type="checkbox"
      disabled
      checked={mark[1] !== ' '}
      className="mr-1.5 align-[-2px] accent-(--color-accent)"
    />
  );
}
