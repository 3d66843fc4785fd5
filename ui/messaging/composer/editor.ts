// The ProseMirror rich-text editor; loaded on first use.
import { baseKeymap, chainCommands, newlineInCode, toggleMark } from 'prosemirror-commands';
import { history, redo, redoDepth, undo, undoDepth } from 'prosemirror-history';
import {
  InputRule,
  inputRules,
  textblockTypeInputRule,
  undoInputRule,
  wrappingInputRule,
} from 'prosemirror-inputrules';
import { keymap } from 'prosemirror-keymap';
import { Fragment, type MarkType, type Node, Slice } from 'prosemirror-model';
import { liftListItem, sinkListItem, splitListItem } from 'prosemirror-schema-list';
import { type Command, EditorState, Plugin, TextSelection } from 'prosemirror-state';
import { Decoration, DecorationSet, EditorView } from 'prosemirror-view';
import { disposables } from '../../kit/disposables.ts';
import { Turns } from '../../kit/flow.ts';
import { createStore, type Observable } from '../../kit/store.ts';
import { toast } from '../../service/window/toast-store.ts';
import { schema } from './document.ts';
import { inline, markdownWriter, readMarkdown, readPlain } from './markdown-text.ts';

const { nodes, marks } = schema;

export interface EditorOptions {
  /** Markdown, unless it was typed into a plain field. */
  text: string;
  /** The selection in the plain field. */
  typed?: { from: number; to: number };
  compact: boolean;
  /** The parent must have the text by the time this returns. */
  onChange: (text: string) => void;
  onSend: () => void;
  /** Returns the uploaded picture's URL. */
  upload: (file: File) => Promise<string>;
}

export interface Editor extends Observable<EditorState> {
  /** In compact mode Enter sends; otherwise Enter starts a new line and Ctrl+Enter sends. */
  setCompact(compact: boolean): void;
  /** Replaces the document, unless the text is the editor's own last output. */
  setText(text: string): void;
  /** Keeps the text, and drops the undo history and a send that waits for an upload. */
  leaveConversation(): void;
  insertText(text: string): void;
  insertImage(address: string, name?: string): void;
  /** Shows the picture at once; it becomes part of the text when its upload finishes. */
  uploadImage(file: File): void;
  run(command: Command): void;
  /** Sends once all uploads have finished, unless the text was edited meanwhile. */
  send(): void;
  focus(): void;
  close(): void;
}

