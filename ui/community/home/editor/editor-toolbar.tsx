/*
 * Renders the toolbar above the article's text. Its controls act in two ways: commands such as
 * bold or a list go through onCommand to the text editor, while font size, line height and
 * alignment replace a field of the shared view settings. The text color does both. Uploads, links
 * and the preview are handed to the owner through callbacks, and the toolbar itself only remembers
 * whether the emoji palette is open.
 */
import { type MouseEvent, memo } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { IconButton, type IconButtonProps } from '../../../kit/controls/icon-button.tsx';
import { Select } from '../../../kit/controls/select.tsx';
import { icon } from '../../../kit/display/icon.tsx';
import { Picture } from '../../../kit/display/picture.tsx';
import { Floating } from '../../../kit/layers/floating.tsx';
import { usePopup } from '../../../kit/layers/popup.ts';
import { Tooltip } from '../../../kit/layers/tooltip.tsx';
import type { UploadKind } from './editor-upload.ts';
import type { ViewSettings } from './rich-text-editor.tsx';

/**
 * Each emoji is also its button's React key, so none may appear twice. The palette has six
 * columns, so these twelve fill two rows.
 */
const COMMUNITY_EDITOR_EMOJIS = ['😀', '😂', '😍', '😎', '👍', '🎮', '🔥', '🎉', '❤️', '👏', '🤝', '💯'];

/**
 * The values are compared with view.fontSize, so they must be written exactly as the view settings
 * hold them, unit included. The sizes after the default use their value as label.
 */
const FONT_SIZES = [
  { value: '14px', label: '默认字号' },
  ...['16px', '18px', '20px'].map((value) => ({ value, label: value })),
];

/**
 * Factors without a unit, so that as CSS line heights they grow with the font size: 1.75 gives
 * 24.5px at 14px, and 35px at 20px.
 */
const LINE_HEIGHTS = [
  { value: '1.75', label: '默认行高' },
  { value: '1.5', label: '紧凑' },
  { value: '2', label: '宽松' },
];

/**
 * The icons are created here, once, because a component made during rendering would be a new type
 * each time and be mounted again. The const assertion keeps textAlign a literal type.
 */
const ALIGNMENTS = [
  { textAlign: 'left', label: '左对齐', Icon: icon('M4 7h16M4 12h10M4 17h13') },
  { textAlign: 'center', label: '居中对齐', Icon: icon('M4 7h16M7 12h10M5.5 17h13') },
  { textAlign: 'right', label: '右对齐', Icon: icon('M4 7h16M10 12h10M7 17h13') },
] as const;

const SELECT = {
  className: 'w-24',
  triggerClassName: 'h-8 bg-transparent pr-7 pl-2.5 text-note text-muted outline-transparent',
};

interface EditorToolbarProps {
  view: ViewSettings;
  /**
   * Receives the complete settings, so each control spreads the current view and replaces its own
   * field.
   */
  onView: (view: ViewSettings) => void;
  /**
   * Disables both upload buttons, because the owner keeps track of a single running upload.
   */
  uploading: boolean;
  onCommand: (command: string, value?: string) => void;
  /**
   * May return a promise; the toolbar ignores it and learns of the progress through uploading.
   */
  onUpload: (kind: UploadKind) => unknown;
  onLink: () => void;
  onPreview: () => void;
}

/** A press on a button leaves the focus and the selection in the text. */
const keepSelection = (event: MouseEvent) => event.preventDefault();

/**
 * The caller's props come last, so a button can replace the default tooltip side or the mouse
 * handler. A button that replaces onMouseDown has to keep the selection itself. Preventing the
 * default of mousedown doesn't stop the click.
 */
const Tool = (button: IconButtonProps) => <IconButton tip="top" onMouseDown={keepSelection} {...button} />;
const Glyph = ({ name }: { name: string }) => (
  <Picture src={`/images/chat/icons/icon-${name}.svg`} className="size-4.5 brightness-120" />
);
const Divider = () => <span className="mx-1.5 h-4 w-px bg-line" />;

/**
 * Typing renders the owner again, and memo spares the toolbar that work only while all its props
 * stay the same. ArticleBox wraps its own callbacks in useStable for this, but passes view and
 * onView on as received, so their owner has to keep them stable.
 */
