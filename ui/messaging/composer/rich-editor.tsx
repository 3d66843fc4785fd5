import './rich-editor.css';
import {
  type MouseEvent,
  type ReactNode,
  type RefObject,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { type Editor, type EditorOptions, openEditor } from './editor.ts';
import { EditorToolbar } from './editor-toolbar.tsx';

export interface Before extends Pick<EditorOptions, 'typed'> {
  focused: boolean;
}

export interface RichEditorProps {
  value: string;
  onChange: (text: string) => void;
  onSend: () => void;
  placeholder: string;
  compact: boolean;
  conversationId?: string;
  onImageUpload?: (file: File) => Promise<string>;
  onMinimize: () => void;
  /** Shown by the expanded editor, whose toolbar has the emoji button. */
  emojiPicker: ReactNode;
  onToggleEmojiPicker: (event: MouseEvent) => void;
  /** The state of the plain field that this editor replaces; set when that field unmounts. */
  before: RefObject<Before>;
  onOpen: (editor: Editor | undefined) => void;
}

export function RichEditor({ value, placeholder, compact, ...props }: RichEditorProps) {
  const place = useRef<HTMLDivElement>(null);
  const [editor, setEditor] = useState<Editor>();

  const open = useEffectEvent((element: HTMLElement) =>
    openEditor(element, {
      text: value,
      typed: props.before.current.typed,
      compact,
      // Synchronous: a parent that renders later would send incomplete text, or pass back a stale value.
      onChange: (text) => flushSync(() => change(text)),
      onSend: () => send(),
      upload: (file) => upload(file),
    }),
  );
  const change = useEffectEvent(props.onChange);
  const send = useEffectEvent(props.onSend);
  const upload = useEffectEvent(async (file: File) => (await props.onImageUpload?.(file)) ?? '');
  const hand = useEffectEvent((opened: Editor | undefined) => {
    if (opened && props.before.current.focused) opened.focus();
    // Use it only once: an editor that reopens when its page is shown again reads Markdown and takes no focus.
    props.before.current = { focused: false };
    props.onOpen(opened);
  });

  useLayoutEffect(() => {
    const opened = open(place.current as HTMLElement);
    setEditor(opened);
    hand(opened);
    return () => {
      hand(undefined);
      opened.close();
    };
  }, []);
  useLayoutEffect(() => editor?.setText(value), [editor, value]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the cleanup runs when the conversation is left.
  useLayoutEffect(() => () => editor?.leaveConversation(), [editor, props.conversationId]);
  useLayoutEffect(() => editor?.setCompact(compact), [editor, compact]);
  useLayoutEffect(() => place.current?.firstElementChild?.setAttribute('aria-label', placeholder), [placeholder]);

  return (
    <>
      {!compact && editor && <EditorToolbar editor={editor} {...props} />}
      <div
        ref={place}
        className={`composer-paper min-w-0 grow overflow-y-auto ${compact ? 'compact max-h-34.5' : 'min-h-0 w-full'}`}
      />
    </>
  );
}
