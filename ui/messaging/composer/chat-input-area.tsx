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
  /** The draft, in Markdown. */
  value: string;
  onChange: (text: string) => void;
  /** Without an argument, send and clear the draft; with one, send that text and keep the draft. */
  onSend: (text?: string) => void;
  placeholder?: string;
  /**
   * For a composer that stays mounted across conversations. When the id changes the text is kept, but the undo history,
   * open panels and a send that waits for an upload are dropped.
   */
  conversationId?: string;
  /** While true, focus alone doesn't load the rich editor, so that the history renders first. */
  deferEditor?: boolean;
  /** `companion` is for the chats of the marketplace. */
  variant?: 'default' | 'companion';
  disabled?: boolean;
  /** Shown instead of the editor while disabled; defaults to the placeholder. */
  disabledText?: string;
  replyTo?: ReplyTarget;
  onCancelReply?: () => void;
  /** Uploads an inline picture and returns its URL. */
  onImageUpload?: (file: File) => Promise<string>;
  /** Sends a picture as a separate message. A picture that the chat SDK doesn't accept goes to `onFileSelect`. */
  onImageSelect?: (file: File) => unknown;
  /** Sends a file as a separate message. Not called for empty or oversized files. */
  onFileSelect?: (file: File) => unknown;
  ref?: Ref<ChatInputAreaHandle>;
}

export interface ChatInputAreaHandle {
  insertText(text: string): void;
  insertImage(address: string, name?: string): void;
  focus(): void;
}

/**
 * The message composer of every chat screen. When expanded, it fills the height of its column. `<ChatInputArea
 * value={text} onChange={setText} onSend={send} placeholder="给 阿飞 发消息" />`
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
