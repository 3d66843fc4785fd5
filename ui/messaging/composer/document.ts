import { Schema } from 'prosemirror-model';
import { looks } from '../messages/markdown.tsx';

/** The editor's schema: all Markdown that a message supports, except tables. */
export const schema = new Schema({
  nodes: {
    doc: { content: 'block+' },
    paragraph: { group: 'block', content: 'inline*', parseDOM: [{ tag: 'p' }], toDOM: () => ['p', 0] },
    heading: {
      group: 'block',
      content: 'inline*',
      attrs: { level: { default: 3 } },
      defining: true,
      parseDOM: [1, 2, 3, 4, 5, 6].map((level) => ({ tag: `h${level}`, attrs: { level } })),
      // The cast only satisfies the type checker; level 3 reads looks.h3.
      toDOM: ({ attrs: { level } }) => [`h${level}`, { class: looks[`h${level as 1}`] }, 0],
    },
    blockquote: {
      group: 'block',
      content: 'block+',
      defining: true,
      parseDOM: [{ tag: 'blockquote' }],
      toDOM: () => ['blockquote', { class: looks.blockquote }, 0],
    },
    bullet_list: {
      group: 'block',
      content: 'list_item+',
      parseDOM: [{ tag: 'ul' }],
      toDOM: () => ['ul', { class: looks.ul }, 0],
    },
    ordered_list: {
      group: 'block',
      content: 'list_item+',
      attrs: { order: { default: 1 } },
      parseDOM: [{ tag: 'ol', getAttrs: (list) => ({ order: (list as HTMLOListElement).start }) }],
      // The start number goes out here and is read back by getAttrs, so a list that begins at 3
      // still does after copy and paste.
      toDOM: ({ attrs }) => ['ol', { start: attrs.order, class: looks.ol }, 0],
    },
    list_item: { content: 'paragraph block*', defining: true, parseDOM: [{ tag: 'li' }], toDOM: () => ['li', 0] },
    code_block: {
      group: 'block',
      content: 'text*',
      marks: '',
      code: true,
      defining: true,
      attrs: { params: { default: '' } },
      parseDOM: [{ tag: 'pre', preserveWhitespace: 'full' }],
      // The 0 marks where the text goes, inside the inner code element. Parsing matches the outer
      // pre and keeps its whitespace in full, so indentation and line breaks survive.
      toDOM: () => ['pre', { class: looks.pre }, ['code', 0]],
    },
    horizontal_rule: { group: 'block', parseDOM: [{ tag: 'hr' }], toDOM: () => ['hr', { class: looks.hr }] },
    text: { group: 'inline' },
    image: {
      group: 'inline',
      inline: true,
      attrs: { src: {}, alt: { default: '' } },
      draggable: true,
      parseDOM: [
        {
          // Other sources are local to this machine.
          tag: 'img[src^=http]',
          // The selector admits http and https addresses, so the blob: URL of a picture that is
          // still uploading yields no image. src has no default and must be given.
          getAttrs: (image) => ({ src: image.getAttribute('src'), alt: image.getAttribute('alt') ?? '' }),
        },
      ],
      toDOM: ({ attrs: { src, alt } }) => ['img', { src, alt }],
    },
    hard_break: {
      group: 'inline',
      inline: true,
      selectable: false,
      linebreakReplacement: true,
      // Makes a break count as a newline in the node's text. With linebreakReplacement set,
      // setBlockType turns breaks into newlines when a paragraph becomes a code block, and back
      // again.
      leafText: () => '\n',
      parseDOM: [{ tag: 'br' }],
      toDOM: () => ['br'],
    },
  },
  marks: {
    link: {
      attrs: { href: {}, title: { default: null } },
      inclusive: false,
      // As the mark isn't inclusive, text typed right after a link stays outside it.
      toDOM: ({ attrs: { href } }) => ['a', { href, class: 'text-accent underline underline-offset-3' }, 0],
    },
    em: { parseDOM: [{ tag: 'em' }], toDOM: () => ['em', { class: looks.em }, 0] },
    strong: { parseDOM: [{ tag: 'strong' }], toDOM: () => ['strong', { class: looks.strong }, 0] },
    strike: { parseDOM: [{ tag: 's' }], toDOM: () => ['s', { class: looks.s }, 0] },
    code: { code: true, parseDOM: [{ tag: 'code' }], toDOM: () => ['code', { class: looks.code }, 0] },
  },
});
