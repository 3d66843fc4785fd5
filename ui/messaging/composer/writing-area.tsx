/*
 * Lays out the enabled composer in two sizes, compact and expanded, around one `ChatEditor`, and
 * routes everything that isn't typed into it. Emoji, stickers and inline pictures go through the
 * editor's handle, while quick messages, files and pictures sent on their own go straight to the
 * callbacks in the props. A picked picture is sent as a message in the compact size and inserted
 * into the text in the expanded one; pasted and dropped pictures are inserted in both. Work that
 * finishes late is tied to the conversation it began in, because the component stays mounted when
 * the conversation changes.
 */
import './writing-area.css';
import { type ClipboardEvent, type DragEvent, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { Button } from '../../kit/controls/button.tsx';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import {
  ExpandIcon,
  FileIcon,
  GamepadIcon,
  ImageIcon,
  PaletteIcon,
  PlusCircleIcon,
  ReplyIcon,
  SmileIcon,
} from '../../kit/display/icons.ts';
import { useStable } from '../../kit/hooks/use-stable.ts';
import { ConfirmDialog } from '../../kit/layers/confirm-dialog.tsx';
import { Menu, MenuItem } from '../../kit/layers/menu.tsx';
import { usePopup } from '../../kit/layers/popup.ts';
import { onDemand } from '../../kit/on-demand.tsx';
import { pickFile, pickImage, withoutSvg } from '../../service/pictures/pick-image.ts';
import { toast } from '../../service/window/toast-store.ts';
import { fileRefusal, isSendablePicture } from './attachment.ts';
import { ChatEditor, type ChatEditorHandle, loadEditor } from './chat-editor.tsx';
import type { ChatInputAreaHandle, ChatInputAreaProps } from './chat-input-area.tsx';
import type { EmojiStickerPickerProps } from './emoji-sticker-picker.tsx';
import { QuickMessagePanel } from './quick-message-panel.tsx';

const EmojiStickerPicker = onDemand<EmojiStickerPickerProps>(
  async () => (await import('./emoji-sticker-picker.tsx')).EmojiStickerPicker,
);

/**
 * An SVG may be picked too, but it arrives as a drawn PNG: `1.svg` becomes `1.png`.
 */
const PICTURES = 'image/jpeg,image/png,image/gif,image/webp,image/svg+xml';

interface WritingAreaProps extends Omit<ChatInputAreaProps, 'disabled' | 'disabledText' | 'onCancelReply'> {
  placeholder: string;
  onManageGames: () => void;
  ref?: Ref<ChatInputAreaHandle>;
}

/** The part of the composer that is mounted while it is enabled. */
export function WritingArea({ ref, variant = 'default', replyTo, onManageGames, ...area }: WritingAreaProps) {
  const { onSend, onImageUpload, onImageSelect, onFileSelect } = area;
  /** Undefined until first expanded, so that the initial render doesn't fade in. */
  const [expanded, setExpanded] = useState<boolean>();
  // Pasted or dropped files that aren't pictures, held until the user confirms. The dialog is open
  // while this list isn't empty.
  const [dropped, setDropped] = useState<File[]>([]);
  const emoji = usePopup();
  const plus = usePopup();
  const quick = usePopup();
  const editor = useRef<ChatEditorHandle>(null);
  // Passes the editor's handle on as the composer's own. It is read once, on mount, after the
  // child has set its ref, so the handle must remain the same object from then on.
  useImperativeHandle(ref, () => editor.current as ChatEditorHandle, []);

  const [conversationId, setConversationId] = useState(area.conversationId);
  // Setting state during render makes React start over before it renders the children, so files
  // dropped in one conversation are never offered for sending in the next. `expanded` is kept on
  // purpose of continuity: the new conversation opens in the same size.
  if (conversationId !== area.conversationId) {
    setConversationId(area.conversationId);
    setDropped([]);
    for (const popup of [emoji, plus, quick]) popup.close();
  }

  // The effect depends on the id, not on the object, so a new `replyTo` object for the same
  // message doesn't take the focus again. Cancelling a reply leaves the focus alone.
  const answers = replyTo?.id;
  useEffect(() => {
    if (answers) editor.current?.focus();
  }, [answers]);

  /** After any choice, the focus returns to the editor. */
  const write = (change: (editor: ChatEditorHandle) => void) => {
    if (!editor.current) return;
    change(editor.current);
    editor.current.focus();
  };
  // A failed pick shows a toast and then ends like a cancelled one. `use` belongs to the render in
  // which the menu item was chosen, so a picture that is ready late still reaches that render's
  // handler.
  const choose = async (pick: Promise<File | undefined>, use?: (file: File) => unknown) => {
    const file = await pick.catch(() => toast('error', '无法读取图片'));
    if (!file) return;
    // Even if the conversation has been left: an SVG takes time to draw.
    use?.(file);
    editor.current?.focus();
  };
  const insertPicture = onImageUpload && ((file: File) => write((open) => open.uploadImage(file)));
  // Without `onFileSelect`, what gets here is a picture that `isSendablePicture` turned down,
  // which is why the message lists picture formats.
  const sendFile = (file: File) => {
    const refusal = onFileSelect ? fileRefusal(file) : '图片须为 20 MB 以内的 JPG、PNG、GIF、BMP 或 WebP';
    return refusal ? toast('error', refusal) : onFileSelect?.(file);
  };
  // A picture that can't be sent as one is tried as an ordinary file. Undefined without
  // `onImageSelect`, which disables the menu item in the compact size.
  const sendPicture = onImageSelect && ((file: File) => (isSendablePicture(file) ? onImageSelect : sendFile)(file));
  // Goes through `write` so that the editor has the focus after the change of size.
  const resize = (next: boolean) => write(() => setExpanded(next));

  // Compares the conversation that the pictures were meant for with the one open now. If the user
  // moved from A to B in the meantime, A's pictures are discarded instead of landing in B's text.
  const insertPictures = useStable((pictures: File[], conversation?: string) => {
    if (conversation === area.conversationId) for (const picture of pictures) insertPicture?.(picture);
  });
  // Notes the conversation at the time of picking, for the comparison in `insertPictures`.
  const insertPicked = insertPicture && ((file: File) => insertPictures([file], area.conversationId));
  const onPicture = expanded ? insertPicked : sendPicture;

  /** Pictures are inserted into the text. Other files are sent as separate messages, after a confirmation. */
  function take(event: ClipboardEvent | DragEvent, data: DataTransfer) {
    // Programs that copy text often add a picture of it.
    if (data.files.length === 0 || data.types.includes('text/plain')) return;
    // This runs in the capture phase, so stopping the event here keeps it from the editor, which
    // would otherwise handle the same files again.
    event.preventDefault();
    event.stopPropagation();
    // Copied while the event is being handled, because the browser empties the `DataTransfer`
    // afterwards.
    const files = [...data.files];
    const isPicture = ({ type }: File) => type.startsWith('image/');
    void withoutSvg(files.filter(isPicture)).then((pictures) => insertPictures(pictures, area.conversationId));
    // Dropping `a.png` with `b.pdf` inserts the first and asks about the second. Without
    // `onFileSelect` there is nowhere to send `b.pdf`, so it is ignored.
    if (onFileSelect) setDropped(files.filter((file) => !isPicture(file)));
  }

  const emojiPicker = (
    <EmojiStickerPicker
      open={Boolean(emoji.anchor)}
      anchor={emoji.anchor}
      placement={expanded ? 'bottom' : 'top'}
      onClose={emoji.close}
      onSelectEmoji={(text) => write((open) => open.insertText(text))}
      onSelectSticker={(address) => write((open) => open.insertImage(address))}
    />
  );
  const offers = (
    <>
      <IconButton label="快捷消息" tip="top" aria-haspopup="dialog" onClick={quick.toggle}>
        <GamepadIcon />
      </IconButton>
      <IconButton label="添加" tip="top" aria-haspopup="menu" onClick={plus.toggle}>
        {expanded || variant === 'companion' ? <PlusCircleIcon /> : <PaletteIcon />}
      </IconButton>
    </>
  );

  // The capture handlers see a paste or drop before the editor inside does. Files dragged over
  // need `preventDefault`, or the browser wouldn't allow the drop.
  const desk = (
    <div
      role="none"
      onPointerEnter={() => loadEditor()}
      onPasteCapture={(event) => take(event, event.clipboardData)}
      onDropCapture={(event) => take(event, event.dataTransfer)}
      onDragOver={(event) => event.dataTransfer.types.includes('Files') && event.preventDefault()}
      className={`flex overflow-hidden transition-[height] duration-300 ease-in-out [interpolate-size:allow-keywords] ${
        expanded
          ? `min-h-40 flex-col ${variant === 'companion' ? 'h-75' : 'h-130'}`
          : `h-auto min-h-13.5 items-end gap-2 pr-2.5 pl-3 ${expanded === false ? 'animate-[appear_0.15s]' : ''}`
      }`}
    >
      {!expanded &&
        (replyTo ? (
          <span className="my-auto flex items-center gap-1 text-note text-accent">
            <ReplyIcon className="size-4.5" />
            <span className="max-w-30 truncate">@{replyTo.name}</span>
          </span>
        ) : (
          <span className="my-2.75">
            <IconButton label="表情" tip="top" data-emoji-anchor onClick={emoji.toggle}>
              <SmileIcon />
            </IconButton>
          </span>
        ))}
      <ChatEditor
        {...area}
        ref={editor}
        compact={!expanded}
        onMinimize={() => resize(false)}
        emojiPicker={emojiPicker}
        onToggleEmojiPicker={emoji.toggle}
      />
      {expanded ? (
        <div className="flex w-full items-center justify-end gap-1 px-2.5 pb-2.5">
          {offers}
          <Button look="primary" size="s" className="ml-2" onClick={() => editor.current?.send()}>
            发送
          </Button>
        </div>
      ) : (
        <div className="my-2.75 flex">
          {offers}
          <IconButton label="展开" tip="top" onClick={() => resize(true)}>
            <ExpandIcon />
          </IconButton>
        </div>
      )}
    </div>
  );

  // Rendered outside `desk`, so that a paste in a dialog doesn't bubble to the composer.
  return (
    <>
      {desk}
      {!expanded && emojiPicker}
      {plus.anchor && (
        <Menu anchor={plus.anchor} onClose={plus.close} side="top" align="end">
          <MenuItem icon={<FileIcon />} disabled={!onFileSelect} onSelect={() => choose(pickFile(), sendFile)}>
            上传文件
          </MenuItem>
          <MenuItem icon={<ImageIcon />} disabled={!onPicture} onSelect={() => choose(pickImage(PICTURES), onPicture)}>
            上传图片
          </MenuItem>
        </Menu>
      )}
      {quick.anchor && (
        <QuickMessagePanel
          anchor={quick.anchor}
          variant={expanded ? 'panel' : 'toolbar'}
          onClose={quick.close}
          onSend={(text) => write(() => onSend(text))}
          onManageGames={onManageGames}
        />
      )}
      <ConfirmDialog
        open={dropped.length > 0}
        onClose={() => setDropped([])}
        title="发送文件"
        content={dropped.map(({ name }) => name).join('、')}
        confirmText="发送"
        confirmVariant="primary"
        onConfirm={() => {
          // Clearing the state closes the dialog, but `dropped` in this closure is still the full
          // list. Each file is then checked separately, so one refusal doesn't hold back the rest.
          setDropped([]);
          for (const file of dropped) sendFile(file);
        }}
      />
    </>
  );
}
