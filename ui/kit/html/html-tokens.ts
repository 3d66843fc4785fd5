export interface Tag {
  name: string;
  isEnd: boolean;
  /** What follows the name, including the `>`. */
  rest: string;
}

const MARKUP = /<!--(?:-?>|.*?(?:--!?>|$))|<(\/?)([a-z][^\s/>]*)|<[!?/][^>]*>?/gis;
/** A quoted value may contain `>`. */
const PART_OF_TAG = /[^=>]*(?:=\s*(?:"[^"]*"|'[^']*')?|>|$)/y;
/** Elements whose content is no markup, and isn't shown. */
const HIDDEN = /^(script|style|title|iframe|noscript|noembed|noframes)$/;

function endOfTag(html: string, start: number): number | undefined {
  PART_OF_TAG.lastIndex = start;
  while (PART_OF_TAG.test(html)) {
    const end = PART_OF_TAG.lastIndex;
    if (html[end - 1] === '>') return end;
    if (end === html.length) return undefined;
  }
}

/** Splits HTML into tags and text with its entities, without comments. Takes linear time, whatever the input. */
export function* tokensOf(html: string): Generator<string | Tag> {
  let position = 0;
  while (position < html.length) {
    MARKUP.lastIndex = position;
    const match = MARKUP.exec(html);
    if (match?.index !== position) yield html.slice(position, match?.index);
    if (!match) return;
    position = match.index + match[0].length;
    const name = match[2]?.toLowerCase();
    if (!name) continue;

    const end = endOfTag(html, position);
    if (!end) return;
    const isEnd = match[1] === '/';
    yield { name, isEnd, rest: html.slice(position, end) };
    position = end;
    if (isEnd) continue;
    if (name === 'pre' && html[position] === '\n') position += 1;
    if (!HIDDEN.test(name)) continue;
    const endTag = new RegExp(`</${name}`, 'gi');
    endTag.lastIndex = position;
    position = endTag.exec(html)?.index ?? html.length;
  }
}
