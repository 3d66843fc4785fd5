import { type Ref, useImperativeHandle, useRef } from 'react';

export interface ReplyTarget {
  id: string;
  name: string;
  content: string;
}

export interface ChatInputAreaProps {
  /** The pending text, in Markdown. */
  value: string;
  onChange: (text: string) => void;
  /** Without a text the pending one is to be sent and cleared; a given text is sent beside it. */
  onSend: (text?: string) => void;
  placeholder?: string;
  /** `companion` is for the chats of the marketplace. */
  variant?: 'default' | 'companion';
  disabled?: boolean;
  /** Stands in place of the editor while disabled; else the placeholder does. */
  disabledText?: string;
  replyTo?: ReplyTarget;
  onCancelReply?: () => void;
  /** Uploads a picture that becomes part of the text, and gives its address. */
  onImageUpload?: (file: File) => Promise<string>;
  /** Sends a picture as a message of its own. */
  onImageSelect?: (file: File) => unknown;
  /** Sends a file as a message of its own. */
  onFileSelect?: (file: File) => unknown;
  ref?: Ref<ChatInputAreaHandle>;
}

export interface ChatInputAreaHandle {
  insertText(text: string): void;
  insertImage(address: string, name?: string): void;
  focus(): void;
}

/** Where every chat screen writes: `<ChatInputArea value={text} onChange={setText} onSend={send} placeholder="给 阿飞 发消息" />` */
export function ChatInputArea({
  value,
  onChange,
  onSend,
  placeholder = '发送消息',
  disabled,
  ref,
}: ChatInputAreaProps) {
  const field = useRef<HTMLTextAreaElement>(null);
  useImperativeHandle(ref, () => ({
    insertText: (text) => onChange(value + text),
    insertImage: (address, name = '') => onChange(`${value}![${name}](${address})`),
    focus: () => field.current?.focus(),
  }));
  return (
    <textarea
      ref={field}
      value={value}
      rows={1}
      disabled={disabled}
      placeholder={placeholder}
      onChange={(event) => onChange(event.target.value)}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
        event.preventDefault();
        onSend();
      }}
      className="block min-h-13.5 w-full resize-none rounded-m bg-raised px-4 py-4 outline-none"
    />
  );
}