export const EditorToolbar = memo(
  ({ view, onView, uploading, onCommand, onUpload, onLink, onPreview }: EditorToolbarProps) => {
    const emojis = usePopup();
    // A function that is called, not a component: a component defined here would be a new type on
    // each render, and its button would lose its state and focus.
    const command = (label: string, name: string, glyph: string) => (
      <Tool label={label} onClick={() => onCommand(name)}>
        <Glyph name={glyph} />
      </Tool>
    );
    // Sticky, so that the tools stay in reach while a long article scrolls. The status text has no
    // width of its own and only grows into the space left in its row, so an upload message doesn't
    // push buttons to another line. Its element stays mounted while empty, which lets screen
    // readers announce the message when it appears.
    return (
      <div className="sticky top-0 z-1 rounded-t-s border-b border-line bg-panel px-2 py-1">
        <div className="flex flex-wrap items-center gap-0.5">
          <Tool label="表情" on={emojis.anchor !== undefined} onClick={emojis.toggle}>
            <Glyph name="toolbar-smiley" />
          </Tool>
          <Tool label="插入图片" disabled={uploading} onClick={() => void onUpload('image')}>
            <Glyph name="insert-image" />
          </Tool>
          <Tool label="插入附件" disabled={uploading} onClick={() => void onUpload('attachment')}>
            <Glyph name="upload-file" />
          </Tool>
          <Divider />
          <Tooltip label="文字颜色" side="top">
            <label className="relative grid size-8 place-items-center rounded-s outline-accent transition hover:bg-hover has-focus-visible:outline-2">
              <Glyph name="palette" />
              <span className="absolute inset-x-2 bottom-0.5 h-0.5 rounded-full" style={{ background: view.color }} />
              <input
                type="color"
                aria-label="文字颜色"
                value={view.color}
                onChange={({ target: { value: color } }) => {
                  // React calls this for each input event, so the color is applied repeatedly
                  // while the user drags in the color chooser.
                  onCommand('foreColor', color);
                  // The command alone wouldn't update the toolbar: the input and the bar below the
                  // icon take their color from the view.
                  onView({ ...view, color });
                }}
                className="absolute inset-0 size-full cursor-pointer opacity-0"
              />
            </label>
          </Tooltip>
          {command('粗体', 'bold', 'bold')}
          <Select
            label="字号"
            options={FONT_SIZES}
            value={view.fontSize}
            onChange={(fontSize) => onView({ ...view, fontSize })}
            {...SELECT}
          />
          <Select
            label="行高"
            options={LINE_HEIGHTS}
            value={view.lineHeight}
            onChange={(lineHeight) => onView({ ...view, lineHeight })}
            {...SELECT}
          />
          {command('斜体', 'italic', 'italic')}
          {command('下划线', 'underline', 'underline')}
          {command('删除线', 'strikeThrough', 'strikethrough')}
          <Divider />
          <Tool label="链接" onClick={onLink}>
            <Glyph name="link" />
          </Tool>
          <Tool label="@" onClick={() => onCommand('insertText', '@')} className="text-lead">
            @
          </Tool>
          <Divider />
          {ALIGNMENTS.map(({ textAlign, label, Icon }) => (
            <Tool
              key={textAlign}
              label={label}
              on={view.textAlign === textAlign}
              onClick={() => onView({ ...view, textAlign })}
            >
              <Icon />
            </Tool>
          ))}
          <Tool label="无序列表" onClick={() => onCommand('insertUnorderedList')} className="text-title">
            •
          </Tool>
          <Tool label="有序列表" onClick={() => onCommand('insertOrderedList')}>
            1.
          </Tool>
          <span role="status" className="w-0 grow truncate text-right text-hint text-accent">
            {uploading && '正在上传文件...'}
          </span>
          <Button look="ghost" size="s" onMouseDown={keepSelection} onClick={onPreview}>
            预览
          </Button>
        </div>
        {emojis.anchor && (
          <Floating anchor={emojis.anchor} align="start" onClose={emojis.close} className="grid grid-cols-6 p-1.5">
            {COMMUNITY_EDITOR_EMOJIS.map((emoji) => (
              <button
                key={emoji}
                type="button"
                onClick={() => {
                  emojis.close();
                  // Goes in as plain text, by the same command as the @ button. The palette closes
                  // after one choice, so a second emoji means opening it again.
                  onCommand('insertText', emoji);
                }}
                className="size-9 rounded-s text-title hover:bg-hover"
              >
                {emoji}
              </button>
            ))}
          </Floating>
        )}
      </div>
    );
  },
);
