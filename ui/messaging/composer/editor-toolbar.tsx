/*
 * Draws the formatting bar of the rich editor. The entries of `tools` pair a ProseMirror command
 * with an optional test on the editor state. ToolButton reads the editor through that test, so a
 * button lights up as the caret moves, and a click hands the command to editor.run, which applies
 * it and focuses the text again. The emoji and collapse buttons just call their props.
 */
import { lift, setBlockType, toggleMark, wrapIn } from 'prosemirror-commands';
import type { MarkType, NodeType } from 'prosemirror-model';
import { liftListItem, wrapInList } from 'prosemirror-schema-list';
import type { Command, EditorState } from 'prosemirror-state';
import type { ComponentType } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import {
  BoldIcon,
  CodeBlockIcon,
  CodeIcon,
  CollapseIcon,
  DividerIcon,
  HeadingIcon,
  ItalicIcon,
  ListIcon,
  QuoteIcon,
  SmileIcon,
  StrikethroughIcon,
} from '../../kit/display/icons.ts';
import { useStore } from '../../kit/store.ts';
import { schema } from './document.ts';
import type { Editor } from './editor.ts';
import type { RichEditorProps } from './rich-editor.tsx';

const { marks, nodes } = schema;

interface Tool {
  label: string;
  Icon: ComponentType;
  run: Command;
  isOn?: (state: EditorState) => boolean;
}

/**
 * At a bare caret this tells what the next typed character will get: storedMarks, left by a toggle
 * without a selection, win over the marks around the caret. An empty storedMarks array wins too,
 * so turning bold off inside a bold word shows at once. In a selection, one marked letter is
 * enough.
 */
const marked =
  (type: MarkType) =>
  ({ doc, storedMarks, selection: { $from, from, to, empty } }: EditorState) =>
    empty ? Boolean(type.isInSet(storedMarks ?? $from.marks())) : doc.rangeHasMark(from, to, type);

/**
 * Looks at the ancestors of the selection's start, leaving out the document at depth 0. In a list,
 * the depths 1 to 3 are bullet_list, list_item and paragraph, so both the list and the paragraph
 * would match.
 */
const inside =
  (type: NodeType) =>
  ({ selection: { $from } }: EditorState) =>
    Array.from({ length: $from.depth }, (_, depth) => $from.node(depth + 1)).some((node) => node.type === type);

const mark = (label: string, Icon: ComponentType, type: MarkType): Tool => ({
  label,
  Icon,
  run: toggleMark(type),
  isOn: marked(type),
});

/** A block toggle: active inside such a block, where pressing it leaves the block. */
const block = (label: string, Icon: ComponentType, type: NodeType, into: Command, out: Command): Tool => {
  // Tested again on each run with the state passed in, so the direction follows the current caret
  // and not the last drawing of the button. The rest arguments pass dispatch and the view on.
  const isOn = inside(type);
  return { label, Icon, isOn, run: (state, ...view) => (isOn(state) ? out : into)(state, ...view) };
};

/**
 * The way out of both headings and code blocks.
 */
const toParagraph = setBlockType(nodes.paragraph);

/**
 * Buttons appear in this order, and labels serve as React keys, so they must differ. The heading
 * entry names no level and gets the schema's default, 3.
 */
const tools: Tool[] = [
  mark('加粗', BoldIcon, marks.strong),
  mark('斜体', ItalicIcon, marks.em),
  mark('删除线', StrikethroughIcon, marks.strike),
  mark('代码', CodeIcon, marks.code),
  block('标题', HeadingIcon, nodes.heading, setBlockType(nodes.heading), toParagraph),
  block('列表', ListIcon, nodes.bullet_list, wrapInList(nodes.bullet_list), liftListItem(nodes.list_item)),
  block('引用', QuoteIcon, nodes.blockquote, wrapIn(nodes.blockquote), lift),
  block('代码块', CodeBlockIcon, nodes.code_block, setBlockType(nodes.code_block), toParagraph),
  {
    label: '分割线',
    Icon: DividerIcon,
    // ProseMirror may call a command without dispatch just to ask whether it applies, so the
    // change is made only when dispatch is there. The rule takes the place of any selected
    // content.
    run(state, dispatch) {
      dispatch?.(state.tr.replaceSelectionWith(nodes.horizontal_rule.create()).scrollIntoView());
      return true;
    },
  },
];

interface EditorToolbarProps extends Pick<RichEditorProps, 'onMinimize' | 'emojiPicker' | 'onToggleEmojiPicker'> {
  editor: Editor;
}

export function EditorToolbar({ editor, onMinimize, emojiPicker, onToggleEmojiPicker }: EditorToolbarProps) {
  return (
    <div role="toolbar" aria-label="格式" className="flex w-full shrink-0 items-start border-b border-line px-2 py-1.5">
      <div className="flex grow flex-wrap gap-0.5">
        {tools.map((tool) => (
          <ToolButton key={tool.label} editor={editor} {...tool} />
        ))}
        <IconButton label="表情" tip="top" data-emoji-anchor onClick={onToggleEmojiPicker}>
          <SmileIcon />
        </IconButton>
      </div>
      <IconButton label="收起" tip="top" onClick={onMinimize}>
        <CollapseIcon />
      </IconButton>
      {emojiPicker}
    </div>
  );
}

/**
 * A tool without a test, such as the divider, never shows as on.
 */
function ToolButton({ editor, label, Icon, run, isOn = () => false }: Tool & { editor: Editor }) {
  const on = useStore(editor, isOn);
  return (
    // The caret stays in the text.
    <IconButton
      label={label}
      tip="top"
      on={on}
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => editor.run(run)}
    >
      <Icon />
    </IconButton>
  );
}