export function openEditor(place: HTMLElement, options: EditorOptions): Editor {
  const owned = disposables();
  /** Maps the local URLs of inline pictures to their uploaded URLs. */
  const addresses = new Map<string, string>();
  const uploads = new Map<string, Promise<void>>();
  const write = markdownWriter((source) => (isLocal(source) ? addresses.get(source) : source));
  /** The text that the parent currently holds. */
  let known = options.text;
  let { compact } = options;
  const sends = new Turns();
  owned.add(() => sends.end());

  const lineBreak = chainCommands(newlineInCode, (now, dispatch) => {
    dispatch?.(now.tr.replaceSelectionWith(nodes.hard_break.create()).scrollIntoView());
    return true;
  });
  const always = [
    markRules,
    keymap({
      Enter: () => compact && send(),
      'Mod-Enter': () => send(),
      'Shift-Enter': lineBreak,
      'Mod-z': undo,
      'Mod-y': redo,
      'Shift-Mod-z': redo,
      'Mod-b': toggleMark(marks.strong),
      'Mod-i': toggleMark(marks.em),
      Backspace: undoInputRule,
      Tab: sinkListItem(nodes.list_item),
      'Shift-Tab': liftListItem(nodes.list_item),
    }),
    keymap({ Enter: splitListItem(nodes.list_item) }),
    keymap(baseKeymap),
    history(),
    new Plugin({ props: { decorations: ({ doc }) => DecorationSet.create(doc, uploading(doc)) } }),
  ];

  const plugins = () => (compact ? always : [blockRules, ...always]);
  const begin = (doc: Node, from = doc.content.size, to = from) =>
    EditorState.create({
      doc,
      plugins: plugins(),
      selection: TextSelection.between(doc.resolve(from), doc.resolve(to)),
    });

  const view = new EditorView(place, {
    state: options.typed
      ? begin(readPlain(options.text), options.typed.from + 1, options.typed.to + 1)
      : begin(readMarkdown(options.text)),
    attributes: ({ doc }) => ({
      role: 'textbox',
      'aria-multiline': 'true',
      class: isEmpty(doc) ? 'empty' : '',
    }),
    dispatchTransaction(change) {
      show(view.state.apply(change));
      tell();
    },
    handlePaste(_, { clipboardData }) {
      // Content copied from this editor keeps its formatting. Anything else is pasted as plain text, so URLs survive.
      if (clipboardData?.getData('text/html').includes('data-pm-slice')) return false;
      insertText(clipboardData?.getData('text/plain') ?? '');
      return true;
    },
    transformCopied: (slice) => new Slice(withAddresses(slice.content), slice.openStart, slice.openEnd),
  });
  owned.add(() => view.destroy());
  const state = createStore(view.state);
  // Text from the plain field may need escaping. Deferred, because the parent is still rendering.
  if (options.typed) queueMicrotask(tell);

  function show(next: EditorState) {
    // When a hidden page is shown again, its effects call the closed editor once before they get the new one.
    if (owned.disposed) return;
    view.updateState(next);
    state.set(next);
  }

  function tell() {
    const text = write(view.state.doc);
    if (text === known) return;
    known = text;
    options.onChange(text);
  }

  function uploading(doc: Node): Decoration[] {
    const found: Decoration[] = [];
    doc.descendants((node, at) => {
      if (uploads.has(node.attrs.src)) found.push(Decoration.node(at, at + node.nodeSize, { class: 'animate-pulse' }));
    });
    return found;
  }

  function withAddresses(content: Fragment): Fragment {
    return Fragment.from(
      content.content.map((node) => {
        const address = addresses.get(node.attrs.src);
        return address
          ? node.type.create({ ...node.attrs, src: address }, null, node.marks)
          : node.copy(withAddresses(node.content));
      }),
    );
  }

  function insert(content: Node[]) {
    const { tr, storedMarks, selection } = view.state;
    const own = storedMarks ?? selection.$from.marks();
    const styled = content.map((node) => node.mark(own));
    view.dispatch(tr.replaceSelection(new Slice(Fragment.from(styled), 0, 0)).scrollIntoView());
  }

  function insertText(text: string) {
    const { code } = view.state.selection.$from.parent.type.spec;
    if (text) insert(code ? [schema.text(text)] : inline(text));
  }

  function remove(source: string) {
    const { tr, doc } = view.state;
    doc.descendants((node, at) => {
      if (node.attrs.src === source) tr.delete(tr.mapping.map(at), tr.mapping.map(at + 1));
    });
    view.dispatch(tr.setMeta('addToHistory', false));
  }

  async function upload(file: File, source: string) {
    let failed = false;
    try {
      const address = await options.upload(file);
      if (!address) throw new Error('上传地址无效');
      addresses.set(source, address);
    } catch (error) {
      failed = true;
      console.error('[ChatInputArea] 图片上传失败:', error);
      toast('error', '图片上传失败，请稍后重试');
    }
    uploads.delete(source);
    if (owned.disposed) return;
    if (failed) remove(source);
    else view.dispatch(view.state.tr);
  }

  function send(): boolean {
    const { doc } = view.state;
    const turn = sends.next();
    if (uploads.size === 0) options.onSend();
    else void Promise.all(uploads.values()).then(() => !turn.stale && view.state.doc === doc && options.onSend());
    return true;
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    setText(text) {
      if (text === known) return;
      known = text;
      // Reset the undo history: the text may belong to another conversation now.
      show(begin(readMarkdown(text)));
    },
    leaveConversation() {
      sends.end();
      const { doc, selection } = view.state;
      const hasHistory = undoDepth(view.state) + redoDepth(view.state) > 0;
      if (hasHistory) show(begin(doc, selection.from, selection.to));
    },
    setCompact(now) {
      compact = now;
      show(view.state.reconfigure({ plugins: plugins() }));
    },
    insertText,
    insertImage: (src, alt = '') => insert([nodes.image.create({ src, alt })]),
    uploadImage(file) {
      const source = owned.objectUrl(file);
      uploads.set(source, upload(file, source));
      insert([nodes.image.create({ src: source, alt: file.name })]);
    },
    run(command) {
      command(view.state, view.dispatch, view);
      view.focus();
    },
    send,
    focus: () => view.focus(),
    close: owned.dispose,
  };
}

const isLocal = (source: string) => source.startsWith('blob:');

const isEmpty = ({ childCount, firstChild }: Node) =>
  childCount === 1 && firstChild?.type === nodes.paragraph && firstChild.childCount === 0;

/** `**今晚**` turns bold when its last marker is typed. Backspace restores the markers. */
const markRule = (match: RegExp, type: MarkType) =>
  new InputRule(
    match,
    ({ doc, tr }, [all, text = ''], start, end) => {
      const from = start + (all.length - text.length) / 2;
      // An IME may commit the words together with the closing marker; leave that input unchanged.
      if (from + text.length > end || doc.textBetween(from, from + text.length) !== text) return null;
      return tr
        .delete(from + text.length, end)
        .delete(start, from)
        .addMark(start, start + text.length, type.create())
        .removeStoredMark(type);
    },
    { inCodeMark: false },
  );

// Markers apply only within one line, and only if no letter or punctuation directly precedes them: `长*宽*高`, `好的~~谢谢~~`
// and `(*^▽^*)` are not formatting. ProseMirror passes line breaks and pictures as U+FFFC.
const markRules = inputRules({
  rules: [
    markRule(/(?<![\p{L}\p{N}!-~])\*\*([\p{L}\p{N}](?:[^*\ufffc]*[^\s*\ufffc])?)\*\*$/u, marks.strong),
    markRule(/(?<![^\s\ufffc])\*([\p{L}\p{N}](?:[^*\ufffc]*[\p{L}\p{N}])?)\*$/u, marks.em),
    markRule(/(?<![\p{L}\p{N}!-~])~~([\p{L}\p{N}](?:[^~\ufffc]*[^\s~\ufffc])?)~~$/u, marks.strike),
    markRule(/(?<![!-~（])`([^`\ufffc]+)`$/, marks.code),
  ],
});

const blockRules = inputRules({
  rules: [
    wrappingInputRule(/^[-*] $/, nodes.bullet_list),
    wrappingInputRule(/^(\d+)\. $/, nodes.ordered_list, ([, order]) => ({ order: Number(order) })),
    wrappingInputRule(/^> $/, nodes.blockquote),
    textblockTypeInputRule(/^(#{1,6}) $/, nodes.heading, ([, signs = '']) => ({ level: signs.length })),
    textblockTypeInputRule(/^```$/, nodes.code_block),
  ],
});
