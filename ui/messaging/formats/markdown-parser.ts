import MarkdownIt from 'markdown-it';
import cjkFriendly from 'markdown-it-cjk-friendly';

/** The Markdown dialect of messages: CommonMark with GitHub's extensions. HTML tags are plain text. */
export function createMarkdownParser() {
  // The plugin makes `**八点！**别迟到` bold: CommonMark requires a space between punctuation and the next word.
  const parser = new MarkdownIt({ linkify: true }).use(cjkFriendly);

  // Show URLs as written, without decoding.
  parser.normalizeLinkText = (address) => address;

  // Also link "www.zovo.example", without a scheme.
  parser.linkify.add('www.', {
    validate: (text, position, linkify) =>
      Math.max(0, linkify.testSchemaAt(`//www.${text.slice(position)}`, 'http:', 0) - '//www.'.length),
    normalize: (match) => {
      match.url = `http://${match.url}`;
    },
  });
  return parser;
}
