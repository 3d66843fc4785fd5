import MarkdownIt from 'markdown-it';
import cjkFriendly from 'markdown-it-cjk-friendly';

/** What Markdown means in a message: CommonMark with GitHub's extensions. Tags in the text are text. */
export function createMarkdownParser() {
  // The plugin makes `**八点！**别迟到` bold: the plain rules want a blank between a punctuation mark and the next word.
  const parser = new MarkdownIt({ linkify: true }).use(cjkFriendly);

  // An address is shown as it was written, without decoding.
  parser.normalizeLinkText = (address) => address;

  // "www.zovo.example" is an address too, without "http://" before it.
  parser.linkify.add('www.', {
    validate: (text, position, linkify) =>
      Math.max(0, linkify.testSchemaAt(`//www.${text.slice(position)}`, 'http:', 0) - '//www.'.length),
    normalize: (match) => {
      match.url = `http://${match.url}`;
    },
  });
  return parser;
}
