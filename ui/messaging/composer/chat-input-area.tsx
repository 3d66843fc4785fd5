import { type Ref, useState } from 'react';
import { IconButton } from '../../kit/controls/icon-button.tsx';
import { CloseIcon, SmileIcon } from '../../kit/display/icons.ts';
import { SettingsModal } from '../../screens.ts';
import { WritingArea } from './writing-area.tsx';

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
  /**
   * For a composer that stays while its conversation changes. With another id the text stays too, but what could be
   * undone, open panels and a send that waits for an upload are dropped.
   */
  conversationId?: string;
  /** While true, the focus alone doesn't load the rich editor: the history is drawn first. */
  deferEditor?: boolean;
  /** `companion` is for the chats of the marketplace. */
  variant?: 'default' | 'companion';
  disabled?: boolean;
  /** Stands in place of the editor while disabled; else the placeholder does. */
  disabledText?: string;
  replyTo?: ReplyTarget;
  onCancelReply?: () => void;
  /** Uploads a picture that becomes part of the text, and gives its address. */
  onImageUpload?: (file: File) => Promise<string>;
  /** Sends a picture as a message of its own. One that the chat doesn't take as such goes to `onFileSelect`. */
  onImageSelect?: (file: File) => unknown;
  /** Sends a file as a message of its own. Empty and too large ones are refused before. */
  onFileSelect?: (file: File) => unknown;
  ref?: Ref<ChatInputAreaHandle>;
}

export interface ChatInputAreaHandle {
  insertText(text: string): void;
  insertImage(address: string, name?: string): void;
  focus(): void;
}

/**
 * Where every chat screen writes. Expanded, it is as tall as the column around it allows.
 * `<ChatInputArea value={text} onChange={setText} onSend={send} placeholder="给 阿飞 发消息" />`
 */
export function ChatInputArea({ placeholder = '发送消息', disabled, disabledText, ...area }: ChatInputAreaProps) {
  const { replyTo, onCancelReply, variant } = area;
  const [managesGames, setManagesGames] = useState(false);
  const hint = variant === 'companion' ? '按Enter回车键发送消息' : placeholder;
  return (
    <div
      className={`flex min-h-0 flex-col rounded-m ${variant === 'companion' ? 'bg-window outline outline-line' : 'bg-raised'}`}
    >
      {replyTo && (
        <p className="flex shrink-0 items-center gap-2 border-b border-line py-1 pr-1.5 pl-4 text-note text-muted">
          <span className="grow truncate">
            {replyTo.name}: {replyTo.content}
          </span>
          <IconButton label="取消回复" tip="top" onClick={onCancelReply}>
            <CloseIcon />
          </IconButton>
        </p>
      )}
      {disabled ? (
        <p className="flex h-13.5 items-center gap-3.75 px-4.75 text-faint">
          <SmileIcon className="size-4.5 opacity-45" />
          <span className="truncate">{disabledText || hint}</span>
        </p>
      ) : (
        <WritingArea {...area} placeholder={hint} onManageGames={() => setManagesGames(true)} />
      )}
      <SettingsModal open={managesGames} onClose={() => setManagesGames(false)} defaultTab="games" coversTitleBar />
    </div>
  );
}
