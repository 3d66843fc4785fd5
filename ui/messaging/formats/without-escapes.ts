// Matches a fence's whole run of characters: backtracking to shorter runs would take quadratic time.
const FENCED_CODE = /^[ >]*(?<fence>`{3,}(?!`)|~{3,}(?!~))[^`\n]*\n[\s\S]*?^[ >]*\k<fence>/;
const CODE_SPAN = /(?<!`)(?<ticks>`{1,8})(?!`)[^\n]*?(?<!`)\k<ticks>(?!`)/;
const BRACKETED_ADDRESS = /<(?<address>(?:https?|ftp):\/\/[^\s<>]+)>/;
const ESCAPE = /\\(?<sign>[!-/:-@[-`{-~])/;
const PIECES = new RegExp(
  [ESCAPE, FENCED_CODE, CODE_SPAN, BRACKETED_ADDRESS].map(({ source }) => source).join('|'),
  'gim',
);

/** A message's Markdown without the escapes that the composer added. Code keeps its backslashes. */
export const withoutEscapes = (markdown: string): string =>
  markdown.replace(PIECES, (piece, ...rest) => {
    const { sign, address } = rest.at(-1) as Record<string, string | undefined>;
    return sign ?? address ?? piece;
  });
